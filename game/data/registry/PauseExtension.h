#pragma once
#include "game/core/AssetPath.h"

namespace gearlock {

/// The reasons for which the game stands still.
class PauseExtension {
 public:
  // clang-format off
  ASSET(BoolVariable, GetPauseVariable, "Variable/Gamestate/Variable_State_Pause");
  ASSET(BoolVariable, GetIsFocusVariable, "Variable/Gamestate/Variable_State_IsAppFocus");
  ASSET(BoolVariable, GetIsControllerDisconnectedVariable, "Variable/Gamestate/Variable_State_ControllerDisconnected");
  // clang-format on

  /// All of the above, for those who follow them all.
  static List<Ref<BoolVariable>> Reasons();
  /// One of them holds, and there is no session in which others would play on.
  static bool IsGameHalted();
};

}  // namespace gearlock
