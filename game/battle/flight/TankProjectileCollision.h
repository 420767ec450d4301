#pragma once
#include "game/battle/flight/TankProjectileMidAirView.h"

namespace gearlock {

class ProjectileWeaknessEffect;

struct CollisionOutcome {
  bool counts = false;       // as a hit, or as damage taken
  bool isExclusive = false;  // the owner's behaviours of lower priority don't run
};

/// What a projectile does when it meets another. Shared by all projectiles, so it keeps no state of theirs.
/// This base strikes with its maximum durability, more or less by the two elements, and takes no damage itself.
class TankProjectileCollision : public DataAsset {
  ENGINE_CLASS(TankProjectileCollision, DataAsset)

 public:
  using Projectile = TankProjectileMidAirView;

  /// The attack of `current`, which has this behaviour.
  virtual CollisionOutcome Collide(Projectile& current, Projectile& opposing);
  /// Its defence.
  virtual CollisionOutcome OnGetDamagedByProjectile(Projectile& current, int damage,
                                                    ProjectileCollisionResult collisionType) {
    return {};
  }

  int priority = 0;

 protected:
  /// 1 for a strong element against a weak one, and so on.
  static ProjectileCollisionResult Effectiveness(const Projectile& current, const Projectile& opposing);
  bool ActsOnSideOf(const Projectile& current, const Projectile& opposing) const;
  bool IsCollisionShouldBeIgnored(const Projectile& current, const Projectile& opposing) const;
  void AnimateProjectileSuperEffective(Projectile& animated) const;
  void AnimateProjectileNotEffective(Projectile& animated) const;
  void AnimateProjectileWeakness(Projectile& animated, const Projectile& actor) const;

 private:
  bool isHitAlly = false;  // projectiles of its own side, whichever that is
  bool isHitEnemy = true;
  float weaknessAnimationDuration = 0;
  float shakeOnWeakIntensity = 0;
  Ref<SceneObject> VFXProjectileWin, VFXProjectileLose;
  Ref<ProjectileWeaknessEffect> VFXProjectileWeakness;
};

}  // namespace gearlock
