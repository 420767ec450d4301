/*
 * Runs one drone from its launch to its death. Initialize starts a life, OnUpdate shows the
 * countdown and makes the drone stomp when the attack flag is off, and the stomp's animation event
 * sends it to die. Leave runs on entering the dead state and again when the object is disabled.
 * The drones share the active set and IsSpecialAttackOn; the last one to leave while the flag is
 * on clears it and raises the cancel event.
 */
#include "game/battle/drones/SpecialAttackDroneController.h"

#include "game/core/events/GameEvent.h"
#include "game/core/observable/Variables.h"
#include "game/core/ui/AtlasPicker.h"
#include "game/core/util/TransformExtension.h"
#include "game/data/definitions/TankData.h"
#include "game/data/registry/VariableGetter.h"
#include "game/enemy/EnemyBehaviour.h"
#include "game/presentation/animation/AnimationHelper.h"

namespace gearlock {

DESCRIBE(SpecialAttackDroneController) {
  FIELDS(specialCounterUIBar, animationHelper, enemyBehaviour, bodySpriteRenderer, projectileSpritePicker,
         eventDroneSpawn, eventDroneSpawnFinish, eventDroneStartAttack, eventDroneDestroyed, eventAllDroneDestroyed,
         eventSpecialAttackCanceled);
  REQUIRED(enemyBehaviour);
  OPERATIONS(Suicide, TankDestroyed);
}

DESCRIBE(SpecialAttackDroneSet) {}

void SpecialAttackDroneController::OnEnabled() { SpecialAttackDroneSet::GetActiveDroneSet()->AddItem(this); }

void SpecialAttackDroneController::OnWake() { enemyBehaviour->SetFsmMethod("OnEnterDead", {this, &Self::Leave}); }

void SpecialAttackDroneController::Leave() {
  const Ref<SpecialAttackDroneSet> drones = SpecialAttackDroneSet::GetActiveDroneSet();
  // Taken out first, so that an empty set means that this was the last drone.
  drones->RemoveItem(this);
  // The pool switches a fresh drone on and off before it flies in: that is not the end of one.
  if (!std::exchange(_initialized, false) || !drones->Items().IsEmpty()) return;
  RaiseIfSet(eventAllDroneDestroyed);
  // If the flag is off already, there is nothing left to cancel and the event above is the only
  // one raised.
  if (std::exchange(*IsSpecialAttackOn, false)) RaiseIfSet(eventSpecialAttackCanceled);
}

void SpecialAttackDroneController::Initialize(Ref<AtlasPicker> tankBodySprite, const std::string& projectileName,
                                              float duration, int droneHealth, float movementSpeed) {
  // Further calls in the same life change nothing; Leave clears the mark for the next one.
  if (std::exchange(_initialized, true)) return;
  enemyBehaviour->health->SetMaxHealth(droneHealth);
  enemyBehaviour->movement->SetDefaultSpeed(movementSpeed);
  _stomping = false;
  _specialAttackCounter = 0;
  _specialAttackDuration = duration;
  if (specialCounterUIBar) specialCounterUIBar->SetFillAmount(0);
  if (animationHelper) {
    animationHelper->UnsetOnAnimationEvent("angryStomp", {this, &Self::TankDestroyed});  // of an earlier life
    animationHelper->SetOnAnimationEvent("angryStomp", {this, &Self::TankDestroyed});
  }
  Wear(tankBodySprite);
  ShowShot(projectileName);
}

std::string SpecialAttackDroneController::Shot() const {
  return projectileSpritePicker ? projectileSpritePicker->AssetName() : "";
}

void SpecialAttackDroneController::ShowShot(const std::string& projectileName) {
  if (!projectileSpritePicker) return;
  projectileSpritePicker->GetObject().SetActive(!projectileName.empty());
  projectileSpritePicker->ChangeSprite(projectileName);
}

// Reads the prefab, so no tank has to stand in the scene. A missing tank, body or picker gives
// null, which Wear passes over.
Ref<AtlasPicker> SpecialAttackDroneController::BodyOf(const TankData& slot) {
  const Ref<SceneObject> tank = slot.TankVariable() ? slot.TankVariable()->LoadPrefab() : nullptr;
  const Ref<SceneObject> body = tank ? TransformExtension::FindDeepChild(tank, "tnk-body") : nullptr;
  return body ? body->Find<AtlasPicker>() : nullptr;
}

void SpecialAttackDroneController::Wear(Ref<AtlasPicker> tankBodySprite) {
  if (!bodySpriteRenderer || !tankBodySprite) return;
  bodySpriteRenderer->ChangeAtlas(tankBodySprite->Atlas());
  bodySpriteRenderer->ChangeSprite(tankBodySprite->AssetName());
}

void SpecialAttackDroneController::OnUpdate() {
  if (!_initialized) return;
  // Repeats in each frame while the flag is off; _stomping lets the first call through and stops
  // the rest.
  if (!*IsSpecialAttackOn) Suicide();  // its tank has gone on to something else while it flew in
  _specialAttackCounter += Time::Delta();
  // The fill comes from a shared variable, so drones that count at the same time show the same
  // value. It freezes once the stomp begins.
  if (specialCounterUIBar && !_stomping)
    specialCounterUIBar->SetFillAmount(VariableGetter::GetCurrentEnemyPatternWaiterTimeOffset()->Value());
}

void SpecialAttackDroneController::Suicide() {
  if (std::exchange(_stomping, true)) return;
  enemyBehaviour->Transition("Stomp");
  RaiseIfSet(eventDroneStartAttack);
}

void SpecialAttackDroneController::TankDestroyed() {
  enemyBehaviour->Transition("Die");
  RaiseIfSet(eventDroneDestroyed);
}

}  // namespace gearlock
