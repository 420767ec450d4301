/*
 * Runs the life of each buff on one tank, from a hit or a modifier to its end. A first application
 * creates an instance, applies it, publishes its name and raises buffApply; a repeat only reaches
 * the instance's AddBuffStack. OnUpdate ticks the instances, and every ending goes through
 * RemoveBuff, which undoes those steps. Instances act on their tank through this class, which
 * passes damage and speed on as events or to the tank's AI. The two static references let other
 * code address a side without holding its controller.
 */
#include "game/battle/buffs/TankBuffController.h"

#include "game/battle/ai/TankAIController.h"
#include "game/core/events/TypedEvents.h"
#include "game/data/registry/GameplayExtension.h"
#include "game/data/registry/StringsVariable.h"
#include "game/gameplay/items/ItemResourceInstanceData.h"
#include "game/stage/hazards/DebuffHazardManager.h"

namespace gearlock {

DESCRIBE(TankBuffController) {
  FIELDS(isAlly, tankAIController, tankDamageAnyEvent, tankDamageBurnEvent, setTankDamageMultiplier, tankSetSpeedEvent,
         tankResetSpeedEvent, buffApply, buffEnd);
  REQUIRED(tankDamageAnyEvent, tankDamageBurnEvent, buffApply, buffEnd);
  OPERATIONS(GetShot, ClearBuff, DamageTank, BurnDamageTank, SetTankSpeed, ResetTankSpeed, SetTankDamageMultiplier,
             ClearAISpeedEffector);
  OVERLOAD(TryAddBuff, void(Ref<TankBuff>));
}

void TankBuffController::OnWake() {
  (isAlly ? allyBuffController : enemyBuffController) = this;
  // The name list lives outside this component, so it is emptied here, whatever it held before.
  BuffList()->Values.Clear();
}

void TankBuffController::TryAddBuff(Ref<TankBuff> buff, bool toAllyTank) {
  if (const auto side = *(toAllyTank ? allyBuffController : enemyBuffController)) side->TryAddBuff(buff);
}

int TankBuffController::IsBuffApplied(Ref<TankBuff> buff, bool toAllyTank) {
  const auto side = *(toAllyTank ? allyBuffController : enemyBuffController);
  return side ? side->GetBuffAppliedStack(buff) : 0;
}

void TankBuffController::GetShot(Shared<ItemResourceInstanceData> itemData) {
  for (const Ref<TankBuff>& buff : itemData->CurrentDebuff()) TryAddBuff(buff);
}

void TankBuffController::TryAddBuff(Ref<TankBuff> buff) {
  Logger::Log("try add" + buff->Name());
  // A repeat adds no second name and raises no buffApply, so RemoveBuff has just one name to take
  // away.
  if (const Shared<TankBuffInstance> applied = InstanceOf(buff)) return applied->AddBuffStack(*this);

  const Shared<TankBuffInstance> instance = buff->CreateInstance();
  // Must come before ApplyBuff: RemoveBuff ignores an instance that isn't in this list.
  appliedBuffs.Add(instance);
  instance->ApplyBuff(*this);
  BuffList()->Add(buff->Name());
  buffApply->Raise(buff);
  // Only now: an end that came before the announcement would leave its name and its effect on the tank for good.
  if (buff->hasNoDuration) RemoveBuff(instance);
}

// Going backwards, removing the current buff skips no other. If the tick at index 2 clears all
// three, the bounds check passes over 1 and 0. The local Shared keeps an instance alive while it
// removes itself.
void TankBuffController::OnUpdate() {
  // A tick can end any buff, or all of them with the battle.
  for (int i = appliedBuffs.Count() - 1; i >= 0; --i)
    if (i < appliedBuffs.Count()) Shared(appliedBuffs[i])->UpdateBuffEffect(*this);
}

void TankBuffController::RemoveBuff(Shared<TankBuffInstance> instance) {
  // Leaving the list first makes the rest run once: if deactivating the hazard calls back into
  // RemoveBuff, that call finds nothing and returns.
  if (!appliedBuffs.Remove(instance)) return;
  if (instance->hazardManager) instance->hazardManager->DeactivateHazard();
  instance->OnBuffRemoved(*this);
  BuffList()->Remove(instance->data->Name());
  buffEnd->Raise(instance->data);
}

void TankBuffController::ClearBuff() {
  // RemoveBuff shrinks appliedBuffs, hence the loop over a copy.
  for (const Shared<TankBuffInstance>& instance : List(appliedBuffs)) RemoveBuff(instance);
}

int TankBuffController::GetBuffAppliedStack(Ref<TankBuff> buff) const {
  const Shared<TankBuffInstance> instance = InstanceOf(buff);
  return instance ? instance->currentStack : 0;
}

Shared<TankBuffInstance> TankBuffController::InstanceOf(const Ref<TankBuff>& buff) const {
  // Buffs match by asset, not by kind, so two different burn assets run side by side with their
  // own stacks.
  for (const Shared<TankBuffInstance>& instance : appliedBuffs)
    if (instance->data == buff) return instance;
  return nullptr;
}

Ref<StringsVariable> TankBuffController::BuffList() const {
  return isAlly ? GameplayExtension::GetAllyBuff() : GameplayExtension::GetEnemyBuff();
}

void TankBuffController::DamageTank(int damage) { tankDamageAnyEvent->Raise(damage); }

void TankBuffController::BurnDamageTank(int damage) {
  // Burn damage counts as ordinary damage too: 5 raises the general event with 5, then the burn
  // event with 5.
  DamageTank(damage);
  tankDamageBurnEvent->Raise(damage);
}

// Unlike the damage events, these three may be left unassigned, and then the call does nothing.
void TankBuffController::SetTankSpeed(float speed) { RaiseIfSet(tankSetSpeedEvent, speed); }
void TankBuffController::ResetTankSpeed() { RaiseIfSet(tankResetSpeedEvent); }
void TankBuffController::SetTankDamageMultiplier(float multiplier) { RaiseIfSet(setTankDamageMultiplier, multiplier); }

void TankBuffController::AddAISpeedEffector(Effector effector) {
  if (tankAIController) tankAIController->AddSpeedEffector(effector);
}

void TankBuffController::RemoveAISpeedEffector(Effector effector) {
  if (tankAIController) tankAIController->RemoveSpeedEffector(effector);
}

void TankBuffController::RemoveAllAISpeedEffector(Effector effector) {
  if (tankAIController) tankAIController->RemoveAllSpeedEffector(effector);
}

void TankBuffController::ClearAISpeedEffector() {
  if (tankAIController) tankAIController->ClearSpeedEffector();
}

}  // namespace gearlock
