#pragma once
// Actions that change only how a projectile looks.
#include "engine/math/Curve.h"
#include "game/battle/flight/TankProjectileAction.h"

namespace gearlock {

class TPAAddTrail : public TankProjectileAction {
  ENGINE_CLASS(TPAAddTrail, TankProjectileAction)

 public:
  void Act(Ref<TankProjectileMidAirView> projectile) override;

 private:
  Ref<SceneObject> trailAdded;
  bool isRemoving = false;
};

class TPAScaleAnimation : public TankProjectileAction {
  ENGINE_CLASS(TPAScaleAnimation, TankProjectileAction)

 public:
  void Act(Ref<TankProjectileMidAirView> projectile) override;

 private:
  float animationDuration = 1;  // then it repeats
  Curve xCurve, yCurve;         // over seconds
};

class TPASpinVisual : public TankProjectileAction {
  ENGINE_CLASS(TPASpinVisual, TankProjectileAction)

 public:
  void Act(Ref<TankProjectileMidAirView> projectile) override;

 private:
  float spinSpeed = 0;  // degrees a second
};

/// Shows one of the projectile's extra sprites, all of them in turn, or a range of them in turn.
class TPAVisualChange : public TankProjectileAction {
  ENGINE_CLASS(TPAVisualChange, TankProjectileAction)

 public:
  void Act(Ref<TankProjectileMidAirView> projectile) override;

 private:
  void CheckContent(ContentFaults& faults) const override;

  int number = 0;
  bool isAnimateAllFrame = false, isAnimateRange = false;
  int firstFrame = 0, lastFrame = 0;
  float animationSpeed = 1;  // rounds through all extra sprites a second
};

class TPAVisualDrawOrder : public TankProjectileAction {
  ENGINE_CLASS(TPAVisualDrawOrder, TankProjectileAction)

 public:
  void Act(Ref<TankProjectileMidAirView> projectile) override;

 private:
  int number = 0;
};

}  // namespace gearlock
