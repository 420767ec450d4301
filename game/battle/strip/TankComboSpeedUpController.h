#pragma once
#include "game/core/Core.h"

namespace gearlock {

class GameEvent;
class ItemResourceData;
class TankProjectileMidAirView;
class TankUIBattleView;

/// Keeps an aura that speeds the players' projectiles up while their craft combo is long enough. Host only.
class TankComboSpeedUpController : public Component {
  ENGINE_CLASS(TankComboSpeedUpController, Component)

 public:
  static int CURRENT_COMBO_REQUIREMENT_FOR_SPEEDUP();
  void OnComboChange();

 private:
  void OnEnabled() override;
  void CreateAura();

  Ref<TankUIBattleView> _tankUIBattleView;
  Ref<ItemResourceData> _auraSpeedupProjectile;
  Ref<GameEvent> speedUpEvent, speedNormalEvent, eventComboEffectActivated;

  Ref<TankProjectileMidAirView> _auraProjectile;
  bool _isSpeedingUp = false;
};

}  // namespace gearlock
