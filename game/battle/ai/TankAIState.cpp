/*
 * Checks, copies and measures a state by going through its patterns. Entries without a pattern are
 * skipped, so they add neither time nor worth.
 */
#include "game/battle/ai/TankAIState.h"

#include "game/data/registry/GlobalConstant.h"

namespace gearlock {

DESCRIBE(TankAIState) {
  FIELDS(OrderedAIPatterns, HealthThreshold, IsEnteringOnLowHealth, IsInterupting, IsAutoContinue);
}

void TankAIState::CheckContent(ContentFaults& faults) const {
  // A repeating state without any duration would start again at once. Only the plain wind-up and
  // recovery times count here, not offsets or bonuses.
  if (!IsAutoContinue && GetStateTotalTime() <= 0) faults.Add("a state that repeats has to take time");
}

float TankAIState::EnteringHealthThershold() const {
  // The constant is a fraction and the threshold a percentage: 0.3 becomes 30.
  return IsEnteringOnLowHealth ? GlobalConstant::instance()->tankLowHealthPercentage * 100 : HealthThreshold;
}

List<Ref<TankAIPattern>> TankAIState::GetAllPattern() const {
  List<Ref<TankAIPattern>> patterns;
  for (const TankAIPaternData& entry : OrderedAIPatterns)
    if (entry.pattern) patterns.Add(entry.pattern);
  return patterns;
}

void TankAIState::SetProjectiles(const List<Ref<ItemResourceData>>& newProjectileBank) {
  for (const Ref<TankAIPattern>& pattern : GetAllPattern()) pattern->SetProjectiles(newProjectileBank);
}

Ref<TankAIState> TankAIState::Copy() {
  const Ref<TankAIState> copy = AssetStore::Copy(Ref(this));
  // Entries are taken by reference, so each pattern is replaced within the copy and the original
  // keeps its own.
  for (TankAIPaternData& entry : copy->OrderedAIPatterns)
    if (entry.pattern) entry.pattern = entry.pattern->Copy();
  return copy;
}

float TankAIState::GetStateTotalTime() const {
  float time = 0;
  for (const Ref<TankAIPattern>& pattern : GetAllPattern()) time += pattern->GetTotalTimeOnPattern();
  return time;
}

float TankAIState::GetStateTotalValue(bool isTryMaxValue) const {
  float value = 0;
  for (const Ref<TankAIPattern>& pattern : GetAllPattern()) value += pattern->GetPatternValue(isTryMaxValue);
  return value;
}

}  // namespace gearlock
