/*
 * Throws an object in a hop or slides its body along the floor, one toss at a time. Begin ends the
 * toss before and stores the callbacks; then Toss or Slide runs as a routine on the new component.
 * Finish clears up after either, also when a new toss cuts it short.
 */
#include "game/gameplay/damage/TossItemComponent.h"

#include "engine/physics/Physics.h"
#include "game/battle/effects/SpecialEffects.h"
#include "game/data/registry/GlobalConstant.h"
#include "game/gameplay/damage/Hop.h"
#include "game/gameplay/damage/KnockbackComponent.h"

namespace gearlock {

DESCRIBE(TossItemComponent) { REQUIRES(Rigidbody); }

void TossItemComponent::ApplyTo(Ref<SceneObject> target, Vector2 tossDirection, Action onStart, Action onLanding,
                                Action onComplete) {
  const Ref<Self> toss = Begin(target, onStart, onLanding, onComplete);
  toss->StartRoutine(toss->Toss(tossDirection));
}

void TossItemComponent::ApplyToRigid(Ref<Rigidbody> body, Vector3 knockbackSpeed, Action onStart, Action onLanding,
                                     Action onComplete) {
  const Ref<Self> toss = Begin(&body->GetObject(), onStart, onLanding, onComplete);
  toss->StartRoutine(toss->Slide(knockbackSpeed.XZ()));
}

void TossItemComponent::ClearTossingOn(Ref<SceneObject> target) {
  for (const Ref<Self>& toss : target->FindAll<Self>())
    if (toss) toss->Finish();
}

Ref<TossItemComponent> TossItemComponent::Begin(const Ref<SceneObject>& target, const Action& onStart, Action onLanding,
                                                Action onComplete) {
  // Ended first, so that the old onComplete runs before the new onStart.
  ClearTossingOn(target);
  const Ref<Self> toss = target->Add<Self>();
  onStart();
  toss->_onLanding = std::move(onLanding);
  toss->_onComplete = std::move(onComplete);
  return toss;
}

Routine TossItemComponent::Toss(Vector2 direction) {
  _effect = SpecialEffects::KnockbackEffect(Position() + Vector3::Up() * BallRadiusOf(GetObject()), 1);
  if (_effect) {
    // Remembered so that the effect can go back there and does not stay tied to the object.
    _effectHome = _effect->Parent();
    _effect->SetParent(&GetObject());
  }
  co_await Hop(Find<Rigidbody>(), direction);
  if (_effect) _effect->SetParent(_effectHome);
  // Taken out of the member, so that Finish a second later does not call it again.
  std::exchange(_onComplete, {})();
  // Called at the end of a full hop; a toss cut short skips it, and Slide does not use it.
  _onLanding();
  co_await Seconds(1);
  Finish();
}

Routine TossItemComponent::Slide(Vector2 speed) {
  const Ref<Rigidbody> body = Find<Rigidbody>();
  const float leastLoss = GlobalConstant::instance()->defaultKnockbackMinVelocityReduction;
  // A start at or below leastLoss gives no push: with a speed of 0.4 and a leastLoss of 0.5 the
  // routine goes straight to Finish, which still calls onComplete.
  while (speed.Length() > leastLoss) {
    speed = KnockbackComponent::Fade(speed, leastLoss);
    body->SetVelocity({speed.x, body->Velocity().y, speed.y});
    co_await NextFrame();
    speed = body->Velocity().XZ();
  }
  Finish();
}

void TossItemComponent::Finish() {
  // The effect and onComplete are emptied as they are used, so a second call repeats neither.
  if (const Ref<SceneObject> effect = std::exchange(_effect, {})) {
    effect->SetActive(false);
    effect->SetParent(_effectHome);
  }
  if (!IsBeingDestroyed()) Destroy(this);
  std::exchange(_onComplete, {})();
}

}  // namespace gearlock
