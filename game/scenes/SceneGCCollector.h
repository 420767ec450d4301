#pragma once
#include "game/core/Core.h"

namespace gearlock {

/// Stands in the empty scene: frees what the last scene left behind, then lets the transition go on.
class SceneGCCollector : public Component {
  ENGINE_CLASS(SceneGCCollector, Component)

  void OnStart() override { StartRoutine(Collect()); }
  Routine Collect();
};

}  // namespace gearlock
