#include "game/stage/hazards/HazardInkManager.h"

#include "engine/render/ParticleSystem.h"
#include "game/battle/buffs/TankBuff.h"
#include "game/replication/ProjectileMgrRPC.h"

namespace gearlock {

DESCRIBE(HazardInkManager) {
  FIELDS(inkBuff, ps, particleCount);
  OPERATIONS(TryApplyBuff, EmitEffect);
}

void HazardInkManager::TryApplyBuff(Ref<TankBuff> checkedBuff) {
  if (checkedBuff != inkBuff) return;
  EmitEffect();
  if (const auto relay = ProjectileMgrRPC::OnHost()) relay->RPCHazardInk();
}

void HazardInkManager::EmitEffect() {
  if (ps) ps->Emit(particleCount);
}

}  // namespace gearlock
