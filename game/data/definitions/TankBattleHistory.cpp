/*
 * Adds the id of a fired projectile to the string list of the side that fired it. Both lists are
 * assets found by path, so instances of this component share them and ClearHistory empties them
 * for everyone.
 */
#include "game/data/definitions/TankBattleHistory.h"

#include "game/data/registry/StringsVariable.h"
#include "game/gameplay/items/ItemResourceInstanceData.h"

namespace gearlock {

DESCRIBE(TankBattleHistory) { OPERATIONS(OnAllyShot, OnEnemyShot, ClearHistory); }

void TankBattleHistory::OnAllyShot(Shared<ItemResourceInstanceData> projectileShot) {
  GetAllyProjectileShotHistory()->Add(projectileShot->currentData->GetID());
}

void TankBattleHistory::OnEnemyShot(Shared<ItemResourceInstanceData> projectileShot) {
  GetEnemyProjectileShotHistory()->Add(projectileShot->currentData->GetID());
}

void TankBattleHistory::ClearHistory() {
  GetAllyProjectileShotHistory()->Clear();
  GetEnemyProjectileShotHistory()->Clear();
}

}  // namespace gearlock
