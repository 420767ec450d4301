#pragma once
#include "game/core/Core.h"

namespace gearlock {

/// The sprites below it show through what stands in front of them.
class CoveredBody : public Component {
  ENGINE_CLASS(CoveredBody, Component)

 public:
  static inline GameLocal<List<Ref<CoveredBody>>> All;
  /// From 0, in full sight, to 1.
  virtual float Cover() const { return 0; }

 private:
  void OnEnabled() override { All->Add(this); }
  void OnDisabled() override { All->Remove(Ref<CoveredBody>(this)); }
};

}  // namespace gearlock
