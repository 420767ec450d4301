/*
 * Looks up states by index, makes and destroys working copies of a whole AI, and estimates its
 * difficulty. Copying and destroying both reach down through states and patterns to the actions.
 */
#include "game/battle/ai/TankAIVar.h"

#include "game/data/registry/VariableGetter.h"

namespace gearlock {

DESCRIBE(TankAIVar) { FIELDS(OrderedAIState, TraceStack, BonusDifficulty, OverrideDifficulty); }

TankAIStateData TankAIVar::GetStateData(int index) const {
  if (index >= 0 && index < OrderedAIState.Count()) return OrderedAIState[index];
  // The other fields keep their defaults: no flipping, no target and no exit signals.
  return {.aiState = VariableGetter::GetTankAIDefaultState()};
}

List<Ref<TankAIPattern>> TankAIVar::GetAllPattern() const {
  List<Ref<TankAIPattern>> patterns;
  for (const TankAIStateData& entry : OrderedAIState)
    if (entry.aiState) patterns.AddRange(entry.aiState->GetAllPattern());
  return patterns;
}

void TankAIVar::SetProjectiles(const List<Ref<ItemResourceData>>& newProjectileBank) {
  for (const TankAIStateData& entry : OrderedAIState)
    if (entry.aiState) entry.aiState->SetProjectiles(newProjectileBank);
}

Ref<TankAIVar> TankAIVar::Copy() {
  const Ref<TankAIVar> copy = AssetStore::Copy(Ref(this));
  for (TankAIStateData& entry : copy->OrderedAIState)
    if (entry.aiState) entry.aiState = entry.aiState->Copy();
  return copy;
}

void TankAIVar::DestroyCopy() {
  // Actions go before their pattern and patterns before their states, because each is reached
  // through its owner.
  for (const Ref<TankAIPattern>& pattern : GetAllPattern()) {
    for (const Ref<TankAIAction>& action : pattern->AllPatternActions()) AssetStore::Destroy(action);
    AssetStore::Destroy(pattern);
  }
  for (const TankAIStateData& entry : OrderedAIState) AssetStore::Destroy(entry.aiState);
  AssetStore::Destroy(this);
}

float TankAIVar::GetAIDifficulty(bool isTryMaxValue) const {
  // Both values have to differ from -1; with just one set, the estimate is used.
  if (OverrideDifficulty.x != -1 && OverrideDifficulty.y != -1)
    return isTryMaxValue ? OverrideDifficulty.y : OverrideDifficulty.x;

  float difficulty = BonusDifficulty;
  float value = 0, time = 0, health = 100;  // of the stretch so far
  const auto endStretchAt = [&](float lowerHealth) {
    // The tiny addend avoids a division by zero. A worth of 50 over 10 seconds, from 100 to 60
    // percent health, adds 5 * 0.4 = 2.
    difficulty += value / (time + 0.000001f) * (health - lowerHealth) / 100;
    value = time = 0;
    health = lowerHealth;
  };
  for (int i = 0; i < OrderedAIState.Count(); ++i) {
    const Ref<TankAIState> state = GetState(i);
    if (!state) continue;
    // A state that does not interrupt is pooled with the stretch before it, its worth and time
    // added to the same sums.
    if (i > 0 && GetState(i - 1) && state->IsInterupting) endStretchAt(state->EnteringHealthThershold());
    value += state->GetStateTotalValue(isTryMaxValue);
    time += state->GetStateTotalTime();
  }
  endStretchAt(0);
  return difficulty;
}

}  // namespace gearlock
