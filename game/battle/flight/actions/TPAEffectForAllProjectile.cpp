/*
 * Sends a trail from one projectile to each chosen other and runs effectApplied on that one at
 * arrival. Act picks the targets with IsTarget, SendTrail starts a tween that follows the target,
 * and Arrive finishes the trail. Effects go through the virtual Place, so the derived action
 * changes how they are shown without repeating the flight. The trails hold this action by plain
 * pointer, so it has to outlive them.
 */
#include "game/battle/flight/actions/TPAEffectForAllProjectile.h"

#include "engine/tween/Tween.h"
#include "game/battle/flight/FlightEffects.h"
#include "game/battle/flight/TankProjectileMidAirView.h"
#include "game/data/registry/TankBattleVariable.h"
#include "game/data/registry/VariableGetter.h"

namespace gearlock {

DESCRIBE(TPAEffectForAllProjectileCount) {
  FIELDS(isTargetingFriendlyProjectiles, isTargetingOpposingProjectiles, effectTrail, effectOnInitialExplode,
         effectOnCollide, delayToReachProjectile, maxDelayBetweenProjectile, effectApplied);
}
DESCRIBE(TPAEffectForAllProjectile) {}

void TPAEffectForAllProjectile::Act(Ref<TankProjectileMidAirView> projectile) {
  TPAEffectForAllProjectileCount::Act(projectile);
  // Comes last: the trails have taken their start from the projectile by now and no longer refer
  // to it.
  projectile->AddDurability(-9999);
}

void TPAEffectForAllProjectileCount::Act(Ref<TankProjectileMidAirView> projectile) {
  Place(effectOnInitialExplode, projectile->GetObject());
  for (const Ref<TankProjectileMidAirView>& other : VariableGetter::GetOnAirProjectiles()->projectiles())
    if (IsTarget(*projectile, *other)) SendTrail(projectile->GetObject(), other);
}

bool TPAEffectForAllProjectileCount::IsTarget(const TankProjectileMidAirView& source,
                                              const TankProjectileMidAirView& other) const {
  if (&other == &source || other.data->GetIsInfoHidden()) return false;
  // Sides are relative to the source: for an enemy's projectile, the enemy's others are the
  // friendly ones.
  return other.isFromEnemy == source.isFromEnemy ? isTargetingFriendlyProjectiles : isTargetingOpposingProjectiles;
}

void TPAEffectForAllProjectileCount::SendTrail(SceneObject& source, Ref<TankProjectileMidAirView> target) {
  Ref<SceneObject> trail = Place(effectTrail, source);
  if (!trail) {
    // An empty object does the flying when there is no trail effect, so timing and arrival still
    // work. It takes the source's scale because Arrive passes that on to effectOnCollide.
    trail = NewObject("Trail", source.Parent());
    trail->SetPosition(source.Position());
    trail->SetLocalScale(source.LocalScale());
  }
  // Each step covers its share of the way that is left, since the target moves. Without a target it ends at once.
  const auto home = [this, trail, target, before = 0.0f](float share) mutable {
    // This also covers a target that is switched off in mid-flight. The tween is stopped before
    // Arrive destroys the trail that it moves.
    if (!target || !target->GetObject().IsActiveInHierarchy()) {
      Tween::KillAllOf(trail);
      return Arrive(trail, target);
    }
    const float step = share < 1 ? (share - before) / (1 - share) : 1;
    trail->SetPosition(Lerp(trail->Position(), target->Position(), step));
    before = share;
  };
  // With a flight of 0.5 seconds and a longest wait of 0.3, a trail ends between 0.5 and 0.8
  // seconds from now, unless its target goes first.
  Tween::To(
      trail, [] { return 0.0f; }, home, 1.0f, delayToReachProjectile)
      .SetDelay(Random::Current().Range(0.0f, maxDelayBetweenProjectile))
      .OnEnd({this, [this, trail, target] { Arrive(trail, target); }});
}

void TPAEffectForAllProjectileCount::Arrive(const Ref<SceneObject>& trail,
                                            const Ref<TankProjectileMidAirView>& target) const {
  // Placed before the trail is destroyed, as it takes position and scale from it. With a null
  // target this effect still shows, but no actions run.
  Place(effectOnCollide, *trail);
  if (target) ActAll(effectApplied, target);
  Destroy(trail);
}

Ref<SceneObject> TPAEffectForAllProjectileCount::Place(const Ref<SceneObject>& effectTemplate,
                                                       SceneObject& place) const {
  const Ref<SceneObject> effect = FlightEffects::Beside(effectTemplate, place);
  if (effect) effect->SetLocalScale(place.LocalScale());
  return effect;
}

Ref<SceneObject> TPAEffectForAllProjectile::Place(const Ref<SceneObject>& effectTemplate, SceneObject& place) const {
  const Ref<SceneObject> effect = TPAEffectForAllProjectileCount::Place(effectTemplate, place);
  FlightEffects::ShowClients(effect, effectTemplate);
  return effect;
}

}  // namespace gearlock
