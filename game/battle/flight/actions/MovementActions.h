#pragma once
// Actions that move a projectile. They belong among a state's actions, which run every frame.
#include "engine/math/Curve.h"
#include "game/battle/flight/TankProjectileAction.h"

namespace gearlock {

class RectVariable;

/// Base of those that rest during a tie.
class TPAMovement : public TankProjectileAction {
  ENGINE_CLASS(TPAMovement, TankProjectileAction)

 public:
  TankProjectileActionType GetActionType() const override { return TankProjectileActionType::movement; }
};

class TPAMoveForward : public TPAMovement {
  ENGINE_CLASS(TPAMoveForward, TPAMovement)

 public:
  void Act(Ref<TankProjectileMidAirView> projectile) override;

 private:
  float speedModifier = 1;
};

class TPAMoveBackward : public TPAMovement {
  ENGINE_CLASS(TPAMoveBackward, TPAMovement)

 public:
  void Act(Ref<TankProjectileMidAirView> projectile) override;

 private:
  float speedModifier = 1;
};

/// Up and down alone: another action moves it forward.
class TPAMoveSinWave : public TPAMovement {
  ENGINE_CLASS(TPAMoveSinWave, TPAMovement)

 public:
  void Act(Ref<TankProjectileMidAirView> projectile) override;

 private:
  float waveCycle = 10;                   // waves on the whole way
  Curve curve;                            // over one wave: 0 is its own lane, 1 the other
  Ref<RectVariable> _tankProjectileArea;  // the battle's unless set
};

class TPABounceBack : public TPAMovement {
  ENGINE_CLASS(TPABounceBack, TPAMovement)

 public:
  void Act(Ref<TankProjectileMidAirView> projectile) override;

 private:
  float bounceDuration = 1;
  Curve bounceCurve;  // factor of its speed over the share of that time
};

/// Chooses the lane that it is not in, for TPAChangeLaneAnimation. It belongs on a transition.
class TPAChangeTargetLane : public TankProjectileAction {
  ENGINE_CLASS(TPAChangeTargetLane, TankProjectileAction)

 public:
  void Act(Ref<TankProjectileMidAirView> projectile) override;

 private:
  Ref<RectVariable> projectileArea;  // the battle's unless set
};

class TPAChangeLaneAnimation : public TankProjectileAction {
  ENGINE_CLASS(TPAChangeLaneAnimation, TankProjectileAction)

 public:
  void Act(Ref<TankProjectileMidAirView> projectile) override;

 private:
  Ref<RectVariable> projectileArea;  // the battle's unless set
  float changeLaneDuration = 1;
  Curve animationCurve;  // share of the way over the share of that time
};

}  // namespace gearlock
