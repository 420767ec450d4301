#pragma once
#include "game/core/Core.h"

namespace gearlock {

class GameEventAnimParam;
class IntVariable;

/// A tank that hides has armour that its full health is no match for. That wears off by itself, hits take it sooner,
/// and with the last of it the tank looks out again. Host only.
class TankShell : public Component {
  ENGINE_CLASS(TankShell, Component)

 public:
  void Close(float seconds);

 private:
  void OnUpdate() override;

  Ref<IntVariable> _armor, _maxHealth;
  Ref<GameEventAnimParam> _animationRequest;

  float _wearPerSecond = 0, _worn = 0;  // of armour, which is a whole number
  bool _isClosed = false;
};

}  // namespace gearlock
