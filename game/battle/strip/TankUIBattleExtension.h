#pragma once
#include "game/core/AssetPath.h"
#include "game/core/observable/Variables.h"

namespace gearlock {

class TankUIBattleExtension {
 public:
  ASSET(BoolVariable, IsShowWeaknessHintVariable, "Variable/Tank Battle/IsShowWeaknessHint");

  /// Whether the strip shows which element beats which.
  static bool IsShowWeaknessHint() { return IsShowWeaknessHintVariable()->Value(); }
  static void SetIsShowWeaknessHint(bool isShown) { IsShowWeaknessHintVariable()->SetValue(isShown); }
};

}  // namespace gearlock
