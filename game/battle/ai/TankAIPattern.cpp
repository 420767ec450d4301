/*
 * Works out how long a pattern winds up and recovers, and gathers, copies and rates the actions it
 * holds. A duration is the base time plus a random offset and a bonus for crew size, with active
 * modifiers adding to the wind-up; it is then scaled by difficulty. The bonuses per loop are
 * handed out separately and are not part of these totals. Whatever concerns projectiles goes
 * through the shoot actions, picked by type from the enter, action and exit lists together.
 */
#include "game/battle/ai/TankAIPattern.h"

#include "game/battle/ai/actions/TankAIActionShoot.h"
#include "game/character/Crew.h"
#include "game/data/definitions/DifficultySettingExtension.h"
#include "game/data/registry/ModifierExtension.h"
#include "game/modifier/VariableModifiers.h"

namespace gearlock {

DESCRIBE(TankAIPattern) {
  FIELDS(_isRandomWindUp, WindUp, _randomWindUpOffset, _bonusWindupPerPlayerCount, _bonusWindupPerLoopCount,
         _bonusWindupPerModifierActive);
  FIELDS(_isRandomRecovery, Recovery, _randomRecoveryOffset, _bonusRecoveryPerPlayerCount, _bonusRecoveryPerLoopCount);
  FIELDS(OnPatternEnter, OnPatternAction, OnPatternExit);
  FIELDS(IgnoreDifficultyTimeScaling, IsScaledWithPerpareConveyorMultiplier, IsScaledWithExhaustedMultiplier);
}

namespace {

// An index outside the table takes the nearest entry. With {0.5, 1, 2}, index 5 gives 2 and index
// -1 gives 0.5.
float Entry(const List<float>& table, int index) {
  return table.IsEmpty() ? 0 : table[Clamp(index, 0, table.Count() - 1)];
}

}  // namespace

float TankAIPattern::TotalWindUpTime() const { return TotalTime(WindUp, WindUpOffset(), GetBonusWindup(CrewSize())); }

float TankAIPattern::TotalRecoveryTime() const {
  return TotalTime(Recovery, RecoveryOffset(), GetBonusRecovery(CrewSize()));
}

float TankAIPattern::TotalTime(float base, float offset, float bonus) const {
  // The floor comes before the multipliers: a base of 2, a draw of -3 and a bonus of 0.5 give 0,
  // not -0.5.
  float time = std::max(base + Random::Current().Range(-offset, offset) + bonus, 0.0f);
  const DifficultySettingData& difficulty = *DifficultySettingExtension::CurrentSetting();
  // With both flags set the multipliers combine: 4 seconds at 0.5 and 1.5 become 3.
  if (IsScaledWithExhaustedMultiplier) time *= difficulty.EnemyDownTimeMultiplier;
  if (IsScaledWithPerpareConveyorMultiplier) time *= difficulty.EnemyPrepareConveyorTimeMultiplier;
  return time;
}

float TankAIPattern::GetBonusWindup(int playerCount) const {
  // The table starts at one player, so a crew of 1 reads entry 0.
  float bonus = Entry(_bonusWindupPerPlayerCount, playerCount - 1);
  for (const auto& [modifier, seconds] : _bonusWindupPerModifierActive) {
    if (!ModifierExtension::GetActiveFactionModifiers()->IsModifierActive(modifier)) continue;
    bonus += static_cast<float>(seconds);
    Logger::Log("BONUS WINDUP " + modifier);
  }
  return bonus;
}

float TankAIPattern::GetBonusRecovery(int playerCount) const {
  return Entry(_bonusRecoveryPerPlayerCount, playerCount - 1);
}
// Unlike the player count, the loop count is the index itself: loop 0 reads entry 0.
float TankAIPattern::GetBonusWindupPerLoop(int loopCount) const { return Entry(_bonusWindupPerLoopCount, loopCount); }
float TankAIPattern::GetBonusRecoveryPerLoop(int loopCount) const {
  return Entry(_bonusRecoveryPerLoopCount, loopCount);
}

// The list refers to the pattern's own actions, so a change made through it, as in SetProjectiles,
// changes the pattern.
List<Ref<TankAIAction>> TankAIPattern::AllPatternActions() const {
  List<Ref<TankAIAction>> actions = OnPatternEnter;
  actions.AddRange(OnPatternAction);
  actions.AddRange(OnPatternExit);
  return actions;
}

List<Ref<TankAIActionShoot>> TankAIPattern::ShootActions() const {
  List<Ref<TankAIActionShoot>> shots;
  for (const Ref<TankAIAction>& action : AllPatternActions())
    if (const auto shot = action.As<TankAIActionShoot>()) shots.Add(shot);
  return shots;
}

void TankAIPattern::SetProjectiles(const List<Ref<ItemResourceData>>& newProjectileBank) {
  for (const Ref<TankAIActionShoot>& shot : ShootActions()) shot->SetProjectiles(newProjectileBank);
}

Ref<TankAIPattern> TankAIPattern::Copy() {
  const Ref<TankAIPattern> copy = AssetStore::Copy(Ref(this));
  // Each reference is replaced in place, so that new projectiles for the copy do not reach the
  // original's actions.
  for (List<Ref<TankAIAction>>* actions : {&copy->OnPatternEnter, &copy->OnPatternAction, &copy->OnPatternExit})
    for (Ref<TankAIAction>& action : *actions) action = action->Copy();
  return copy;
}

List<TankAIActionThreatData> TankAIPattern::GetAllPotentialThreatData() const {
  List<TankAIActionThreatData> threats;
  for (const Ref<TankAIAction>& action : AllPatternActions())
    if (const auto threat = action->GetActionThreatLevel(); threat.threatType != TankAIActionThreatType::none)
      threats.Add(threat);
  return threats;
}

// A projectile fired by two shoot actions is listed twice.
List<Ref<ItemResourceData>> TankAIPattern::GetProjectiles() const {
  List<Ref<ItemResourceData>> projectiles;
  for (const Ref<TankAIActionShoot>& shot : ShootActions()) projectiles.Add(shot->GetProjectile());
  return projectiles;
}

// Without shoot actions the sum is 0, so such a pattern adds only time to the difficulty estimate.
float TankAIPattern::GetPatternValue(bool isTryMaxValue) const {
  float value = 0;
  for (const Ref<TankAIActionShoot>& shot : ShootActions()) value += shot->GetProjectileValue(isTryMaxValue);
  return value;
}

}  // namespace gearlock
