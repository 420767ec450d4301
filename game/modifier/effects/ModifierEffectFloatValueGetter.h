#pragma once
#include "game/core/Core.h"

namespace gearlock {

class ModifierController;

/// A number that an effect reads from the running game.
class ModifierEffectFloatValueGetter : public DataAsset {
  ENGINE_CLASS(ModifierEffectFloatValueGetter, DataAsset)

 public:
  using Controller = Ref<ModifierController>;
  virtual float GetValue(Controller) const { return 0; }
};

ENGINE_ENUM(ModifierEffectFloatValueGetterRoundingMethod, none, ceiling, floor, round);

/// A number of an effect. In content a plain number, or { "getter": …, "scaler": … }.
struct ModifierEffectFloatValueGetterData {
  using Rounding = ModifierEffectFloatValueGetterRoundingMethod;

  bool IsValid() const { return static_cast<bool>(getter); }
  /// False, with 0, when there is a getter.
  bool TryGetStaticValue(float& retval) const;
  float GetValue(Ref<ModifierController> controller) const;
  /// Without its fraction.
  int GetWholeValue(Ref<ModifierController> controller) const { return ToInt(GetValue(controller)); }

  float staticValue = 0;  // without a getter; neither scaled nor rounded
  Ref<ModifierEffectFloatValueGetter> getter{};
  float scaler = 1;
  Rounding roundingMethod = Rounding::none;
  float scalerAfterRounding = 1;  // only where there is rounding

  ENGINE_STRUCT(ModifierEffectFloatValueGetterData, staticValue, getter, scaler, roundingMethod, scalerAfterRounding)
};

using EffectValue = ModifierEffectFloatValueGetterData;

}  // namespace gearlock
