#pragma once
#include "game/core/AssetPath.h"

namespace gearlock {

class ComboExtension {
 public:
  /// Projectiles crafted in quick succession.
  ASSET(IntVariable, GetComboCountVariable, "Variable/Gamestate/Variable_State_CraftComboCount");
};

}  // namespace gearlock
