#pragma once
#include "game/core/Core.h"

namespace engine {
class LineRenderer;
}

namespace gearlock {

class TankProjectileAction;
class TankProjectileAoEController;
class TankProjectileMidAirView;

/// A circle around a flying projectile, and what happens to the projectiles in it.
class TankProjectileAreaOfEffect : public DataAsset {
  ENGINE_CLASS(TankProjectileAreaOfEffect, DataAsset)

 public:
  /// Every frame, for each projectile that has this area.
  virtual void OnUpdate(TankProjectileAoEController& controller) {}

  bool ActsOnSideOf(const TankProjectileMidAirView& owner, const TankProjectileMidAirView& other) const;
  /// The unbroken projectiles of the sides that it acts on, the latest first.
  List<Ref<TankProjectileMidAirView>> Candidates(const TankProjectileMidAirView& owner) const;
  bool Reaches(const TankProjectileMidAirView& owner, const TankProjectileMidAirView& other) const;
  bool IsWithinHeight(const TankProjectileMidAirView& owner, const TankProjectileMidAirView& other) const;

  List<Ref<TankProjectileAction>> onProjectileEnter, onProjectileExit;
  float radius = 1;
  Ref<SceneObject> visualEffectTemplate;  // of radius 1
  Ref<SceneObject> effectOnEnteringProjectile, effectOnExitingProjectile;
  Ref<LineRenderer> effectOnConnection;

 private:
  bool isCollideWithFriendly = false, isCollideWithEnemy = false;
  bool yPosLimitation = false;  // keeps an attached area to its own lane
  float maxYDeltaAccepted = 0.3f;
};

}  // namespace gearlock
