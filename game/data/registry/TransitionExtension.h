#pragma once
#include "game/core/AssetPath.h"

namespace gearlock {

/// Where the next scene change leads, and how.
class TransitionExtension {
 public:
  // clang-format off
  ASSET(StringVariable, GetSceneLoadTargetVariable, "Variable/Scene/Variable_SceneLoadTarget");
  ASSET(IntVariable, GetSceneLoadTypeVariable, "Variable/Scene/Variable_SceneLoadType");
  ASSET(GameEvent, GetGCSceneCollectedTrigger, "EventTrigger/Scene/Trigger_Scene_GC_Collected");
  // clang-format on
};

}  // namespace gearlock
