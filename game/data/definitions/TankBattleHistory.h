#pragma once
#include "game/core/AssetPath.h"

namespace gearlock {

class ItemResourceInstanceData;
class StringsVariable;

/// Notes which projectiles each side has fired in this battle. Scenes wire it to their events.
class TankBattleHistory : public Component {
  ENGINE_CLASS(TankBattleHistory, Component)

 public:
  ASSET(StringsVariable, GetAllyProjectileShotHistory, "Variable/Tank Battle/TankBattleHistory_AllyProjectileShot");
  ASSET(StringsVariable, GetEnemyProjectileShotHistory, "Variable/Tank Battle/TankBattleHistory_EnemyProjectileShot");

  void OnAllyShot(Shared<ItemResourceInstanceData> projectileShot);
  void OnEnemyShot(Shared<ItemResourceInstanceData> projectileShot);
  void ClearHistory();
};

}  // namespace gearlock
