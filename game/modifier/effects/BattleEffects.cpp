/*
 * Lets modifiers act on the battle through entries in the shared BattleEffectVariable, tank buffs,
 * raised event channels and orders to effect spawners. An entry is filed under an owner string,
 * and a removal has to build the very same string to reach it. Which side is meant is worked out
 * from the controller at each run, so one asset can serve either side. The effects that write
 * entries also report themselves to the controller through TrackAppliedEffect.
 */
#include "game/modifier/effects/BattleEffects.h"

#include "engine/data/Text.h"
#include "engine/object/ContentFaults.h"
#include "engine/object/Describe.h"
#include "game/battle/buffs/TankBuffController.h"
#include "game/battle/effects/BattleEffectVariable.h"
#include "game/core/events/TypedEvents.h"
#include "game/enemy/EnemyBehaviour.h"
#include "game/gameplay/items/ItemResourceInstanceData.h"
#include "game/modifier/ModifierController.h"
#include "game/presentation/effects/VFXSpawner.h"

namespace gearlock {

DESCRIBE(ModifierEffectBuffDebuffEffect) { FIELDS(_buffID, _value); }

void ModifierEffectBuffDebuffEffect::ExecuteEffect(Data data, Controller controller) {
  BattleEffectVariable::Get()->AddEffect(Owner(data), _buffID, _value);
  controller->TrackAppliedEffect(data, this);
}

// The key is put together again from the modifier's ID and this effect's name, so data must be the
// modifier that was passed at the run. A modifier "m1" and an effect "Boost" give "m1,Boost";
// without a modifier it is ",Boost". The controller takes no part in it.
void ModifierEffectBuffDebuffEffect::ExecuteEffectRemoved(Data data, Controller) {
  BattleEffectVariable::Get()->RemoveEffect(Owner(data));
}

void ModifierEffectBuffDebuffEffect::CheckContent(ContentFaults& faults) const {
  faults.ExpectName("battle effect", _buffID);
}

std::string ModifierEffectBuffDebuffEffect::InfoBox() const { return BattleEffectVariable::Get()->GetInfo(_buffID); }

// A tank's AI runs effects that belong to no modifier.
std::string ModifierEffectBuffDebuffEffect::Owner(Data data) const { return (data ? data->ID() : "") + "," + Name(); }

DESCRIBE(ModifierEffectBuffDebuffEffectBool) { FIELDS(_buffID, _value); }

void ModifierEffectBuffDebuffEffectBool::ExecuteEffect(Data data, Controller controller) {
  BattleEffectVariable::Get()->AddEffectBool(Owner(data, controller), _buffID, _value);
  controller->OnModEffectActivated(data);
  controller->TrackAppliedEffect(data, this);
}

void ModifierEffectBuffDebuffEffectBool::ExecuteEffectRemoved(Data data, Controller controller) {
  BattleEffectVariable::Get()->RemoveEffect(Owner(data, controller));
}

void ModifierEffectBuffDebuffEffectBool::CheckContent(ContentFaults& faults) const {
  faults.ExpectName("battle effect", _buffID);
}

// Unlike the key of the number effect, this one also holds the controller's owner ID and the
// flag's ID. Two controllers "A" and "B" that run the same modifier thus get keys of their own,
// such as "A,m1,Shield,flag" and "B,m1,Shield,flag", and removing one leaves the other.
std::string ModifierEffectBuffDebuffEffectBool::Owner(Data data, Controller controller) const {
  return controller->OwnerID() + "," + (data ? data->ID() : "") + "," + Name() + "," + _buffID;
}

DESCRIBE(ModifierEffectBuffDebuffEffectRemoveAll) {
  FIELDS(_removedEffect);
  // The run dereferences it without a check, so an asset has to name one.
  REQUIRED(_removedEffect);
}

// Runs only the other effect's removal. Its key is built from the data passed here, so it reaches
// just the entry that was added under the same modifier.
void ModifierEffectBuffDebuffEffectRemoveAll::ExecuteEffect(Data data, Controller controller) {
  _removedEffect->ExecuteEffectRemoved(data, controller);
}

DESCRIBE(ModifierEffectGiveTankDebuff) { FIELDS(isTargetSelf, tankBuffApplied); }

void ModifierEffectGiveTankDebuff::ExecuteEffect(Data data, Controller controller) {
  // isTargetSelf is relative to the controller; IsPlayersSide turns it into the players' side or
  // the other before the buff is added.
  TankBuffController::TryAddBuff(tankBuffApplied, controller->IsPlayersSide(isTargetSelf));
  controller->OnModEffectActivated(data);
}

DESCRIBE(ModifierEffectRaiseEvent) { FIELDS(_eventRaiseForAlly, _eventRaiseForEnemy, _isEventCountedAsMODActivator); }

void ModifierEffectRaiseEvent::ExecuteEffect(Data data, Controller controller) {
  // The channel goes by who runs the effect. There is no target flag here as there is in the tank
  // debuff.
  RaiseIfSet(controller->IsPlayer() ? _eventRaiseForAlly : _eventRaiseForEnemy);
  if (_isEventCountedAsMODActivator) controller->OnModEffectActivated(data);
}

DESCRIBE(ModifierEffectRaiseEventFloat) {
  FIELDS(_eventRaiseForAlly, _eventRaiseForEnemy, _value, _isEventCountedAsMODActivator);
}

// Same choice of channel as in the plain event, with _value sent along.
void ModifierEffectRaiseEventFloat::ExecuteEffect(Data data, Controller controller) {
  RaiseIfSet(controller->IsPlayer() ? _eventRaiseForAlly : _eventRaiseForEnemy, _value);
  if (_isEventCountedAsMODActivator) controller->OnModEffectActivated(data);
}

DESCRIBE(ModifierEffectRaiseEventInt) {
  FIELDS(_eventRaiseForAlly, _eventRaiseForEnemy, _value, _isEventCountedAsMODActivator);
}

void ModifierEffectRaiseEventInt::ExecuteEffect(Data data, Controller controller) {
  RaiseIfSet(controller->IsPlayer() ? _eventRaiseForAlly : _eventRaiseForEnemy, _value);
  if (_isEventCountedAsMODActivator) controller->OnModEffectActivated(data);
}

DESCRIBE(ModifierEffectVFXSpawner) {
  FIELDS(isTargetOnSelf, isEffectOnPlayerOnly, isTargetEventSpecificObject, vfxSpawnData);
  REQUIRED(vfxSpawnData);
}

void ModifierEffectVFXSpawner::ExecuteEffect(Data, Controller controller) {
  const bool onPlayers = controller->IsPlayersSide(isTargetOnSelf);
  // With isEffectOnPlayerOnly set, a target on the enemy's side gets no order at all. Without it
  // both sides are served.
  if (onPlayers || !isEffectOnPlayerOnly) VFXSpawner::ExecuteVFXSpawnerData(OrderFor(onPlayers));
}

// The shot is handed vfxSpawnData itself, so {0} in its ID is not filled in on this path. Only
// orders made by OrderFor have it replaced.
void ModifierEffectVFXSpawner::ExecuteEffectOnProjectile(Shot itemData, Data data, Controller controller) {
  if (isTargetEventSpecificObject)
    itemData->ApplyVFXSpawnData(vfxSpawnData);
  else
    ExecuteEffect(data, controller);
}

void ModifierEffectVFXSpawner::ExecuteEffectOnMonster(Ref<EnemyBehaviour> enemyBehavior, Data data,
                                                      Controller controller) {
  // A monster that has no spawner gets the order for the whole side, just as if
  // isTargetEventSpecificObject were off.
  if (const Ref<VFXSpawner> spawner = enemyBehavior->Find<VFXSpawner>(); spawner && isTargetEventSpecificObject)
    spawner->ExecuteSpawnerData(vfxSpawnData);
  else
    ExecuteEffect(data, controller);
}

void ModifierEffectVFXSpawner::ExecuteEffectRemoved(Data, Controller controller) {
  // Goes on only for an effect limited to the players whose target is the players' side, which is
  // also the only case in which such an effect gave an order. That is why OrderFor can be called
  // with true.
  if (!isEffectOnPlayerOnly || !controller->IsPlayersSide(isTargetOnSelf)) return;
  const Shared<VFXSpawnerData> order = OrderFor(true);
  // The order is a copy, so the change of type doesn't reach the asset, and its ID comes out the
  // same as at the run.
  order->SpawnDataType = VFXSpawnerDataType::killOne;
  VFXSpawner::ExecuteVFXSpawnerData(order);
}

// Copies the asset's data before filling in the ID. Written into the asset itself, the first
// side's name would replace {0} for good and the other side would get it too. An ID of "Smoke{0}"
// becomes "SmokeAlly" for the players and "SmokeEnemy" for the enemy.
Shared<VFXSpawnerData> ModifierEffectVFXSpawner::OrderFor(bool onPlayers) const {
  const auto order = Make<VFXSpawnerData>(*vfxSpawnData);
  order->ID = FormatPattern(order->ID, onPlayers ? "Ally" : "Enemy");
  return order;
}

}  // namespace gearlock
