#pragma once
#include "game/core/Core.h"

namespace gearlock {

/// Shows a hint while boarders carry all of the scrap, since the spawners rest until it is back.
class SwallowedScrapHint : public Component {
  ENGINE_CLASS(SwallowedScrapHint, Component)

  void OnUpdate() override;

  Ref<SceneObject> _whileGone;
  float _goneFor = 0;  // seconds
};

}  // namespace gearlock
