/*
 * Upgrades a passing item in place, with success reported as the item itself reports it, and
 * raises events when ready and when at work.
 */
#include "game/tank/devices/ModifierObjectProjectileUpgraderController.h"

#include "engine/object/Describe.h"
#include "game/core/events/GameEvent.h"
#include "game/gameplay/items/ItemResourceView.h"

namespace gearlock {

using Upgrader = ModifierObjectProjectileUpgraderController;

DESCRIBE(ModifierObjectProjectileUpgraderController) { FIELDS(onUpgradeEvent, onReadyEvent); }

void Upgrader::OnEnabled() {
  // Set again at each enabling, so the upgrader enabled last is the one found here.
  Instance = this;
  BeltDevice::OnEnabled();
}

bool Upgrader::Process(Ref<ItemResourceView> item) { return item->Upgrade(); }

void Upgrader::ShowReady(bool isReady) {
  if (isReady) RaiseIfSet(onReadyEvent);
}

void Upgrader::ShowWork() { RaiseIfSet(onUpgradeEvent); }

}  // namespace gearlock
