#pragma once
#include "game/core/AssetPath.h"

namespace gearlock {

class GameEvent;
class GameEventItemResInstanceData;
class ItemResDataBankVar;
class ItemResourceData;
class ItemResourceInstanceData;
class ProjectileBlueprintItemSet;
class ScrapColorQueue;
struct CraftingQueues;

/// Keeps the queue of blueprints filled from the players' bank, and turns the recycler's colours into projectiles.
/// The host decides; clients only hear of it.
class ProjectileBlueprintController : public Component {
  ENGINE_CLASS(ProjectileBlueprintController, Component)

 public:
  /// A projectile of the bank. None comes twice before all have come.
  using Card = Shared<ItemResourceInstanceData>;

  static Ref<ProjectileBlueprintItemSet> blueprintOnQueueSet();

  /// Takes the bank's projectiles and fills the queue.
  void StartSetAmmo();
  void SetItemBank();
  void SetFillItem();
  /// None when no card is left to draw.
  Card TryToFillNextItemOnQueue();
  /// Leaves the card in the pool.
  bool GetRandomAvailableItemData(Card& card) const;
  /// Makes the dispensed cards drawable again.
  void ReturnItemPool();
  void ItemSpawned(Card card);
  void AddItemToStock(Card card);
  void AddItemToQueue(Card card);

  /// The places of the blueprints that the queued scrap fits, and of the first that it completes, or -1.
  List<int> GetPossibleBlueprintToMake(int& craftableProjectileIdx) const;
  /// The projectile is not the card itself, which may be drawn again while belt devices change the projectile.
  void DispenseItem(Card dispensedItem);
  void DispenseItem(Ref<ItemResourceData> dispensedProjectile);
  void ForceDispenseBlueprint(int index);
  /// Blueprints take no time to load.
  bool isItemCurrentlyBeingLoaded() const { return false; }

  void SendDataAmmoToClient(Card card);
  void SetDataToClient(std::string projectileID);
  CraftingQueues Queues() const;
  /// On a client: makes both queues what the host's are, recipes included.
  void FollowHost(const CraftingQueues& host);

 private:
  void OnEnabled() override;
  void OnStart() override;
  void OnScrapQueueChange();
  void AnnounceResult(bool isSuccess);

  ASSET(StringVariable, _failedItemIDOverrideVariable, "Variable/Tank Battle/Variable_Battle_Trash_Override");
  static inline GameLocal<Ref<ProjectileBlueprintItemSet>> _blueprintOnQueueSet;

  Ref<ItemResourceData> _failedBlueprintItem;  // what a failed recipe gives
  Ref<ItemResDataBankVar> varCurrentPlayerItemBank;
  Ref<ScrapColorQueue> projectileScrapOnQueueSet;
  Ref<GameEventItemResInstanceData> eventItemAddedToDispenserQueue, eventItemDispensed;
  Ref<GameEvent> eventMakeBlueprintSuccess, eventMakeBlueprintFail;

  List<Card> _possibleItemPool, _usedItemPool;
};

}  // namespace gearlock
