/*
 * Holds two sets of helpers. The knockback overloads fill in what the caller left out, a direction
 * along the floor or the actor's share, and end in the last one, which pushes the target and then
 * the actor. The waiting helpers call back after frames or seconds; their StartCoroutine forms run
 * on a shared object made on demand, so the wait doesn't hang on the caller's own object.
 */
#include "game/core/util/GlobalFunction.h"

#include "game/core/util/Singleton.h"
#include "game/data/registry/GlobalConstant.h"
#include "game/gameplay/damage/Damage.h"

namespace gearlock {

namespace {

Vector3 DirectionOnFloor(const SceneObject& from, const SceneObject& to) {
  const Vector3 way = to.Position() - from.Position();
  return Vector3(way.x, 0, way.z).Normalized();
}

/// Turns a direction about the upright axis to the nearest multiple of an angle.
Vector3 Snapped(const Vector3& direction, int degrees) {
  // With 45 degrees, (0.8, 0, 0.6) lies at about 36.9, which rounds to one step and gives about
  // (0.71, 0, 0.71). Length on the floor and height are kept.
  float angle = std::atan2(direction.z, direction.x) * RadiansToDegrees;
  if (angle < 0) angle += 360;
  const float step = static_cast<float>(degrees);
  // Ties go to the even step: at 45 degrees, 22.5 becomes 0 and 67.5 becomes 90.
  const float snapped = step * RoundHalfEven(angle / step) * DegreesToRadians;
  const float length = std::hypot(direction.x, direction.z);
  return {length * std::cos(snapped), direction.y, length * std::sin(snapped)};
}

}  // namespace

DESCRIBE(GlobalGameobject) {}

void GlobalGameobject::OnWake() { KeepAcrossLoadsIfRoot(GetObject()); }

void GlobalFunction::ApplyKnockback(Ref<IDamageable> target, Ref<SceneObject> actor, float strength) {
  ApplyKnockback(target, actor, DirectionOnFloor(*actor, *target->GetTransform()), strength);
}

void GlobalFunction::ApplyKnockback(Ref<IDamageable> target, Ref<SceneObject> actor, float strengthToTarget,
                                    float strengthToActor) {
  ApplyKnockback(target, actor, DirectionOnFloor(*actor, *target->GetTransform()), strengthToTarget, strengthToActor);
}

void GlobalFunction::ApplyKnockback(Ref<IDamageable> target, Ref<SceneObject> actor, Vector3 direction,
                                    float strength) {
  // Despite its name the constant is a plain factor: 0.5 with a strength of 10 pushes the actor
  // back with 5.
  ApplyKnockback(target, actor, direction, strength,
                 GlobalConstant::instance()->defaultKnockbackToActorPercentage * strength);
}

void GlobalFunction::ApplyKnockback(Ref<IDamageable> target, Ref<SceneObject> actor, Vector3 direction,
                                    float strengthToTarget, float strengthToActor) {
  const GlobalConstant& constants = *GlobalConstant::instance();
  // The check for a positive angle also keeps Snapped() from dividing by zero.
  if (constants.knockbackDirectionRounded && constants.knockbackAngleRoundTo > 0)
    direction = Snapped(direction, constants.knockbackAngleRoundTo);
  // Looked up before the target reacts, so the reaction can't change who is pushed back. An actor
  // that isn't damageable stays where it is.
  const Ref<IDamageable> pushedBack = actor->Find<IDamageable>();
  target->GetKnockbacked(direction * strengthToTarget, actor->Find<IDamageSource>());
  if (pushedBack) pushedBack->GetKnockbacked(-direction * strengthToActor);
}

Ref<GlobalGameobject> GlobalFunction::GetGlobalGameobject() {
  if (!_globalGameobject) _globalGameobject = NewObject("Global GO")->Add<GlobalGameobject>();
  return _globalGameobject;
}

Routine GlobalFunction::WaitAFrame(Callback<void()> afterFinished, int frameCount) {
  // With a count of 0 or less the callback comes without any wait.
  if (frameCount > 0) co_await Frames(frameCount);
  afterFinished();
}

Routine GlobalFunction::WaitASecond(Callback<void()> afterFinished, float waitSeconds) {
  co_await Seconds(waitSeconds);
  afterFinished();
}

Routine GlobalFunction::StartCoroutineWaitAFrame(Callback<void()> afterFinished, int frameCount) {
  return GetGlobalGameobject()->StartRoutine(WaitAFrame(std::move(afterFinished), frameCount));
}

Routine GlobalFunction::StartCoroutineWaitASecond(Callback<void()> afterFinished, float waitSeconds) {
  return GetGlobalGameobject()->StartRoutine(WaitASecond(std::move(afterFinished), waitSeconds));
}

}  // namespace gearlock
