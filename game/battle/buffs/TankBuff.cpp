/*
 * Gives a buff its runtime instance and, on the players' tank only, the hazard that goes with it.
 * The hazard gets a callback that ends the buff through its controller, so either can finish the
 * other.
 */
#include "game/battle/buffs/TankBuff.h"

#include "game/battle/buffs/TankBuffController.h"
#include "game/data/registry/VariableGetter.h"
#include "game/replication/SpawnForHost.h"
#include "game/session/Role.h"
#include "game/stage/hazards/DebuffHazardManager.h"

namespace gearlock {

DESCRIBE(TankBuff) { FIELDS(vfxDamage, vfxOnDebuff, animationSpeedEffector, hasNoDuration, maxNumberOfStack); }

Shared<TankBuffInstance> TankBuff::CreateInstance() { return Make<TankBuffInstance>(this); }

void TankBuffInstance::ApplyBuff(TankBuffController& controller) {
  if (controller.IsAlly()) SpawnHazard(controller);
  // Stays null on the enemy tank, for a buff without a hazard, and after a failed spawn.
  if (hazardManager)
    hazardManager->InitDebuffHazard({this, [this, owner = Ref(&controller)] {
                                       // The controller may be gone by the time the hazard reports
                                       // back.
                                       if (owner) owner->RemoveBuff(this);
                                     }});
}

void TankBuffInstance::SpawnHazard(TankBuffController& controller) {
  const Ref<DebuffHazardManager> hazard = VariableGetter::GetHazardManager(data->Name());
  if (!hazard) return;
  if (!Role::IsConnected()) {
    hazardManager = Copy(hazard, {.parent = &controller.GetObject()});
    return;
  }
  // When connected, the hazard is spawned first and parented afterwards, once it is known to
  // exist.
  hazardManager = SpawnForHost<DebuffHazardManager>(&hazard->GetObject(), Role::LocalPlayer());
  if (hazardManager) hazardManager->GetObject().SetParent(&controller.GetObject());
  Logger::Log(hazardManager ? "hazardTemplate finished spawned" : "hazardTemplate failed to spawned");
}

}  // namespace gearlock
