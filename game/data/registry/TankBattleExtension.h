#pragma once
#include "game/core/AssetPath.h"

namespace gearlock {

/// Health and armour of both tanks in a battle.
class TankBattleExtension {
 public:
  // clang-format off
  ASSET(IntVariable, GetAllyCurrentHealth, "Variable/Tank Battle/AllyTankHealth");
  ASSET(IntVariable, GetAllyMaxHealth, "Variable/Tank Battle/AllyTankMaxHealth");
  ASSET(IntVariable, GetAllyTankArmor, "Variable/Tank Battle/AllyTankArmor");
  ASSET(IntVariable, GetEnemyCurrentHealth, "Variable/Tank Battle/EnemyTankHealth");
  ASSET(IntVariable, GetEnemyMaxHealth, "Variable/Tank Battle/EnemyTankMaxHealth");
  ASSET(IntVariable, GetEnemyTankArmor, "Variable/Tank Battle/EnemyTankArmor");
  // clang-format on
};

}  // namespace gearlock
