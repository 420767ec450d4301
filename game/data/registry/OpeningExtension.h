#pragma once
#include "game/core/AssetPath.h"

namespace gearlock {

/// Channels of the opening scene.
class OpeningExtension {
 public:
  // clang-format off
  ASSET(GameEvent, GetSceneStartEvent, "EventTrigger/Opening/Trigger_Opening_Start");
  ASSET(GameEvent, GetPlayer1Join, "EventTrigger/Opening/Trigger_Opening_Player1Join");
  // clang-format on
};

}  // namespace gearlock
