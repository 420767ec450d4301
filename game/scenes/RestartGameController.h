#pragma once
#include "game/core/Core.h"

namespace gearlock {

/// Clears its scene and begins again at the first scene of the build.
class RestartGameController : public Component {
  ENGINE_CLASS(RestartGameController, Component)

  void OnStart() override { CallLater(0.5f, {this, &Self::Restart}); }
  void Restart();
};

}  // namespace gearlock
