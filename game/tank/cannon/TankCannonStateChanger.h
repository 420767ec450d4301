#pragma once
#include "game/core/Core.h"

namespace engine {
class Animator;
}

namespace gearlock {

class BoolVariable;
class GameEvent;

/// The switch that aims the cannon up or down.
class TankCannonStateChanger : public Component {
  ENGINE_CLASS(TankCannonStateChanger, Component)

 public:
  void SendChangeStateSignal();
  void OnBattleStart() { ResetCannonDirection(true); }
  void OnBattleFinished() { ResetCannonDirection(false); }
  void ResetCannonDirection(bool isAimUp);

 private:
  void OnEnabled() override;
  void OnAimChange();
  BoolVariable& AimUp();

  Ref<GameEvent> changeCannonDirectionTrigger;
  Ref<Animator> switchAnimator;
  Ref<BoolVariable> _tankAimUpVariable;  // the players' tank's unless content names another
};

}  // namespace gearlock
