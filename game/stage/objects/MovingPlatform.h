#pragma once
#include "game/core/Core.h"

namespace gearlock {

/// Whether a hero stands over the middle of a platform.
bool IsHeroAbove(const Collider& platform);

/// Carries the heroes who stand on it; something else moves it. Its box has to be about 3 high to find them.
class MovingPlatform : public Component {
  ENGINE_CLASS(MovingPlatform, Component)

  void OnEnabled() override { _lastPosition = Position(); }
  void OnLateUpdate() override;

  Vector3 _lastPosition;
};

}  // namespace gearlock
