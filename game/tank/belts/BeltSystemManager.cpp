/*
 * Sets the speed of the conveyor belts and decides when belts break, are patched up or are tossed
 * about. GameStart reads the difficulty, starts the first break delay and publishes the speed,
 * which is worked out again whenever one of three battle effects changes. Wear then follows one of
 * two ways, chosen by a setting: a timer in OnUpdate breaks a random belt, or a passing item
 * breaks the belt it has drained once the delay is over. Mishaps pick loose belts at random.
 */
#include "game/tank/belts/BeltSystemManager.h"

#include "game/battle/effects/BattleEffectVariable.h"
#include "game/character/Crew.h"
#include "game/core/events/GameEvent.h"
#include "game/core/observable/Variables.h"
#include "game/data/definitions/DifficultyVariable.h"
#include "game/data/registry/ChargingStationSet.h"
#include "game/data/registry/GlobalConstant.h"
#include "game/data/registry/VariableGetter.h"
#include "game/gameplay/grab/GrabableComponent.h"
#include "game/session/Role.h"
#include "game/tank/belts/BeltSystemManagerSetting.h"
#include "game/tank/belts/ConveyorBeltSet.h"

namespace gearlock {

DESCRIBE(BeltSystemManager) {
  FIELDS(onSpeedChangedEvent, varConveyorBeltSpeed, defaultRandomTossDistance);
  REQUIRED(varConveyorBeltSpeed);
  OPERATIONS(GameStart, UpdateConveyorSpeed, NotifyConveyorPassingItem, BreakRandomConveyorFromInteruption,
             TemporaryFixRandomConveyor, TossRandomConnectedConveyor);
  OVERLOAD(BreakRandomConveyor, void(int));
}

namespace {

constexpr int MIN_INTERUPTION_TO_GUARANTEE_CONNECTEDBREAK = 3;
constexpr const char* kSpeedPercentage = "Conv Belt Speed Addition Percentage";
constexpr const char* kSpeedAddition = "Conv Belt Speed Addition";
constexpr const char* kSpeedMultiplier = "Conv Belt Speed Multiplier";

BeltSystemManagerSetting& BeltSetting() { return *BeltSystemManagerSetting::Instance(); }
ConveyorBeltSet& LooseBelts() { return *GlobalConstant::instance()->conveyorBeltSetGrabableGrounded; }

}  // namespace

void BeltSystemManager::OnEnabled() {
  ChargingStationSet::GetActiveStationSet()->SetOnValueChange({this, &Self::UpdateChargingStationAvailability});
  for (const char* effect : {kSpeedMultiplier, kSpeedAddition, kSpeedPercentage})
    BattleEffectVariable::Get()->RegisterOnValueChange(effect, {this, &Self::UpdateConveyorSpeed});
}

// Has to name the same sources and handlers as OnEnabled; an effect added there must be added here
// too.
void BeltSystemManager::OnDisabled() {
  ChargingStationSet::GetActiveStationSet()->UnsetOnValueChange({this, &Self::UpdateChargingStationAvailability});
  for (const char* effect : {kSpeedMultiplier, kSpeedAddition, kSpeedPercentage})
    BattleEffectVariable::Get()->UnregisterOnValueChange(effect, {this, &Self::UpdateConveyorSpeed});
}

// The handler hears only of changes, so the stations that already exist are counted once here.
void BeltSystemManager::OnStart() { UpdateChargingStationAvailability(); }

void BeltSystemManager::UpdateChargingStationAvailability() {
  _isChargingStationAvailable = !ChargingStationSet::GetActiveStationSet()->Items().IsEmpty();
}

void BeltSystemManager::GameStart() {
  // Tells a difficulty value of zero from a real one. The answer is stored in the shared setting,
  // where both ways of wear look it up.
  BeltSetting().convBeltIsOccasionalBreak = VariableGetter::GetDifficultyData()->ConveyorBreakDifficultyValue() > 1e-6f;
  if (BeltSetting().convBeltIsOccasionalBreak) counterUntilNextDelay = GetBreakDelay();
  UpdateConveyorSpeed();
  _initiliazed = true;
}

void BeltSystemManager::UpdateConveyorSpeed() {
  const BattleEffectVariable& effects = *BattleEffectVariable::Get();
  // With a default of 2, percentages adding up to 0.5, an addition of 1 and a multiplier of 2, the
  // base is 3 and the speed (3 + 1) * 2 = 8. Percentages below -1 stop at a base of 0.
  const double base = BeltSetting().convBeltDefaultSpeed * std::max(0.0, 1 + effects.GetValueSum(kSpeedPercentage));
  const double speed = (base + effects.GetValueSum(kSpeedAddition)) * effects.GetValueProduct(kSpeedMultiplier);
  varConveyorBeltSpeed->SetValue(static_cast<float>(speed));
  RaiseIfSet(onSpeedChangedEvent);
}

// Wear.

float BeltSystemManager::GetBreakDelay() const {
  const BattleEffectVariable& effects = *BattleEffectVariable::Get();
  const auto players = static_cast<float>(CrewSize());
  // A curve value of 0.5 for the crew, a default of 20, an addition of 10 and a multiplier of 2
  // give 0.5 * 30 * 2 = 30 seconds.
  return static_cast<float>(
      BeltSetting().breakDelayMultiplierPerPlayer.Evaluate(players) *
      (BeltSetting().convBeltDefaultBreakDelay + effects.GetValueSum("Conv Belt Break Delay Addition")) *
      effects.GetValueProduct("Conv Belt Break Delay Multiplier"));
}

void BeltSystemManager::OnUpdate() {
  if (!_initiliazed || !BeltSetting().convBeltIsOccasionalBreak) return;
  counterUntilNextDelay -= Time::Delta();
  // When belts break only under items, the counter still runs down here and then stays at or below
  // zero until NotifyConveyorPassingItem starts it again.
  if (counterUntilNextDelay > 0 || BeltSetting().convBreakOnlyWhenPassingItem) return;
  BreakRandomConveyor(1);
  counterUntilNextDelay = GetBreakDelay();
}

void BeltSystemManager::NotifyConveyorPassingItem(Ref<PipeAssembler> belt) {
  if (!BeltSetting().convBeltIsOccasionalBreak || !BeltSetting().convBreakOnlyWhenPassingItem) return;
  // Power is taken before the checks, so a belt wears with each item even while the delay is
  // running.
  belt->ReducePower();
  if (counterUntilNextDelay > 0 || belt->GetChargeValue() > 0) return;
  // Leaves without restarting the delay, so the next drained belt that can break does so at once.
  if (belt->IsBreak() || belt->IsCharging() || belt->IsStaticConveyor()) return;
  if (_isChargingStationAvailable) belt->ForceWarningBreak();
  // Starts over even when there is no charging station and the belt was spared.
  counterUntilNextDelay = GetBreakDelay();
}

// Mishaps. The host alone picks the belts: a client would pick others.

void BeltSystemManager::BreakRandomConveyorFromInteruption(int count) {
  // An interruption of 3 belts or more is sure to try for a connected one; with 2 it is left to
  // chance.
  BreakRandomConveyor(count, true, count >= MIN_INTERUPTION_TO_GUARANTEE_CONNECTEDBREAK);
}

void BeltSystemManager::BreakRandomConveyor(int count, bool isFromInteruption, bool guaranteedHitConnected) {
  if (!_isChargingStationAvailable || Role::IsClient()) return;
  for (int i = 0; i < count; ++i) {
    // Only the first pick is aimed at a connected belt. If there is none, it falls back to any
    // fresh belt, like the later picks.
    Ref<PipeAssembler> belt =
        i == 0 && guaranteedHitConnected ? LooseBelts().GetRandomFreshConnectedConveyor() : nullptr;
    if (!belt) belt = LooseBelts().GetRandomFreshConveyor();
    if (belt) belt->SetWarningBreak(true, isFromInteruption);
  }
}

void BeltSystemManager::TemporaryFixRandomConveyor(int count) {
  if (Role::IsClient()) return;
  // A round that finds no broken belt is simply skipped.
  for (int i = 0; i < count; ++i)
    if (const Ref<PipeAssembler> belt = LooseBelts().GetRandomBrokenConveyor()) belt->ForceTemporaryRepair();
}

void BeltSystemManager::TossRandomConnectedConveyor(int count) {
  if (Role::IsClient()) return;
  for (int i = 0; i < count; ++i) {
    Ref<PipeAssembler> belt = LooseBelts().GetRandomConnectedConveyor();
    if (!belt) belt = LooseBelts().GetRandomConveyor();
    // A belt that can't be grabbed can't be tossed; its round is lost and no other belt is picked
    // instead.
    if (belt && belt->CompGrabable()) belt->CompGrabable()->TossToRandomPositon(defaultRandomTossDistance);
  }
}

}  // namespace gearlock
