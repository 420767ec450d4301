#pragma once
#include "game/core/AssetPath.h"

namespace gearlock {

/// Requests for pop-ups that wait their turn.
class QueuePopUpExtension {
 public:
  // clang-format off
  ASSET(GameEventItemRes, GetPopUpUpgradeEvent, "EventTrigger/PopUpQueue/PopUp_Upgrade_Request");
  ASSET(GameEventString, GetPopUpTextEvent, "EventTrigger/PopUpQueue/PopUp_Text_Request");
  // clang-format on
};

}  // namespace gearlock
