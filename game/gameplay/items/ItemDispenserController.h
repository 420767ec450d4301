#pragma once
#include "game/data/registry/ItemResInstanceDataBankVar.h"
#include "game/gameplay/items/ItemResourceInstanceData.h"

namespace gearlock {

class GameEventItemResInstanceData;
class ItemResDataBankVar;

/// A dispenser queue that needs no scrap: it draws cards from the bank and dispenses them by the clock.
class ItemDispenserController : public Component {
  ENGINE_CLASS(ItemDispenserController, Component)

 public:
  using Card = Shared<ItemResourceInstanceData>;

  /// Starts the clock, which waits for this during the first tutorial.
  void Initiate() { _initiated = true; }
  /// Moves the clock forward by a leap.
  void ItemDispenserPush() { varItemRefillCounter->SetValue(CounterAfter(varPushDispenserTimeLeap->Value())); }
  void AddItemToStock(Card card);
  /// None leaves a gap in the queue.
  void AddItemToQueue(Card card);
  void TryToFillNextItemOnQueue();
  /// The next comes first.
  const List<Card>& Queue() const { return varNextPlayerItemQueue->Value(); }

 private:
  void OnStart() override;
  void OnUpdate() override;

  Card Loading() const;
  float CounterAfter(float seconds) const;
  void ItemFired(Card card);
  void ItemSpawnedIntoEnemy(Card card);
  void ItemEnemyKilled(Card card);

  Ref<ItemResDataBankVar> varCurrentPlayerItemBank;
  Ref<ItemResInstanceDataBankVar> varNextPlayerItemQueue;
  Ref<FloatVariable> _itemLoadingTimeForSpeed0;  // the belts' own unless content names another
  Ref<FloatVariable> varItemRefillCounter, varItemRefillCoolDown, varConveyorBeltSpeed, varPushDispenserTimeLeap;
  Ref<GameEventItemResInstanceData> eventItemAddedToDispenserQueue, eventItemDispensed;

  // A card goes from one to the next, and from the last back to the first.
  List<Card> _possibleItemPool, _spawnedItemPool, _lockedItemPool, _usedItemPool;
  bool _initiated = false;
};

}  // namespace gearlock
