#pragma once
#include "game/core/Core.h"

namespace gearlock {

/// Switches the camera beside it on in stages.
class CameraActivate : public Component {
  ENGINE_CLASS(CameraActivate, Component)

 private:
  void OnEnabled() override { StartRoutine(Activate()); }
  Routine Activate();
};

}  // namespace gearlock
