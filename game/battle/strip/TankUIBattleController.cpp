#include "game/battle/strip/TankUIBattleController.h"

#include "game/battle/flight/TankProjectileMidAirView.h"
#include "game/battle/strip/TankUIBattleView.h"
#include "game/core/events/GameEvent.h"

namespace gearlock {

DESCRIBE(TankUIBattleController) {
  FIELDS(_view, _infoShownEvent);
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
  if (isWanted) RaiseIfSet(_infoShownEvent);
}

void TankUIBattleController::OnNewProjectile(Ref<TankProjectileMidAirView> projectile) {
  if (_showInfo) projectile->ShowProjectileInfo(true);
}

}  // namespace gearlock
