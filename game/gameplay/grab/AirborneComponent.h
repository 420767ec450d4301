#pragma once
#include "engine/math/Curve.h"
#include "engine/scene/Activity.h"
#include "game/core/Core.h"

namespace engine {
class Rigidbody;
}

namespace gearlock {

class GrabableComponent;

/// Flies its object. It is enabled exactly while the object is in the air; disabling it is the landing.
/// Templates keep it disabled.
class AirborneComponent : public Component {
  ENGINE_CLASS(AirborneComponent, Component)

 public:
  // Each first lands a flight that is still under way, and adds the component where it is missing.
  static void ClearAirborneOn(const Ref<SceneObject>& target);
  /// Without physics it follows a fixed arc and ends exactly on the target.
  static void ApplyTargetedToss(Ref<SceneObject> target, Vector3 targetPos, bool isUsePhysic);
  /// A hop in place.
  static void ApplyToss(Ref<SceneObject> target);
  static void ApplyFreeFall(Ref<SceneObject> target);
  /// Straight on for `maxDistance`, then falling.
  static void ApplyThrow(Ref<SceneObject> target, Vector3 velocity, float maxDistance);
  static void ApplyBounceToTransform(Ref<SceneObject> target, Ref<SceneObject> targetPos);
  /// Lands it there without a flight.
  static void ApplySnapToPosition(Ref<SceneObject> target, Vector3 targetPosition);

  void TargetedToss(Vector3 targetPos, bool isUsingPhysics);
  void TossUpward();
  void BounceEnterHelpinghand(Ref<SceneObject> target);
  /// For a hand that catches it. It stays enabled, and ends with the next flight or clearing.
  void StopCurrentAirborneCorout();
  void SetCollider(bool enabled);

  // The phases of a flight. With physics they drive the body's vertical speed and leave it its horizontal one;
  // without, they move the object, sideways by `horizontalSpeed`.
  Routine TargetedTossNonPhysicCorout(Vector3 targetPos, float tossDuration, float maxVerticalSpeed);
  Routine SteadyVRiseCorout(float duration, float maxVerticalSpeed, Vector3 horizontalSpeed, bool isUsingPhysic);
  Routine ArcVCorout(float duration, float maxVerticalHeight, Vector3 horizontalSpeed, Curve arcCurve,
                     bool isUsingPhysic);
  /// Ends only on the ground.
  Routine FreeVFallCorout(float maxVerticalSpeed, Vector3 horizontalSpeed, bool isUsePhysics);
  Routine ThrowingCorout(Vector3 velocity, float maxDistance);
  Routine BounceEnterHelpinghandCorout(Ref<SceneObject> target);

  /// Acts on the floor's verdict for an item where it is.
  void ManageLandingPositionAction();
  void TryToOverrideOnPosition(Vector3 overridePosition);

  // Each listener is kept once.
  void SetOnStartAirborne(Callback<void()> listener) { _onStartAirborne.AddOnce(listener); }
  void RemoveOnStartAirborne(Callback<void()> listener) { _onStartAirborne.Remove(listener); }
  void SetOnFalling(Callback<void()> listener) { _onFalling.AddOnce(listener); }
  void RemoveOnFalling(Callback<void()> listener) { _onFalling.Remove(listener); }
  void SetOnLanding(Callback<void()> listener) { _onLanding.AddOnce(listener); }
  void RemoveOnLanding(Callback<void()> listener) { _onLanding.Remove(listener); }
  /// A toss that such a listener starts takes the place of the usual bounce.
  void SetOnOnReflected(Callback<void()> listener) { _onReflected.AddOnce(listener); }
  void RemoveOnReflected(Callback<void()> listener) { _onReflected.Remove(listener); }
  void SetOnComplete(Callback<void()> listener) { _onComplete.AddOnce(listener); }
  void RemoveOnComplete(Callback<void()> listener) { _onComplete.Remove(listener); }

 private:
  static Ref<AirborneComponent> Prepare(const Ref<SceneObject>& target);
  static Ref<AirborneComponent> TakeOff(const Ref<SceneObject>& target);

  void OnEnabled() override;
  void OnPhysicsStep() override;
  void OnDisabled() override;
  void OnCollisionBegan(const Collision& collision) override;
  Ref<Rigidbody> Body() const;
  void Fly(Routine flight);
  /// Until the flight ends, or falls freely.
  void SuspendGravity();
  void Land();
  void TouchDown();
  void ComeToRest();
  void Bounce(Ref<GrabableComponent> item);
  void BeginDescent();
  void MoveUntilGround(const Vector3& way);

  Routine JumpCorout(float riseTime, Vector3 horizontalSpeed);
  Routine FreeFall();

  WiredEvent<> _onStartAirborne, _onFalling, _onLanding, _onReflected, _onComplete;

  Activity _flight{*this};
  int _flightCount = 0;
  bool _wasRising = false;  // before the last physics step
  bool _isDescending = false;
  bool _hasComeDown = false;  // by itself: a new toss, or a hand, cuts a flight short
  bool _isBouncing = false;
  bool _isCaught = false;  // what lies or stands where its holder lets go is no landing place
};

}  // namespace gearlock
