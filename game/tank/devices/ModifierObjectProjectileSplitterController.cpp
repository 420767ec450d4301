/*
 * Makes extra items from one that passes on the belt, while the passing one goes unchanged.
 * Process picks the starting point and the kind, then throws one copy or one for each free side.
 * Uses are counted down as the device rests, and when they run out the belt wears and the count
 * starts again.
 */
#include "game/tank/devices/ModifierObjectProjectileSplitterController.h"

#include "engine/object/Describe.h"
#include "game/core/events/GameEvent.h"
#include "game/core/ui/AtlasPicker.h"
#include "game/data/definitions/DifficultySettingData.h"
#include "game/data/definitions/DifficultySettingExtension.h"
#include "game/gameplay/grid/ItemGridPositionManager.h"
#include "game/gameplay/items/ItemResourceInstanceData.h"
#include "game/gameplay/items/ItemResourceView.h"
#include "game/tank/belts/PipeAssembler.h"

namespace gearlock {

using Splitter = ModifierObjectProjectileSplitterController;

DESCRIBE(ModifierObjectProjectileSplitterController) {
  FIELDS(eventOnUpgrade, eventOnReady, overrideItemData, spawnSource, _spawnedAtlasPickers,
         isSpawnToPassingItemPosition, onSplitPerformed, _numberOfUseBeforeBreaking, isSplitToAllDirection,
         _allDirections);
}

void Splitter::OnEnabled() {
  BeltDevice::OnEnabled();
  if (!overrideItemData) return;
  for (const Ref<AtlasPicker>& picker : _spawnedAtlasPickers) picker->ChangeSprite(overrideItemData->TankSpriteName);
}

void Splitter::RefreshDurability() {
  // The bonus is read at each refill: 1 use and a bonus of 2 make 3.
  _currentDurability =
      _numberOfUseBeforeBreaking + DifficultySettingExtension::CurrentSetting()->SpecialBeltBonusDurability;
}

// A belt under warning is refused as well as a broken one.
bool Splitter::CanWork() const { return !conveyorBelt->IsBreak() && !conveyorBelt->IsWarning(); }

bool Splitter::Process(Ref<ItemResourceView> item) {
  Vector3 from = item->Position();
  // No break at a match, so a later active source overrides an earlier one.
  for (const Ref<SceneObject>& source : spawnSource)
    if (source->IsActiveInHierarchy()) from = source->Position();
  // Without an override the copy takes the item's present kind, so an item that was changed on its
  // way is copied in its changed form.
  const Ref<ItemResourceData> kind = overrideItemData ? overrideItemData : item->GetData()->currentData;

  if (isSplitToAllDirection)
    SplitToSides(kind, from);
  else if (isSpawnToPassingItemPosition)
    MakeItem(kind, from)->TossToPosition(item->Position());
  else
    MakeItem(kind, from)->TossByDirection(Vector3::Zero());
  onSplitPerformed();
  return true;
}

// Skips the sides where the belt takes in or gives out, so copies don't land on its own path. With
// four directions and a belt that uses two of them, two copies fly, each by one grid cell.
void Splitter::SplitToSides(Ref<ItemResourceData> kind, const Vector3& from) const {
  const Ref<ConnectibleObject> piece = conveyorBelt->CompConnectible();
  for (const Ref<ConnectibleDirection>& side : _allDirections)
    if (!piece->inwardDirections().Contains(side) && !piece->outwardDirections().Contains(side))
      MakeItem(kind, from)->TossByDirection(side->vectorDirection * ItemGridPositionManager::CellSize());
}

void Splitter::OnRested() {
  // With 3 uses, the first two rests leave 2 and 1 and return; the third reaches 0 and wears the
  // belt.
  if (--_currentDurability > 0) return;
  WearBelt();
  RefreshDurability();
}

void Splitter::ShowReady(bool isReady) {
  for (const Ref<AtlasPicker>& picker : _spawnedAtlasPickers) picker->SetActive(isReady);
  if (isReady) RaiseIfSet(eventOnReady);
}

void Splitter::ShowWork() { RaiseIfSet(eventOnUpgrade); }

}  // namespace gearlock
