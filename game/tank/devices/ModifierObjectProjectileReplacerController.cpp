/*
 * Swaps a passing item for another kind by a list of maps. Process finds the first map that
 * applies and Replace puts a new item on the belt in place of the old one. The belt's intake may
 * also be turned, once at the first enabling and, if so set, after each item.
 */
#include "game/tank/devices/ModifierObjectProjectileReplacerController.h"

#include "engine/net/Describe.h"
#include "game/core/events/GameEvent.h"
#include "game/gameplay/GameplayPlayerCharacterManager.h"
#include "game/gameplay/items/ItemResourceInstanceData.h"
#include "game/gameplay/items/ItemResourceView.h"
#include "game/session/Role.h"
#include "game/tank/belts/PipeAssembler.h"

namespace gearlock {

namespace {

constexpr int kPercentTurnedAtFirst = 60;

bool ArePlayersSpawned() {
  // A scene without the manager counts as spawned, or the host would wait for ever.
  const auto players = GameplayPlayerCharacterManager::InScene();
  return !players || players->ServerSpawned;
}

}  // namespace

using Replacer = ModifierObjectProjectileReplacerController;

DESCRIBE(ModifierObjectProjectileReplacerController) {
  FIELDS(onReplacingEvent, activatedObjectsOnReady, replacingMaps, changeFormAfterItemPassed, isRandomized);
}

void Replacer::OnEnabled() {
  BeltDevice::OnEnabled();
  ShowReady(IsReady());
  // The exchange marks the draw as done whatever its outcome, so enabling the device again doesn't
  // turn the belt once more.
  if (!std::exchange(isRandomized, true) && Random::Current().Range(0, 100) < kPercentTurnedAtFirst)
    StartRoutine(DelayedRandomizedIntakeDirection());
}

Routine Replacer::DelayedRandomizedIntakeDirection() {
  co_await EndOfFrame();
  if (Role::IsHost()) co_await Until(ArePlayersSpawned);
  conveyorBelt->RandomizeIntakeDirection();
}

bool Replacer::CanWork() const { return !conveyorBelt->IsBreak(); }

bool Replacer::Process(Ref<ItemResourceView> item) {
  const std::string kind = item->GetData()->initialData->GetID();
  // Matches what the item began as, not what it has become since. The first map wins, so one for
  // any projectile hides those listed after it.
  const int index = replacingMaps.FindIndex(
      [&](const ReplacingMap& map) { return !map.isSpecificProjectile || map.initial->GetID() == kind; });
  if (index >= 0) Replace(item, replacingMaps[index].result);
  // Runs for an item that no map fits, too.
  if (changeFormAfterItemPassed) {
    conveyorBelt->RandomizeIntakeDirection();
    WearBelt();
  }
  return true;
}

void Replacer::Replace(Ref<ItemResourceView> item, Ref<ItemResourceData> result) {
  // Held apart from the view, because it is still needed after the view has been consumed.
  const auto data = item->GetData();
  data->ChangeTo(result);
  MakeItem(result, item->Position())->AssignItemToHandler(conveyorBelt);
  item->RemoveCurrentHandler();
  item->Consume();
  data->Merged();
}

void Replacer::ShowReady(bool isReady) {
  for (const Ref<SceneObject>& object : activatedObjectsOnReady) object->SetActive(isReady);
}

void Replacer::ShowWork() { RaiseIfSet(onReplacingEvent); }

}  // namespace gearlock
