#include "game/modifier/effects/ModifierEffectFloatValueGetter.h"

#include "engine/object/Describe.h"
#include "game/modifier/ModifierController.h"

namespace gearlock {

DESCRIBE(ModifierEffectFloatValueGetter) {}

bool EffectValue::TryGetStaticValue(float& retval) const {
  retval = getter ? 0 : staticValue;
  return !getter;
}

float EffectValue::GetValue(Ref<ModifierController> controller) const {
  if (!getter) return staticValue;
  const float value = getter->GetValue(controller) * scaler;
  switch (roundingMethod) {
    case Rounding::none:
      return value;
    case Rounding::ceiling:
      return static_cast<float>(CeilToInt(value)) * scalerAfterRounding;
    case Rounding::floor:
      return static_cast<float>(FloorToInt(value)) * scalerAfterRounding;
    case Rounding::round:
      return static_cast<float>(RoundToInt(value)) * scalerAfterRounding;
  }
  return staticValue;
}

}  // namespace gearlock
