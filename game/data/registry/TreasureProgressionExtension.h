#pragma once
#include "game/core/AssetPath.h"

namespace gearlock {

/// The stages of the money transfer after a run.
class TreasureProgressionExtension {
 public:
  // clang-format off
  ASSET(GameEvent, GetProgressionStartEvent, "EventTrigger/UI/Money Transfer/Trigger_Money_Transfer_Scene_Start");
  ASSET(GameEvent, GetCalculationStartEvent, "EventTrigger/UI/Money Transfer/Trigger_Money_Transfer_Start");
  ASSET(GameEvent, GetProgressionEndEvent, "EventTrigger/UI/Money Transfer/Trigger_Money_Transfer_Scene_End");
  // clang-format on
};

}  // namespace gearlock
