#pragma once
#include "game/tank/belts/IItemResourceHandler.h"

namespace gearlock {

/// Bounces the projectiles of a belt over a gap.
/// Unfinished: it only tells that it is there, and bounces nothing yet.
class Trampoline : public IItemResourceHandler {
  ENGINE_CLASS(Trampoline, IItemResourceHandler)

 public:
  static int ActiveTrampolineCount() { return _activeTrampolines->Count(); }

 private:
  void OnEnabled() override { _activeTrampolines->Add(this); }
  void OnDisabled() override { _activeTrampolines->Remove(this); }

  static inline GameLocal<List<Ref<Trampoline>>> _activeTrampolines;
};

}  // namespace gearlock
