#include "game/gameplay/grab/AirborneComponent.h"

#include "engine/object/Describe.h"
#include "engine/physics/Physics.h"
#include "game/battle/effects/SpecialEffects.h"
#include "game/character/CharacterParameterData.h"
#include "game/data/registry/GlobalConstant.h"
#include "game/gameplay/damage/Hop.h"
#include "game/gameplay/grab/GrabableAbsorber.h"
#include "game/gameplay/grab/GrabableComponent.h"
#include "game/gameplay/grid/ItemGridPositionManager.h"

namespace gearlock {

DESCRIBE(AirborneComponent) {
  FIELDS(_onStartAirborne, _onFalling, _onLanding, _onReflected, _onComplete);
  OPERATIONS(TossUpward, SetCollider, StopCurrentAirborneCorout);
}

namespace {

using Grid = ItemGridPositionManager;

const CharacterParameterData& Tuning() { return *CharacterParameterData::instance(); }

void SetVerticalSpeed(const Ref<Rigidbody>& body, float speed) {
  const Vector3 velocity = body->Velocity();
  body->SetVelocity({velocity.x, speed, velocity.z});
}

void LimitVerticalSpeed(const Ref<Rigidbody>& body, float limit) {
  SetVerticalSpeed(body, Clamp(body->Velocity().y, -limit, limit));
}

float StepTime(bool isUsingPhysics) { return isUsingPhysics ? Time::kPhysicsStep : Time::Delta(); }

Wait NextStep(bool isUsingPhysics) { return isUsingPhysics ? NextPhysicsStep() : NextFrame(); }

}  // namespace

// Taking off.

void AirborneComponent::ClearAirborneOn(const Ref<SceneObject>& target) {
  for (const Ref<AirborneComponent>& flight : target->FindAll<AirborneComponent>())
    if (flight) flight->SetEnabled(false);
}

/// None when the landing of the flight before has made an end of the object.
Ref<AirborneComponent> AirborneComponent::Prepare(const Ref<SceneObject>& target) {
  const bool wasActive = target->IsActiveSelf();
  ClearAirborneOn(target);
  if (!target || (wasActive && !target->IsActiveSelf())) return {};  // an absorber only switches it off
  Ref<AirborneComponent> flight = target->Find<AirborneComponent>();
  if (!flight) flight = target->Add<AirborneComponent>();
  flight->SetEnabled(true);
  return flight;
}

Ref<AirborneComponent> AirborneComponent::TakeOff(const Ref<SceneObject>& target) {
  const Ref<AirborneComponent> flight = Prepare(target);
  if (flight) flight->_onStartAirborne();
  return flight;
}

void AirborneComponent::ApplyTargetedToss(Ref<SceneObject> target, Vector3 targetPos, bool isUsePhysic) {
  if (const auto flight = TakeOff(target)) flight->TargetedToss(targetPos, isUsePhysic);
}

void AirborneComponent::ApplyToss(Ref<SceneObject> target) {
  if (const auto flight = TakeOff(target)) flight->TossUpward();
}

void AirborneComponent::ApplyFreeFall(Ref<SceneObject> target) {
  if (const auto flight = TakeOff(target)) flight->Fly(flight->FreeFall());
}

void AirborneComponent::ApplyThrow(Ref<SceneObject> target, Vector3 velocity, float maxDistance) {
  if (const auto flight = TakeOff(target)) flight->Fly(flight->ThrowingCorout(velocity, maxDistance));
}

void AirborneComponent::ApplyBounceToTransform(Ref<SceneObject> target, Ref<SceneObject> targetPos) {
  if (const auto flight = TakeOff(target)) flight->BounceEnterHelpinghand(targetPos);
}

void AirborneComponent::ApplySnapToPosition(Ref<SceneObject> target, Vector3 targetPosition) {
  const Ref<AirborneComponent> flight = Prepare(target);
  if (!flight) return;
  target->SetPosition(targetPosition);
  flight->Land();
}

void AirborneComponent::OnEnabled() {
  if (const Ref<GrabableComponent> item = Find<GrabableComponent>()) item->SetOnFloor(false);
}

void AirborneComponent::StopCurrentAirborneCorout() {
  _flight.End();
  _isCaught = IsEnabled();
}

void AirborneComponent::SetCollider(bool enabled) {
  for (const Ref<Collider>& collider : GetObject().FindAllBelow<Collider>()) collider->SetEnabled(enabled);
}

Ref<Rigidbody> AirborneComponent::Body() const { return Find<Rigidbody>(); }

// In the air.

void AirborneComponent::Fly(Routine flight) {
  SetEnabled(true);
  _flight.End();
  ++_flightCount;
  _isDescending = _hasComeDown = false;
  _flight.Run(std::move(flight));
}

void AirborneComponent::SuspendGravity() { _flight.Switch(Body(), &Rigidbody::SetUseGravity, false); }

void AirborneComponent::TargetedToss(Vector3 targetPos, bool isUsingPhysics) {
  const Vector3 way = targetPos - Position();
  const float verticalTime = std::abs(way.y) / Tuning().jumpVSpeed + Tuning().jumpTotalDuration;
  const float duration = std::max(verticalTime, way.XZ().Length() / GlobalConstant::instance()->parabolicTossMaxHSpeed);

  if (isUsingPhysics) {
    Body()->SetIsKinematic(false);
    const Vector3 horizontalSpeed(way.x / duration, 0, way.z / duration);
    Body()->SetVelocity(horizontalSpeed + Vector3::Up() * Body()->Velocity().y);
    Fly(JumpCorout(std::max(way.y, 0.0f) / Tuning().jumpVSpeed + (duration - verticalTime) / 2, horizontalSpeed));
  } else if (GetObject().IsActiveInHierarchy()) {
    // An item that has once fallen freely would otherwise be pulled off its arc.
    if (Body() && Find<GrabableComponent>()) Body()->SetIsKinematic(true);
    Fly(TargetedTossNonPhysicCorout(targetPos, duration, Tuning().jumpVSpeed));
  } else {
    SetPosition(targetPos);
    return Land();
  }
}

void AirborneComponent::TossUpward() {
  Body()->SetIsKinematic(false);
  Fly(JumpCorout(0, {}));
}

void AirborneComponent::BounceEnterHelpinghand(Ref<SceneObject> target) {
  Body()->SetVelocity(Vector3::Up() * Tuning().helpingHandEnteringBounceVSpeed);
  Fly(BounceEnterHelpinghandCorout(target));
}

Routine AirborneComponent::TargetedTossNonPhysicCorout(Vector3 target, float duration, float maxVerticalSpeed) {
  const Vector3 start = Position();
  const float extraTime = std::max(duration - Tuning().jumpTotalDuration, 0.0f);
  const float apex = (start.y + target.y) / 2 + maxVerticalSpeed * extraTime / 2 + Tuning().maxJumpHeight;
  for (float time = 0; time < duration; time += Time::Delta()) {
    const float share = time / duration;
    const bool isRising = share < 0.5f;
    Vector3 position = Lerp(start, target, share);
    position.y =
        Lerp(isRising ? start.y : target.y, apex, GlobalConstant::instance()->itemResTossCurve.Evaluate(share));
    SetPosition(position);
    if (!isRising) BeginDescent();
    co_await NextFrame();
  }
  // Hands feel it in a physics step alone: the last frame may have had none, and a long one carries it past them.
  constexpr float kHandHeight = 0.8f;
  SetPosition({target.x, std::min(Position().y, target.y + kHandHeight), target.z});
  co_await NextPhysicsStep();
  SetPosition(target);
  Land();
}

Routine AirborneComponent::JumpCorout(float riseTime, Vector3 horizontalSpeed) {
  if (riseTime > 0) co_await SteadyVRiseCorout(riseTime, Tuning().jumpVSpeed, horizontalSpeed, true);
  co_await ArcVCorout(Tuning().jumpTotalDuration, Tuning().maxJumpHeight, horizontalSpeed, Tuning().jumpCurve, true);
  co_await FreeFall();
}

Routine AirborneComponent::SteadyVRiseCorout(float duration, float maxVerticalSpeed, Vector3 horizontalSpeed,
                                             bool isUsingPhysic) {
  if (isUsingPhysic) {
    SuspendGravity();
    SetVerticalSpeed(Body(), maxVerticalSpeed);
  }
  for (float time = 0; time < duration;) {
    if (isUsingPhysic)
      LimitVerticalSpeed(Body(), maxVerticalSpeed);
    else
      SetPosition(Position() + (horizontalSpeed + Vector3::Up() * maxVerticalSpeed) * Time::Delta());
    time += StepTime(isUsingPhysic);
    co_await NextStep(isUsingPhysic);
  }
}

Routine AirborneComponent::ArcVCorout(float duration, float maxVerticalHeight, Vector3 horizontalSpeed, Curve arcCurve,
                                      bool isUsingPhysic) {
  if (isUsingPhysic) SuspendGravity();
  for (float share = 0, lastHeight = 0; share <= 0.999f;) {
    const float step = StepTime(isUsingPhysic);
    share += step / duration;
    const float height = arcCurve.Evaluate(Clamp01(share)) * maxVerticalHeight;
    const float climb = height - std::exchange(lastHeight, height);
    if (isUsingPhysic)
      SetVerticalSpeed(Body(), climb / step);
    else
      SetPosition(Position() + horizontalSpeed * step + Vector3::Up() * climb);
    if (climb < 0) BeginDescent();
    co_await NextStep(isUsingPhysic);
  }
}

Routine AirborneComponent::FreeFall() { return FreeVFallCorout(Tuning().jumpVSpeed, {}, true); }

Routine AirborneComponent::FreeVFallCorout(float maxVerticalSpeed, Vector3 horizontalSpeed, bool isUsePhysics) {
  if (isUsePhysics) {
    Body()->SetIsKinematic(false);
    Body()->SetUseGravity(true);
  }
  BeginDescent();
  // What has come to lie on a wall or a machine meets no ground that would end the flight.
  constexpr float kLongestRest = 0.5f;  // seconds
  for (float rest = 0, height = Position().y; rest < kLongestRest;) {
    if (isUsePhysics)
      LimitVerticalSpeed(Body(), maxVerticalSpeed);
    else
      MoveUntilGround((horizontalSpeed + Vector3::Down() * maxVerticalSpeed) * Time::Delta());
    co_await NextStep(isUsePhysics);
    const float fallen = std::abs(std::exchange(height, Position().y) - Position().y);
    rest = fallen < 0.001f ? rest + StepTime(isUsePhysics) : 0;
  }
  Land();
}

void AirborneComponent::MoveUntilGround(const Vector3& way) {
  const CastHit ground = Physics::RayCast(Position(), way, way.Length(), LayerMask::Of({"Ground"}));
  SetPosition(ground ? ground.point : Position() + way);
  if (ground) ClearAirborneOn(&GetObject());
}

Routine AirborneComponent::ThrowingCorout(Vector3 velocity, float maxDistance) {
  const Vector3 start = Position();
  Body()->SetIsKinematic(false);
  SuspendGravity();
  Body()->SetVelocity(velocity);
  while (Distance(start, Position()) < maxDistance) co_await NextFrame();
  co_await FreeFall();
}

Routine AirborneComponent::BounceEnterHelpinghandCorout(Ref<SceneObject> target) {
  Vector3 velocity;
  for (float left = Tuning().helpingHandAnticipationDuration; left > 0;) {
    if (!target) co_return;
    if (const float delta = Time::Delta(); delta > 0) {
      const Vector3 next = Lerp(Position(), target->Position(), delta / left);
      velocity = (next - Position()) / delta;
      SetPosition(next);
      left -= delta;
    }
    co_await NextFrame();
  }
  Body()->SetVelocity(velocity);
  co_await FreeFall();
}

void AirborneComponent::BeginDescent() {
  if (!std::exchange(_isDescending, true)) _onFalling();
}

/// After a hard impact the ground pushes a body up a little, so its speed then says nothing.
void AirborneComponent::OnPhysicsStep() { _wasRising = Body() && Body()->Velocity().y >= 0.01f; }

void AirborneComponent::OnCollisionBegan(const Collision& collision) {
  const Ref<Rigidbody> body = Body();
  if (!body || body->IsKinematic() || collision.contacts.IsEmpty()) return;
  if (collision.contacts.First().normal.y < -0.5f) {  // a ceiling
    _flight.End();
    return _flight.Run(FreeFall());
  }
  const bool isGround = collision.other && collision.other->GetObject().Layer() == LayerByName("Ground");
  if (!isGround || _wasRising) return;
  if (!collision.contacts.Any([](const ContactPoint& contact) { return contact.normal.y > 0.5f; }))
    return Logger::Log("mendarat di tanah miring " + std::to_string(collision.contacts.First().normal.y));
  Land();
}

// Landing.

void AirborneComponent::Land() {
  const bool hasHooks = GetObject().IsActiveInHierarchy();
  _hasComeDown = true;
  ComeToRest();
  SetEnabled(false);
  if (!hasHooks) TouchDown();
}

void AirborneComponent::OnDisabled() {
  if (IsBeingDestroyed()) return;
  SetEnabled(false);  // also when it was the object that was switched off
  TouchDown();
}

void AirborneComponent::TouchDown() {
  _flight.End();
  StopAllRoutines();
  if (const Ref<GrabableComponent> item = Find<GrabableComponent>()) item->SetOnFloor(!item->isInteracted);
  if (Body()) Body()->SetVelocity({});
  const int flight = _flightCount;
  const bool wasCaught = std::exchange(_isCaught, false);
  _onComplete();
  if (flight == _flightCount && !wasCaught && !IsBeingDestroyed()) ManageLandingPositionAction();
}

/// Whoever brushed against a body that still moves by itself would send it flying.
void AirborneComponent::ComeToRest() {
  if (!Body() || Body()->IsKinematic() || !Find<GrabableComponent>()) return;
  Body()->SetIsKinematic(true);
  SettleOnGround(GetObject());
}

void AirborneComponent::ManageLandingPositionAction() {
  constexpr float kWallTop = 2;  // what lies higher than this lies on a wall, and would seem to float
  const Ref<GrabableComponent> item = Find<GrabableComponent>();
  if (!item || _isBouncing) return;
  if (_hasComeDown && Position().y > kWallTop) return Bounce(item);
  switch (Grid::GetPuttinItemOnPositionInfo(Position(), item)) {
    case GridItemOverlapResult::overriding:
      TryToOverrideOnPosition(Position());
      [[fallthrough]];
    case GridItemOverlapResult::empty:
      return _onLanding();
    case GridItemOverlapResult::absorbed:
      if (const Ref<GrabableAbsorber> absorber = GrabableAbsorber::GetAbsorberOnPosition(Position()))
        absorber->AbsorbGrabable(item);
      return;
    case GridItemOverlapResult::reflected:
    case GridItemOverlapResult::outOfBound:
      return Bounce(item);
  }
}

void AirborneComponent::Bounce(Ref<GrabableComponent> item) {
  // Every toss first lands the one before it, which would bounce again from the same spot, without end.
  struct Guard {
    bool& isBouncing;
    ~Guard() { isBouncing = false; }
  } guard{_isBouncing = true};
  const int flight = _flightCount;
  _onReflected();
  if (item && flight == _flightCount) item->TossToRandomPositon({Grid::GetIntGridPositionAt(Position())}, 0);
}

void AirborneComponent::TryToOverrideOnPosition(Vector3 overridePosition) {
  constexpr float kPushDistance = 8;
  const Ref<GrabableComponent> item = Find<GrabableComponent>();
  bool hasPushed = false;
  for (const Ref<GrabableComponent>& other : GrabableComponent::GetGrabablesOnPosition(overridePosition, item)) {
    if (!other || other->weight > item->weight) continue;
    other->TossToRandomPositon({Grid::GetIntGridPositionAt(overridePosition)}, kPushDistance);
    hasPushed = true;
  }
  if (hasPushed) SpecialEffects::ShowAll(&SpecialEffects::Impact, Position() + Vector3(0, 2.45f, -1.75f), 1);
}

}  // namespace gearlock
