#pragma once
#include "game/core/Core.h"

namespace gearlock {

/// Stands in the empty scene: frees what the last scene left behind, then lets the transition go on.
class SceneGCCollector : public Component {
  ENGINE_CLASS(SceneGCCollector, Component)

  void OnStart() override { StartRoutine(Collect()); }
  Routine Collect();
};

/// Clears its scene and begins again at the first scene of the build.
class RestartGameController : public Component {
  ENGINE_CLASS(RestartGameController, Component)

  void OnStart() override { CallLater(0.5f, {this, &Self::Restart}); }
  void Restart();
};

/// Loads companion scenes beside its own.
class SceneAdditiveLoader : public Component {
  ENGINE_CLASS(SceneAdditiveLoader, Component)

  void OnWake() override;

  List<std::string> loadedScenes;
};

}  // namespace gearlock
