#include "game/battle/strip/TankComboSpeedUpController.h"

#include "game/battle/combo/ComboExtension.h"
#include "game/battle/flight/TankProjectileMidAirView.h"
#include "game/battle/strip/TankUIBattleView.h"
#include "game/core/events/GameEvent.h"
#include "game/data/registry/ModifierExtension.h"

namespace gearlock {

DESCRIBE(TankComboSpeedUpController) {
  FIELDS(_tankUIBattleView, _auraSpeedupProjectile, speedUpEvent, speedNormalEvent, eventComboEffectActivated);
  REQUIRED(_tankUIBattleView, _auraSpeedupProjectile);
  OPERATIONS(OnComboChange);
}

int TankComboSpeedUpController::CURRENT_COMBO_REQUIREMENT_FOR_SPEEDUP() {
  return 5 + ModifierExtension::GetWholeSum("Combo Speedup Requirement Addition");
}

void TankComboSpeedUpController::OnEnabled() {
  WhileEnabled(ComboExtension::GetComboCountVariable()->OnValueChange(), {this, &Self::OnComboChange});
}

void TankComboSpeedUpController::OnComboChange() {
  const bool isLongEnough = ComboExtension::GetComboCountVariable()->Value() >= CURRENT_COMBO_REQUIREMENT_FOR_SPEEDUP();
  // A stomp breaks the aura like any projectile: then the next one is made at once.
  if (isLongEnough && (!_auraProjectile || _auraProjectile->IsDead())) CreateAura();
  const bool isActive = isLongEnough && _auraProjectile;
  if (_auraProjectile) _auraProjectile->SetActive(isActive);
  if (std::exchange(_isSpeedingUp, isActive) == isActive) return;
  if (isActive) {
    RaiseIfSet(speedUpEvent);
    RaiseIfSet(eventComboEffectActivated);
  } else {
    RaiseIfSet(speedNormalEvent);
  }
}

void TankComboSpeedUpController::CreateAura() {
  _auraProjectile = _tankUIBattleView->GenericTankFire(Make<ItemResourceInstanceData>(_auraSpeedupProjectile), false);
  if (_auraProjectile) _auraProjectile->onDeadCallback += {this, &Self::OnComboChange};
}

}  // namespace gearlock
