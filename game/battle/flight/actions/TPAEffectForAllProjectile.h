#pragma once
#include "game/battle/flight/TankProjectileAction.h"

namespace gearlock {

/// Sends a trail to every other projectile of the chosen sides, and runs actions on each when its trail arrives.
class TPAEffectForAllProjectileCount : public TankProjectileAction {
  ENGINE_CLASS(TPAEffectForAllProjectileCount, TankProjectileAction)

 public:
  void Act(Ref<TankProjectileMidAirView> projectile) override;

 protected:
  virtual Ref<SceneObject> Place(const Ref<SceneObject>& effectTemplate, SceneObject& place) const;

 private:
  bool IsTarget(const TankProjectileMidAirView& source, const TankProjectileMidAirView& other) const;
  void SendTrail(SceneObject& source, Ref<TankProjectileMidAirView> target);
  void Arrive(const Ref<SceneObject>& trail, const Ref<TankProjectileMidAirView>& target) const;

  bool isTargetingFriendlyProjectiles = false, isTargetingOpposingProjectiles = false;
  Ref<SceneObject> effectTrail, effectOnInitialExplode, effectOnCollide;
  float delayToReachProjectile = 0;     // seconds that a trail flies
  float maxDelayBetweenProjectile = 0;  // seconds that it may wait before
  List<Ref<TankProjectileAction>> effectApplied;
};

/// The same for clients to see, and it costs the projectile its life.
class TPAEffectForAllProjectile : public TPAEffectForAllProjectileCount {
  ENGINE_CLASS(TPAEffectForAllProjectile, TPAEffectForAllProjectileCount)

 public:
  void Act(Ref<TankProjectileMidAirView> projectile) override;

 private:
  Ref<SceneObject> Place(const Ref<SceneObject>& effectTemplate, SceneObject& place) const override;
};

}  // namespace gearlock
