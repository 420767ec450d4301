#include "game/gameplay/items/ItemDispenserController.h"

#include "game/core/events/TypedEvents.h"
#include "game/core/util/RandomItem.h"
#include "game/data/registry/GlobalConstant.h"
#include "game/data/registry/ItemResDataBankVar.h"
#include "game/data/registry/TutorialExtension.h"
#include "game/data/registry/VariableGetter.h"
#include "game/session/Role.h"

namespace gearlock {

DESCRIBE(ItemDispenserController) {
  FIELDS(varCurrentPlayerItemBank, varNextPlayerItemQueue, _itemLoadingTimeForSpeed0, varItemRefillCounter,
         varItemRefillCoolDown, varConveyorBeltSpeed, varPushDispenserTimeLeap, eventItemAddedToDispenserQueue,
         eventItemDispensed);
  REQUIRED(varCurrentPlayerItemBank, varNextPlayerItemQueue, varItemRefillCounter, varItemRefillCoolDown,
           varConveyorBeltSpeed, varPushDispenserTimeLeap);
  OPERATIONS(Initiate, ItemDispenserPush, AddItemToStock);
}

namespace {

using Card = ItemDispenserController::Card;

int QueueLength() { return GlobalConstant::instance()->maxItemOnQueue + 1; }

void Move(const Card& card, List<Card>& from, List<Card>& to) {
  if (from.Remove(card)) to.Add(card);
}

}  // namespace

void ItemDispenserController::OnStart() {
  if (!_itemLoadingTimeForSpeed0) _itemLoadingTimeForSpeed0 = VariableGetter::GetDefaultItemLoadDuration();
  varNextPlayerItemQueue->CreateNew(List<Card>(QueueLength()));
  varItemRefillCounter->SetValue(0);
  for (const Ref<ItemResourceData>& kind : varCurrentPlayerItemBank->Value())
    AddItemToStock(Make<ItemResourceInstanceData>(kind));
  if (!TutorialExtension::IsInFirstTutorial()) Initiate();
}

void ItemDispenserController::AddItemToStock(Card card) {
  card->SetupEvent({this, &Self::ItemFired}, {this, &Self::ItemSpawnedIntoEnemy}, {this, &Self::ItemEnemyKilled});
  _possibleItemPool.Add(card);
}

void ItemDispenserController::OnUpdate() {
  if (!_initiated) return;
  const Card loading = Loading();
  const float counter = CounterAfter(Time::Delta());
  // A client's clock waits for the host to dispense.
  if (Role::IsClient()) return varItemRefillCounter->SetValue(std::min(counter, 1.0f));
  const bool isDue = counter >= (loading ? 1 : varItemRefillCoolDown->Value());
  varItemRefillCounter->SetValue(isDue ? 0 : counter);
  if (!isDue) return;
  if (loading) {
    varNextPlayerItemQueue->RemoveAt(0);
    RaiseIfSet(eventItemDispensed, loading);
  }
  TryToFillNextItemOnQueue();
}

Card ItemDispenserController::Loading() const { return Queue().IsEmpty() ? nullptr : Queue().First(); }

float ItemDispenserController::CounterAfter(float seconds) const {
  float gain = seconds * varConveyorBeltSpeed->Value();
  if (const Card loading = Loading())
    gain *= (loading->currentData->AirSpeed() + 1) / _itemLoadingTimeForSpeed0->Value();
  return varItemRefillCounter->Value() + gain;
}

void ItemDispenserController::TryToFillNextItemOnQueue() {
  if (_possibleItemPool.IsEmpty()) _possibleItemPool = std::exchange(_usedItemPool, {});
  if (!_possibleItemPool.IsEmpty()) return AddItemToQueue(RandomItem(_possibleItemPool));
  Logger::Log("item run out of stock");
  AddItemToQueue(nullptr);
}

void ItemDispenserController::AddItemToQueue(Card card) {
  Move(card, _possibleItemPool, _spawnedItemPool);
  varNextPlayerItemQueue->AddNewProjectile(card);
  while (Queue().Count() > QueueLength()) varNextPlayerItemQueue->RemoveAt(0);
  RaiseIfSet(eventItemAddedToDispenserQueue, card);
}

// The card comes back with the scrap that its shot leaves behind.
void ItemDispenserController::ItemFired(Card card) {
  card->ResetToInitialData();
  Move(card, _spawnedItemPool, _lockedItemPool);
}

void ItemDispenserController::ItemSpawnedIntoEnemy(Card card) {
  Logger::Log("item into monster");
  ItemFired(card);
}

void ItemDispenserController::ItemEnemyKilled(Card card) {
  Logger::Log("item monser kill");
  card->ResetToInitialData();
  Move(card, _lockedItemPool, _usedItemPool);
}

}  // namespace gearlock
