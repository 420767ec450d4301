/*
 * Sets a projectile's velocity or height. Forward, backward and bounce go through MoveAt and
 * change only the horizontal velocity, while the wave and the lane change write the local height
 * through SetHeight. A lane change takes two steps: TPAChangeTargetLane stores
 * changeLaneTargetIsTop on the projectile, and TPAChangeLaneAnimation reads it on the way there.
 */
#include "game/battle/flight/actions/MovementActions.h"

#include "engine/physics/Rigidbody2D.h"
#include "game/battle/flight/TankProjectileMidAirView.h"

namespace gearlock {

DESCRIBE(TPAMovement) {}
DESCRIBE(TPAMoveForward) { FIELDS(speedModifier); }
DESCRIBE(TPAMoveBackward) { FIELDS(speedModifier); }
DESCRIBE(TPAMoveSinWave) { FIELDS(waveCycle, curve, _tankProjectileArea); }
DESCRIBE(TPABounceBack) { FIELDS(bounceDuration, bounceCurve); }
DESCRIBE(TPAChangeTargetLane) { FIELDS(projectileArea); }
DESCRIBE(TPAChangeLaneAnimation) { FIELDS(projectileArea, changeLaneDuration, animationCurve); }

namespace {

void MoveAt(TankProjectileMidAirView& projectile, float shareOfSpeed) {
  projectile.SetVelocity(shareOfSpeed * projectile.SignedSpeed(), projectile.rigidBody->Velocity().y);
}

void SetHeight(SceneObject& object, float y) {
  object.SetLocalPosition({object.LocalPosition().x, y, object.LocalPosition().z});
}

}  // namespace

void TPAMoveForward::Act(Ref<TankProjectileMidAirView> projectile) {
  MoveAt(*projectile, projectile->SideTimeFactor() * speedModifier);
}

void TPAMoveBackward::Act(Ref<TankProjectileMidAirView> projectile) {
  MoveAt(*projectile, -projectile->SideTimeFactor() * speedModifier);
}

// A negative curve value turns it back. The time share is not capped here, so past bounceDuration
// the curve is read beyond 1.
void TPABounceBack::Act(Ref<TankProjectileMidAirView> projectile) {
  MoveAt(*projectile,
         projectile->SideTimeFactor() * bounceCurve.Evaluate(projectile->elapsedTimeOnState / bounceDuration));
}

void TPAMoveSinWave::Act(Ref<TankProjectileMidAirView> projectile) {
  float phase = projectile->Progress(_tankProjectileArea);
  // At a progress of 0.25 with 10 waves, 2.5 becomes 0.5, the middle of the third wave.
  if (waveCycle > 1) phase = std::fmod(phase * waveCycle, 1.0f);
  const float swing = curve.Evaluate(phase);
  const Rect area = TankProjectileMidAirView::Area(_tankProjectileArea);
  // The top lane mirrors the swing, so 0.25 becomes 0.75 there and 0 on the curve means the own
  // lane for both.
  SetHeight(projectile->GetObject(), Lerp(area.y, area.Max().y, projectile->isOnTopTrajectory ? 1 - swing : swing));
}

void TPAChangeTargetLane::Act(Ref<TankProjectileMidAirView> projectile) {
  const Rect area = TankProjectileMidAirView::Area(projectileArea);
  // Below the middle it heads for the top, otherwise for the bottom. Run again after crossing the
  // middle, it would send the projectile back.
  projectile->changeLaneTargetIsTop =
      InverseLerp(area.y, area.Max().y, projectile->GetObject().LocalPosition().y) < 0.5f;
}

/// Covers in this frame the share of the remaining way that the curve does, so it needs no memory of its start.
void TPAChangeLaneAnimation::Act(Ref<TankProjectileMidAirView> projectile) {
  const Rect area = TankProjectileMidAirView::Area(projectileArea);
  const float target = projectile->changeLaneTargetIsTop ? area.Max().y : area.y;
  const float time = projectile->elapsedTimeOnState, step = projectile->SideTimeFactor() * Time::Delta();
  const float before = animationCurve.Evaluate(time / changeLaneDuration);
  const float after = animationCurve.Evaluate((time + step) / changeLaneDuration);
  // If the curve goes from 0.5 to 0.6 in this frame, the share is 0.1 / 0.5 = 0.2 of what is left.
  // Once the curve has reached 1 the projectile is put on the target, which also avoids dividing
  // by zero.
  const float share = before < 1 ? (after - before) / (1 - before) : 1;
  SetHeight(projectile->GetObject(), Lerp(projectile->GetObject().LocalPosition().y, target, share));
}

}  // namespace gearlock
