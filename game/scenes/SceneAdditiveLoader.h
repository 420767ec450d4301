#pragma once
#include "game/core/Core.h"

namespace gearlock {

/// Loads companion scenes beside its own.
class SceneAdditiveLoader : public Component {
  ENGINE_CLASS(SceneAdditiveLoader, Component)

  void OnWake() override;

  List<std::string> loadedScenes;
};

}  // namespace gearlock
