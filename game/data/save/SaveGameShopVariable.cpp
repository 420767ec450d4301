/*
 * Keeps the list of shop items with their seen marks and timers. The overloads that take a name
 * and type look the item up with FindItem, and an unknown item becomes a null that the others
 * ignore without a notice.
 */
#include "game/data/save/SaveGameShopVariable.h"

namespace gearlock {

DESCRIBE(ShopItem) { FIELDS(Item, Seen, Timer); }

DESCRIBE(SaveGameShopVariable) {
  FIELDS(Values);
  OPERATIONS(ReduceTimer, TriggerUpdate, Clear);
}

namespace {

struct SavedReward {
  ETrasureType Type{};
  std::string Name;
  ENGINE_STRUCT(SavedReward, Type, Name)
};

}  // namespace

// Serves both saving and loading: the form writes the local reward or overwrites it, and Item is
// then rebuilt from the result.
void ShopItem::ListSaved(SaveForm& form) {
  SavedReward reward{Item.Type(), Item.Name()};
  form("Item", reward);
  Item = TreasureReward(reward.Name, reward.Type);
  SAVED(Seen, Timer);
}

Shared<ShopItem> SaveGameShopVariable::FindItem(const std::string& name, ETrasureType type) const {
  for (const Shared<ShopItem>& item : Values)
    if (item->Item == TreasureReward(name, type)) return item;
  return nullptr;
}

// The check keeps each pair of name and type unique, which FindItem relies on as it returns the
// first match.
void SaveGameShopVariable::UnlockShopItem(const TreasureReward& item) {
  if (FindItem(item.Name(), item.Type())) return;
  Values.Add(Make<ShopItem>(item));
  OnUpdate();
}

void SaveGameShopVariable::SeeItem(const Shared<ShopItem>& item) {
  if (!item) return;
  item->Seen = true;
  OnUpdate();
}

void SaveGameShopVariable::SetTimer(const Shared<ShopItem>& item, int duration) {
  if (!item) return;
  item->Timer = duration;
  OnUpdate();
}

// Timers stop at 0, so 2 goes to 1, 0 and then stays. One notice covers the whole pass.
void SaveGameShopVariable::ReduceTimer() {
  for (const Shared<ShopItem>& item : Values)
    if (item->Timer > 0) --item->Timer;
  OnUpdate();
}

}  // namespace gearlock
