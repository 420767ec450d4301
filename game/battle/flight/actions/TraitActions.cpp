/*
 * Hands a projectile its bonuses, collision handlers, dead actions or new data. Most of these
 * actions hold nothing but settings. Damage and speed each build one effector at first use and
 * hand over that same object from then on, whichever projectile they act on. This lets a second
 * speed action take back exactly what the first one gave.
 */
#include "game/battle/flight/actions/TraitActions.h"

#include "engine/physics/Collider2D.h"
#include "engine/render/SpriteRenderer.h"
#include "game/battle/buffs/TankBuff.h"
#include "game/battle/flight/TankProjectileCollision.h"
#include "game/core/events/GameEvent.h"

namespace gearlock {

DESCRIBE(TPAAddDamage) { FIELDS(damageAdded, isStackable); }
// removedEffect has to be set when isRemovingEffect is, because Act then reads it.
DESCRIBE(TPAAddSpeed) { FIELDS(speedAdded, isRemovingEffect, removedEffect, isStacking); }
DESCRIBE(TPAAddDurability) { FIELDS(durabilityAdded); }
DESCRIBE(TPAAddDebuff) {
  FIELDS(buffAdded);
  REQUIRED(buffAdded);
}
DESCRIBE(TPAAddDivineShield) {
  FIELDS(isDivineShieldOn, TPCDivinieShield);
  // Required for switching off too, since Act adds it whatever the flag says.
  REQUIRED(TPCDivinieShield);
}
DESCRIBE(TPAAddStealth) {
  FIELDS(isStealthOn, TPCStealth);
  REQUIRED(TPCStealth);
}
DESCRIBE(TPAAddOnDeadAction) {
  FIELDS(addedAction, isRemovingAction);
  REQUIRED(addedAction);
}
DESCRIBE(TPASetAs2Lane) { FIELDS(colliderSize); }
DESCRIBE(TPAChangeProjectileType) {
  FIELDS(targetItemType);
  REQUIRED(targetItemType);
}
DESCRIBE(TPARaiseEvent) {
  FIELDS(eventRaised);
  REQUIRED(eventRaised);
}

void TPAAddDamage::Act(Ref<TankProjectileMidAirView> projectile) {
  // Built once, so a change of damageAdded after the first run does not reach it.
  if (!_addDamageEffector)
    _addDamageEffector =
        StackableEffectorAdditionMultiplicationPair::Create(static_cast<float>(damageAdded), 1, isStackable);
  projectile->AddDamageEffector(_addDamageEffector);
}

void TPAAddSpeed::Act(Ref<TankProjectileMidAirView> projectile) {
  // Removal passes on the other action's effector, not its own. If that action has not run yet,
  // the call builds its effector, so there is an object to pass either way.
  if (isRemovingEffect)
    projectile->RemoveSpeedEffector(removedEffect->SpeedEffector());
  else
    projectile->AddSpeedEffector(SpeedEffector());
}

Ref<StackableEffectorAdditionMultiplicationPair> TPAAddSpeed::SpeedEffector() {
  if (!_speedEffector) _speedEffector = StackableEffectorAdditionMultiplicationPair::Create(speedAdded, 1, isStacking);
  return _speedEffector;
}

void TPAAddDurability::Act(Ref<TankProjectileMidAirView> projectile) { projectile->AddDurability(durabilityAdded); }

void TPAAddDebuff::Act(Ref<TankProjectileMidAirView> projectile) { projectile->AddDebuff(buffAdded); }

void TPAAddDivineShield::Act(Ref<TankProjectileMidAirView> projectile) {
  projectile->SetDivineShield(isDivineShieldOn);
  projectile->AddOnProjectileCollision(TPCDivinieShield);
}

void TPAAddStealth::Act(Ref<TankProjectileMidAirView> projectile) {
  projectile->SetStealth(isStealthOn);
  projectile->AddOnProjectileCollision(TPCStealth);
}

// Removal passes addedAction itself, so an undoing action must refer to the one that was added.
void TPAAddOnDeadAction::Act(Ref<TankProjectileMidAirView> projectile) {
  if (isRemovingAction)
    projectile->RemoveRuntimeOnDeadAction(addedAction);
  else
    projectile->AddRuntimeOnDeadAction(addedAction);
}

void TPASetAs2Lane::Act(Ref<TankProjectileMidAirView> projectile) {
  projectile->boxCol->SetSize(colliderSize);
  // Minus 1 turns the picture downwards from the top lane. TPAScaleAnimation writes the scale of
  // the same object, so whichever runs later wins.
  projectile->spriteRenderer()->GetObject().SetLocalScale({1, projectile->isOnTopTrajectory ? -1.0f : 1.0f, 1});
}

void TPAChangeProjectileType::Act(Ref<TankProjectileMidAirView> projectile) {
  projectile->ChangeProjectileData(targetItemType);
}

void TPARaiseEvent::Act(Ref<TankProjectileMidAirView>) { eventRaised->Raise(); }

}  // namespace gearlock
