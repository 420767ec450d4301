#include "game/battle/strip/TankUIBattleController.h"

#include "game/battle/flight/TankProjectileMidAirView.h"
#include "game/battle/strip/TankUIBattleView.h"

namespace gearlock {

DESCRIBE(TankUIBattleController) {
  FIELDS(_view);
  REQUIRED(_view);
  OPERATIONS(RequestShowAllProjectileInfo);
}

void TankUIBattleController::OnStart() {
  _view->Init();
  _view->Model()->AddNewProjectileEvent({this, &Self::OnNewProjectile});
}

void TankUIBattleController::OnLateUpdate() {
  const bool isWanted = std::exchange(_requestShowInfo, false);
  if (std::exchange(_showInfo, isWanted) == isWanted) return;
  _view->ShowAllProjectileInfo(isWanted);
}

void TankUIBattleController::OnNewProjectile(Ref<TankProjectileMidAirView> projectile) {
  if (_showInfo) projectile->ShowProjectileInfo(true);
}

}  // namespace gearlock
