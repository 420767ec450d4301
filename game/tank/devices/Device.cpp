#include "game/tank/devices/Device.h"

#include "engine/net/Describe.h"
#include "engine/net/NetworkRunner.h"
#include "game/core/util/RandomItem.h"
#include "game/data/registry/ModifierExtension.h"
#include "game/tank/scrap/ProjectileBlueprintController.h"
#include "game/tank/scrap/ProjectileBlueprintItemSet.h"
#include "game/tank/scrap/ProjectileScrapController.h"

namespace gearlock {

namespace {

float Scaled(float seconds, const std::string& effect, float least) {
  return seconds * std::max(least, 1 + static_cast<float>(ModifierExtension::GetValueSum(effect)));
}

}  // namespace

DESCRIBE(Device) { REQUIRES(NetworkObject); }

float Device::ScaledCooldown(float seconds, float least) {
  return Scaled(seconds, "Machine Cooldown Addition Percentage", least);
}

float Device::ScaledDuration(float seconds, float least) {
  return Scaled(seconds, "Machine Duration Addition Percentage", least);
}

void Device::Remove() {
  if (!IsSpawned())
    Destroy(&GetObject());
  else if (HasStateAuthority())
    Runner()->Despawn(Network());
}

int Device::ChooseWantedScrap() {
  const List<int> needed = ProjectileBlueprintController::blueprintOnQueueSet()->AllColors();
  return needed.IsEmpty() ? Random::Current().Range(0, ProjectileScrapController::kTypeCount) : RandomItem(needed);
}

}  // namespace gearlock
