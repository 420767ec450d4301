/*
 * Creates effector assets in code and folds a list of effectors into one number.
 */
#include "game/core/util/StackableEffector.h"

namespace gearlock {

DESCRIBE(StackableEffectorAdditionMultiplicationPair) {}

Ref<StackableEffectorAdditionMultiplicationPair> StackableEffectorAdditionMultiplicationPair::Create(
    float addition, float multiplication, bool isStackable) {
  const auto effector = AssetStore::Create<StackableEffectorAdditionMultiplicationPair>();
  effector->Value = {addition, multiplication};
  effector->IsStacking = isStackable;
  return effector;
}

float ApplyEffectors(float base, const PairEffectorManager::Effectors& effectors) {
  // These starting values are neutral, so an empty list gives back the base.
  float sum = 0, product = 1;
  for (const auto& effector : effectors) {
    if (!effector) continue;
    sum += effector->Value.AdditionValue;
    product *= effector->Value.MultiplicationValue;
  }
  // Base 10 with {2, 1.5} and {3, 2} gives (10 + 5) * 3 = 45, whichever comes first.
  return (base + sum) * product;
}

}  // namespace gearlock
