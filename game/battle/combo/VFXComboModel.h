#pragma once
#include "engine/math/Curve.h"
#include "game/core/Core.h"

namespace gearlock {

/// The tuning of the craft combo, and the time since its last craft.
class VFXComboModel : public Record {
  ENGINE_CLASS(VFXComboModel, Record)

 public:
  int Count() const;
  /// Seconds that the next craft may take.
  float currentDelayBetweenCombo() const { return delayCurve.Evaluate(float(Count())); }
  /// -1 below the first.
  int Level() const;

  float currentDelayCounter = 0;

 private:
  List<int> comboRequirements;  // the count at which each level starts
  Curve delayCurve;             // over the count
};

}  // namespace gearlock
