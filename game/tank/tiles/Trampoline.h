#pragma once
#include "game/core/Core.h"

namespace gearlock {

/// Bounces the projectiles of a belt over a gap.
class Trampoline : public Component {
  ENGINE_CLASS(Trampoline, Component)

 public:
  static int ActiveTrampolineCount() { return _activeTrampolines->Count(); }

 private:
  void OnEnabled() override { _activeTrampolines->Add(this); }
  void OnDisabled() override { _activeTrampolines->Remove(this); }

  static inline GameLocal<List<Ref<Trampoline>>> _activeTrampolines;
};

}  // namespace gearlock
