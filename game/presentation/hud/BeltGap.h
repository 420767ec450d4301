#pragma once
#include "game/core/Core.h"

namespace gearlock {

/// On the paint under a loose belt: what lies over it must not hide that the belt is gone.
class BeltGap : public Component {
  ENGINE_CLASS(BeltGap, Component)

 public:
  /// `area`: in shares of the main camera's picture.
  static bool ShowsWithin(const Rect& area);

 private:
  void OnEnabled() override { _all->Add(this); }
  void OnDisabled() override { _all->Remove(this); }

  static inline GameLocal<List<Ref<BeltGap>>> _all;
};

}  // namespace gearlock
