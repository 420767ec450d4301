/*
 * Works out one projectile's strike on another: whether it applies, how the types change the
 * damage, and which animations and events follow. Collide handles one direction only, so the
 * opposing projectile's own strike needs a call with the two swapped. The damage goes to the
 * opposing projectile through TryApplyDamage, while the animations play on the attacker.
 */
#include "game/battle/flight/TankProjectileCollision.h"

#include "engine/render/SpriteRenderer.h"
#include "engine/tween/Tween.h"
#include "game/battle/flight/FlightEffects.h"
#include "game/battle/flight/TankProjectileState.h"
#include "game/core/events/GameEvent.h"
#include "game/data/registry/VariableGetter.h"
#include "game/gameplay/items/ProjectileType.h"
#include "game/presentation/effects/ProjectileWeaknessEffect.h"

namespace gearlock {

DESCRIBE(TankProjectileCollision) {
  FIELDS(priority, isHitAlly, isHitEnemy, weaknessAnimationDuration, shakeOnWeakIntensity, VFXProjectileWin,
         VFXProjectileLose, VFXProjectileWeakness);
}

namespace {

void ShowVerdict(const Ref<SceneObject>& effectTemplate, TankProjectileMidAirView& projectile) {
  const Ref<SceneObject> effect = FlightEffects::Beside(effectTemplate, projectile.GetObject());
  if (!effect) return;
  effect->Translate({0, 0, -0.1f}, true);
  // The template is drawn for the player's side, so an enemy's is mirrored.
  if (projectile.isFromEnemy) FlightEffects::Flip(*effect);
  FlightEffects::ShowClients(effect, effectTemplate);
}

}  // namespace

CollisionOutcome TankProjectileCollision::Collide(Projectile& current, Projectile& opposing) {
  if (IsCollisionShouldBeIgnored(current, opposing)) return {};
  // The maximum counts, not what is left, so a worn projectile strikes as hard as a fresh one. A
  // maximum of 3 deals 5 when super effective, 2 when not effective and 3 otherwise.
  int damage = current.data->GetMaxDurability();
  const ProjectileCollisionResult effectiveness = Effectiveness(current, opposing);
  if (effectiveness == ProjectileCollisionResult::superEffective) {
    damage += 2;
    AnimateProjectileSuperEffective(current);
    // Events are raised for the player's projectiles only; the animations play for both sides.
    if (!current.isFromEnemy) VariableGetter::GetProjectileCollideEffectiveEvent()->Raise();
  } else if (effectiveness == ProjectileCollisionResult::notEffective) {
    // Kept from going below 0, as a maximum of 0 would otherwise give -1.
    damage = std::max(damage - 1, 0);
    AnimateProjectileNotEffective(current);
    AnimateProjectileWeakness(current, opposing);
    if (!current.isFromEnemy) VariableGetter::GetProjectileCollideNotEffectiveEvent()->Raise();
  }
  // The strike counts only if the opposing projectile accepts the damage. It is never exclusive
  // here.
  return {.counts = opposing.TryApplyDamage(damage, effectiveness)};
}

// Seen from the attacker's side, so swapping the two can give another result. The strong case is
// tested first, and an attacker without a type is normal.
ProjectileCollisionResult TankProjectileCollision::Effectiveness(const Projectile& current,
                                                                 const Projectile& opposing) {
  const Ref<ProjectileType> own = current.data->currentData->projectileType;
  const Ref<ProjectileType> other = opposing.data->currentData->projectileType;
  if (own && own->IsSuperEffectiveAttacking(other)) return ProjectileCollisionResult::superEffective;
  if (own && own->IsNotEffectiveAttacking(other)) return ProjectileCollisionResult::notEffective;
  return ProjectileCollisionResult::normal;
}

bool TankProjectileCollision::ActsOnSideOf(const Projectile& current, const Projectile& opposing) const {
  // Sides are compared with each other, not with the player: for two enemy projectiles isHitAlly
  // decides.
  return current.isFromEnemy == opposing.isFromEnemy ? isHitAlly : isHitEnemy;
}

bool TankProjectileCollision::IsCollisionShouldBeIgnored(const Projectile& current, const Projectile& opposing) const {
  // An opposing projectile whose present state has no collision behaviours can't be struck.
  return opposing.currenState->collisions.IsEmpty() || !ActsOnSideOf(current, opposing);
}

// The sprite jumps aside by the intensity and slides back to its local origin, so it ends at rest
// whatever its offset was.
void TankProjectileCollision::AnimateProjectileSuperEffective(Projectile& animated) const {
  Tween::LocalPosition(animated.spriteRenderer(), {}, weaknessAnimationDuration)
      .SetFrom(Vector3(shakeOnWeakIntensity, 0, 0));
  ShowVerdict(VFXProjectileWin, animated);
}

void TankProjectileCollision::AnimateProjectileNotEffective(Projectile& animated) const {
  Tween::ShakePosition(animated.spriteRenderer(), weaknessAnimationDuration, Vector3::One() * shakeOnWeakIntensity, 30)
      .SetFrom(Vector3());  // it may be shaking already
  ShowVerdict(VFXProjectileLose, animated);
}

void TankProjectileCollision::AnimateProjectileWeakness(Projectile& animated, const Projectile& actor) const {
  if (!VFXProjectileWeakness) return;
  const auto effect =
      Copy(VFXProjectileWeakness, {.parent = animated.GetObject().Parent(), .position = animated.Position()});
  // Mirrored the opposite way from the verdicts: here the player's projectile gets the negative x
  // scale.
  effect->GetObject().SetLocalScale({animated.isFromEnemy ? 1.0f : -1.0f, 1, 1});
  // The opposing projectile's colour goes first, then that of the animated one.
  effect->InitEffect(actor.data->currentData->GetColor(), animated.data->currentData->GetColor());
}

}  // namespace gearlock
