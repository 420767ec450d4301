#pragma once
#include "engine/data/SaveForm.h"
#include "game/core/AssetPath.h"
#include "game/data/definitions/TreasureReward.h"

namespace gearlock {

/// One thing that the research station may offer.
class ShopItem : public Record {
  ENGINE_CLASS(ShopItem, Record)

 public:
  ShopItem() = default;
  explicit ShopItem(TreasureReward item) : Item(std::move(item)) {}

  TreasureReward Item;
  bool Seen = false;
  int Timer = 0;

  void ListSaved(SaveForm& form);
};

/// What the research station has in store. Items are told apart by their reward's name and type.
class SaveGameShopVariable : public DataAsset {
  ENGINE_CLASS(SaveGameShopVariable, DataAsset)

 public:
  ASSET(SaveGameShopVariable, Get, "Variable/Gamestate/Variable_State_Unlocked_Shop");

  List<Shared<ShopItem>> Values;
  Chain<void()> OnUpdate;

  void UnlockShopItem(const TreasureReward& item);
  void SeeItem(const std::string& name, ETrasureType type) { SeeItem(FindItem(name, type)); }
  void SeeItem(const Shared<ShopItem>& item);
  void SetTimer(const std::string& name, ETrasureType type, int duration) { SetTimer(FindItem(name, type), duration); }
  void SetTimer(const Shared<ShopItem>& item, int duration);
  void ReduceTimer();
  void TriggerUpdate() { OnUpdate(); }
  void Clear() { Values.Clear(); }

 private:
  Shared<ShopItem> FindItem(const std::string& name, ETrasureType type) const;
};

}  // namespace gearlock
