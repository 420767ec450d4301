#pragma once
#include "game/core/Core.h"

namespace gearlock {

/// Keeps the pause screen from opening while it is enabled.
class UIPauseBlocker : public Component {
  ENGINE_CLASS(UIPauseBlocker, Component)

 public:
  /// Always on a client: only the host pauses.
  static bool IsPauseCurrentlyBlocked();
  /// The object's own, which it gets if it has none.
  static Ref<UIPauseBlocker> Of(SceneObject& object);

 private:
  void OnEnabled() override { _activeBlocker->Add(this); }
  void OnDisabled() override { _activeBlocker->Remove(Ref<UIPauseBlocker>(this)); }

  static inline GameLocal<List<Ref<UIPauseBlocker>>> _activeBlocker;
};

}  // namespace gearlock
