#pragma once
#include "game/core/Core.h"

namespace gearlock {

/// Shows a hint while no line of belts leads from a dispenser to a cannon, by way of whatever passes shots on.
/// Each peer looks at its own floor.
class BeltLineHint : public Component {
  ENGINE_CLASS(BeltLineHint, Component)

  void OnLateUpdate() override;
  void OnDisabled() override;

  Ref<SceneObject> _whileBroken;
};

}  // namespace gearlock
