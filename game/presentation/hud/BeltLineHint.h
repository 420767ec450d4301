#pragma once
#include "game/core/Core.h"

namespace gearlock {

/// Shows a hint while no line of belts leads from a dispenser to a cannon. Each peer looks at its own floor.
class BeltLineHint : public Component {
  ENGINE_CLASS(BeltLineHint, Component)

  void OnEnabled() override;
  void OnLateUpdate() override;
  void OnDisabled() override;
  void OnBeltsChanged() { _isStale = true; }

  Ref<SceneObject> _whileBroken;

  bool _isStale = false;
};

}  // namespace gearlock
