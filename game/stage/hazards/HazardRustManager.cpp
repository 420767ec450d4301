#include "game/stage/hazards/HazardRustManager.h"

#include "engine/object/Describe.h"
#include "game/core/util/RandomItem.h"
#include "game/data/registry/TankEnvironmentSet.h"
#include "game/replication/PlaceShared.h"
#include "game/session/Role.h"
#include "game/stage/hazards/HazardRust.h"
#include "game/tank/environment/TankEnvironmentObject.h"

namespace gearlock {

DESCRIBE(HazardRustManager) {
  description.Field("template", template_);
  FIELDS(tankEnvironmentSet);
  REQUIRED(tankEnvironmentSet);
  OPERATIONS(StartRust, EndRust);
}

void HazardRustManager::OnStart() {
  if (Role::IsHost() && isRustActive) StartRust(1);
}

void HazardRustManager::StartRust(int stack) {
  if (Role::IsClient() || std::exchange(startRust, true)) return;
  List<Ref<TankEnvironmentObject>> fittings = tankEnvironmentSet->GetAllAccessibleObject();
  while (!fittings.IsEmpty() && activeRusts.Count() < 3 * stack) {
    const Ref<TankEnvironmentObject> fitting = RandomItem(fittings);
    fittings.Remove(fitting);
    const Ref<HazardRust> rust = PlaceShared(template_, &GetObject(), fitting->Position());
    if (!rust) continue;
    rust->AttachToEnvironmentObject(fitting);
    rust->SetOnExtinguished({this, &Self::OnRustRemoved});
    activeRusts.Add(rust);
  }
}

void HazardRustManager::OnRustRemoved() {
  activeRusts.RemoveWhere([](const Ref<HazardRust>& rust) { return !rust || !rust->IsRusting(); });
  if (activeRusts.IsEmpty() && isRustActive) EndRust();
}

void HazardRustManager::RemoveAll() {
  isRustActive = startRust = false;
  for (const Ref<HazardRust>& rust : std::exchange(activeRusts, {}))
    if (rust) Destroy(&rust->GetObject());
}

void HazardRustManager::EndRust() {
  RemoveAll();
  removingBuffAction();
}

void HazardRustManager::DeactivateHazard() {
  RemoveAll();
  DebuffHazardManager::DeactivateHazard();
}

}  // namespace gearlock
