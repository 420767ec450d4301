/*
 * Answers which projectiles in flight an area acts on, seen from the projectile that owns it.
 * Candidates narrows the shared mid-air list by side and durability but measures no distance, so
 * its caller still has to ask Reaches and IsWithinHeight for each pair. These methods change
 * nothing in the area itself, so several owners can use one asset.
 */
#include "game/battle/flight/areas/TankProjectileAreaOfEffect.h"

#include "engine/physics/Collider2D.h"
#include "engine/render/LineRenderer.h"
#include "game/battle/flight/TankProjectileAction.h"
#include "game/battle/flight/TankProjectileMidAirView.h"
#include "game/data/registry/GlobalConstant.h"
#include "game/data/registry/TankProjectileMidAirSet.h"

namespace gearlock {

DESCRIBE(TankProjectileAreaOfEffect) {
  FIELDS(onProjectileEnter, onProjectileExit, isCollideWithFriendly, isCollideWithEnemy, radius, yPosLimitation,
         maxYDeltaAccepted, visualEffectTemplate, effectOnEnteringProjectile, effectOnExitingProjectile,
         effectOnConnection);
}

namespace {

// A projectile without a circle collider is taken to have a radius of 0.225, so an area of radius
// 1 reaches it at a distance of up to 1.225.
float RadiusOf(const TankProjectileMidAirView& projectile) {
  const Ref<CircleCollider2D> circle = projectile.Find<CircleCollider2D>();
  return circle ? circle->Radius() : 0.225f;
}

}  // namespace

bool TankProjectileAreaOfEffect::ActsOnSideOf(const TankProjectileMidAirView& owner,
                                              const TankProjectileMidAirView& other) const {
  return owner.isFromEnemy == other.isFromEnemy ? isCollideWithFriendly : isCollideWithEnemy;
}

List<Ref<TankProjectileMidAirView>> TankProjectileAreaOfEffect::Candidates(
    const TankProjectileMidAirView& owner) const {
  List<Ref<TankProjectileMidAirView>> candidates = GlobalConstant::instance()->tpMidAirSet->projectiles;
  // The null test has to come first, since the later ones read through the reference.
  candidates.RemoveWhere([&](const Ref<TankProjectileMidAirView>& other) {
    return !other || other == &owner || other->data->CurrentDurability() <= 0 || !ActsOnSideOf(owner, *other);
  });
  candidates.Reverse();
  return candidates;
}

bool TankProjectileAreaOfEffect::Reaches(const TankProjectileMidAirView& owner,
                                         const TankProjectileMidAirView& other) const {
  return Distance(owner.Position(), other.Position()) <= RadiusOf(other) + radius;
}

bool TankProjectileAreaOfEffect::IsWithinHeight(const TankProjectileMidAirView& owner,
                                                const TankProjectileMidAirView& other) const {
  // Measures to the nearer edge of the other projectile: with a limit of 0.3 and a radius of
  // 0.225, the centres may lie 0.525 apart in y.
  return !yPosLimitation || std::abs(other.Position().y - owner.Position().y) - RadiusOf(other) <= maxYDeltaAccepted;
}

}  // namespace gearlock
