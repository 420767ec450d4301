#pragma once
#include "game/core/Core.h"

namespace gearlock {

/// Shows an object while a room is being made or looked for.
class ConnectingSign : public Component {
  ENGINE_CLASS(ConnectingSign, Component)

 private:
  void OnLateUpdate() override;

  Ref<SceneObject> _sign;
};

}  // namespace gearlock
