#pragma once
#include "game/core/Core.h"

namespace engine {
class Animator;
}  // namespace engine

namespace gearlock {

class TankEnvironmentSet;

/// A decoration inside the tank that stirs now and then, and shakes when the tank is hit.
class TankEnvironmentObject : public Component {
  ENGINE_CLASS(TankEnvironmentObject, Component)

 public:
  void AnimateAction();
  void AnimateDamaged();

 private:
  void OnEnabled() override;
  void OnStart() override;
  void OnDisabled() override;

  Ref<Animator> compAnimator;
};

class TankEnvironmentObjectManager : public Component {
  ENGINE_CLASS(TankEnvironmentObjectManager, Component)

 public:
  /// The harder the hit, the more objects shake.
  void OnDamaged(int damage);

 private:
  void OnUpdate() override;

  Ref<TankEnvironmentSet> environmentSet;
  int maxDamage = 1;
  int minMovedObject = 0, maxMovedObject = 0;
  float delayBetweenAction = 4;  // seconds

  float counter = 0;
};

}  // namespace gearlock
