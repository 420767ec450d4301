/*
 * Lets blows set props sliding. OnWake routes damage from the body below into TryGetDamaged, which
 * passes it to the TakeBlow of the cart or the puck. That checks the kind of blow and the room
 * around, then starts a routine, which calls ComeLoose to put obstacle, body, layer and damager
 * into their sliding state for as long as its Activity lasts. Each frame the routine sets the
 * velocity, asks LookAhead for walls and IsHeldUp for anything else that stops the prop.
 */
#include "game/stage/objects/SlidingProps.h"

#include "engine/navigation/NavMesh.h"
#include "engine/navigation/NavMeshAgent.h"
#include "engine/navigation/NavMeshObstacle.h"
#include "engine/object/Describe.h"
#include "engine/physics/Rigidbody.h"
#include "engine/render/MeshRenderer.h"
#include "game/gameplay/damage/PortableDamageableBody.h"
#include "game/gameplay/damage/PortableDamagingBody.h"
#include "game/stage/objects/MultiStateObject.h"

namespace gearlock {

DESCRIBE(SlidingProp) {
  REQUIRES(Rigidbody, BoxCollider, NavMeshObstacle);
  FIELDS(speed, _onStartMove);
}

namespace {

constexpr float CAST_DISTANCE_OFFSET = 0.3f, OVERLAP_COLLIDER_SCALER = 0.9f, REST_OVERLAP_OFFSET = 0.75f;
constexpr float HITTER_INVINCIBILITY_TIMER = 2;  // seconds

LayerMask Solids() { return LayerMask::Of({"Ground", "EnvObject"}); }

}  // namespace

bool SlidingProp::IsBlocked(const Vector3& offset, const List<Ref<Collider>>& ownColliders) const {
  const Ref<Collider> own = Find<BoxCollider>();
  const Bounds bounds = own->GetBounds();
  // The box is shrunk to 0.9 of its size, so that a floor or wall merely touching the prop doesn't
  // count. Its own box has to be left out, since the prop itself is on one of the solid layers.
  return Physics::OverlapBox(bounds.center + offset, bounds.extents * OVERLAP_COLLIDER_SCALER, {}, Solids(), false)
      .Any([&](const Ref<Collider>& other) { return other != own && !ownColliders.Contains(other); });
}

CastHit SlidingProp::LookAhead(const Vector3& direction) const {
  const Bounds bounds = Find<BoxCollider>()->GetBounds();
  return Physics::BoxCast(bounds.center, bounds.extents, direction, {}, CAST_DISTANCE_OFFSET, Solids(), false);
}

Ref<PortableDamagingBody> SlidingProp::Damager() const { return FindBelow<PortableDamagingBody>(true); }

void SlidingProp::OnWake() {
  if (const auto target = FindBelow<PortableDamageableBody>())
    target->delegateSourcedDamage = {
        this, [this](int damage, Ref<IDamageSource> attacker) { return TryGetDamaged(damage, attacker); }};
}

bool SlidingProp::IsHeldUp() {
  // Compares with the place at the previous call, so it has to be asked once a frame. A move of
  // more than 0.01 clears the count; at 0.125 seconds a frame, the third still call in a row
  // reaches 0.375 and returns true.
  const bool hasMoved = Distance(std::exchange(_lastPlace, Position()), Position()) > 0.01f;
  _heldUp = hasMoved ? 0 : _heldUp + Time::Delta();
  return _heldUp > 0.3f;
}

void SlidingProp::ComeLoose(Activity& slide) {
  // Time left over from an earlier slide would cut this one short.
  _heldUp = 0;
  // All that differs during a slide hangs on the caller's Activity, which therefore has to live as
  // long as the slide does.
  slide.Switch(Find<NavMeshObstacle>(), &NavMeshObstacle::SetEnabled, false);
  slide.Switch(Find<Rigidbody>(), &Rigidbody::SetIsKinematic, false);
  slide.AtEnd({this, [this] { GetObject().SetLayer("Ground"); }});
  GetObject().SetLayer("EnvObject");
  if (Damager()) slide.Switch(Damager(), &PortableDamagingBody::SetActive, true);
}

void SlidingProp::Spare(Ref<SceneObject> hitter) {
  // The earlier timer is stopped before the new one starts, so that its clean-up can't take away
  // the condition set for the new hitter.
  _sparing.Stop();
  if (Damager()) _sparing = StartRoutine(DamagerExceptionTimer(hitter));
}

Routine SlidingProp::DamagerExceptionTimer(Ref<SceneObject> hitter) {
  Activity sparing(*this);
  sparing.Set(Damager().Get(), &PortableDamagingBody::customTriggerCondition,
              [hitter](Collider& other) { return hitter != &other.GetObject(); });
  co_await Seconds(HITTER_INVINCIBILITY_TIMER);
}

// The cart.

DESCRIBE(MovableEnvironmentalObject) {
  FIELDS(xAxisLock, zAxisLock, isStartMove, isStartMovePositive, animationMaterials, renderers, extendedCollider,
         _onEndMove, _onStop);
  OPERATIONS(SetWalkable);
}

void MovableEnvironmentalObject::OnWake() {
  SlidingProp::OnWake();
  // The zero point from which UpdateAnimationFrame counts the units travelled.
  initialPosition = Dot(Position(), Axis());
}

void MovableEnvironmentalObject::OnStart() {
  if (isStartMove) Slide();
}

DamageHitInfo MovableEnvironmentalObject::TakeBlow(IDamageSource& attacker) {
  if (attacker.GetSourceType() != DamageSourceType::Heavy || (xAxisLock && zAxisLock)) return DamageHitInfo::reflected;
  // The blow's two components are x and z. It has to push the cart away from the attacker: with
  // the cart at x 5 and the attacker at x 3, a push of 1 passes and a push of -1 is reflected.
  const float push = Dot(attacker.GetDirection(), Axis().XZ());
  const bool pushesAway = Sign(Dot(Position() - attacker.GetGameObject()->Position(), Axis())) == Sign(push);
  const Vector3 ahead = push == 0 ? Vector3() : Axis() * (Sign(push) * REST_OVERLAP_OFFSET);
  if (!pushesAway || IsBlocked(ahead, extendedCollider)) return DamageHitInfo::reflected;

  // A blow exactly across the axis gives no direction, so the cart keeps the one it had and nobody
  // is spared.
  if (push != 0) {
    isStartMovePositive = push > 0;
    Spare(attacker.GetGameObject());
  }
  Slide();
  return DamageHitInfo::ignored;
}

void MovableEnvironmentalObject::Slide() {
  // The old slide has to end first, or two routines would drive one body and the new one would
  // narrow a box that is already narrowed.
  activeMoveCorout.Stop();
  activeMoveCorout = StartRoutine(MovingCoroutine());
}

Routine MovableEnvironmentalObject::MovingCoroutine() {
  // Start and end events fire even when the cart is blocked or locked and doesn't move. A slide
  // replaced by another one doesn't reach its end events.
  _onStartMove();
  const Vector3 direction = isStartMovePositive ? Axis() : -Axis();
  Activity slide(*this);
  if (!(xAxisLock && zAxisLock) && !LookAhead(direction)) {
    ComeLoose(slide);
    // Narrower, so that it doesn't catch on what lines its way.
    const Ref<BoxCollider> box = Find<BoxCollider>();
    // The size is captured before the next line changes it, so that the end brings back the full
    // box.
    slide.AtEnd({box.Get(), [box, size = box->Size()] { box->SetSize(size); }});
    // Takes one unit off across the way: a box 3 deep that moves along x becomes 2 deep in z.
    box->SetSize(box->Size() - (xAxisLock ? Vector3::Right() : Vector3::Forward()));
    const Ref<Rigidbody> body = Find<Rigidbody>();
    while (!LookAhead(direction) && !IsHeldUp()) {
      // Replaces only the part along the axis. At speed 10 towards positive x, a velocity of (3,
      // -2, 0) becomes (10, -2, 0), so falling goes on undisturbed.
      body->SetVelocity(body->Velocity() - Axis() * Dot(body->Velocity(), Axis()) + direction * speed);
      UpdateAnimationFrame();
      co_await NextFrame();
    }
    UpdateAnimationFrame();
  }
  // Ended by hand, so that the prop is back in its resting state before it is saved, before
  // listeners run and before agents are moved off the obstacle.
  slide.End();
  if (const auto memory = Find<MultiStateObject>()) memory->SaveState();
  _onEndMove();
  _onStop();
  co_await NextFrame();
  AdjustAgentsPosition();
}

void MovableEnvironmentalObject::UpdateAnimationFrame() {
  const int frames = animationMaterials.Count();
  if (frames == 0) return;
  // The second modulo keeps the index in range on the negative side: with 4 materials, -1 unit
  // gives -1, then 3.
  const int frame = (RoundToInt(Dot(Position(), Axis()) - initialPosition) % frames + frames) % frames;
  for (const Ref<MeshRenderer>& renderer : renderers) renderer->SetSharedMaterial(animationMaterials[frame]);
}

void MovableEnvironmentalObject::AdjustAgentsPosition() {
  const NavMeshObstacle& obstacle = *Find<NavMeshObstacle>();
  for (const Ref<Collider>& collider : Physics::OverlapBox(Position() + obstacle.Center(), obstacle.Size())) {
    const Ref<NavMeshAgent> agent = collider->Find<NavMeshAgent>();
    if (!agent) continue;
    // Looks for free mesh within half the obstacle's ground diagonal, 2.5 for one of 3 by 4. An
    // agent for whom none is found stays where it is.
    if (const NavMeshHit free = NavMesh::SamplePosition(agent->Position(), obstacle.Size().XZ().Length() / 2))
      agent->Warp(free.position);
  }
}

// The puck.

DESCRIBE(StompableBouncingObject) {}

DamageHitInfo StompableBouncingObject::TakeBlow(IDamageSource& attacker) {
  if (attacker.GetSourceType() == DamageSourceType::Stomp) {
    Destroy(&GetObject());
    return DamageHitInfo::ignored;
  }
  if (attacker.GetSourceType() != DamageSourceType::Heavy || IsBlocked({})) return DamageHitInfo::reflected;

  const Vector3 direction(attacker.GetDirection().x, 0, attacker.GetDirection().y);
  // A heavy blow ends the current slide even if a wall right ahead prevents a new one; the puck
  // then lies still.
  activeMoveCorout.Stop();
  _onStartMove();
  if (direction != Vector3() && !LookAhead(direction)) {
    Spare(attacker.GetGameObject());
    activeMoveCorout = StartRoutine(Bounce(direction));
  }
  return DamageHitInfo::ignored;
}

Routine StompableBouncingObject::Bounce(Vector3 direction) {
  Activity slide(*this);
  ComeLoose(slide);
  // Has no end of its own: it runs until a further blow stops the routine or the object goes.
  while (true) {
    Find<Rigidbody>()->SetVelocity(direction * speed);
    if (const CastHit wall = LookAhead(direction)) {
      // Mirrors the direction at the wall. Going (1, 0, 0) against the normal (-1, 0, 0), the dot
      // product is -1 and the result is (-1, 0, 0), used from the next frame on.
      direction -= wall.normal * (2 * Dot(direction, wall.normal));
    } else if (IsHeldUp()) {
      direction = -direction;
      // Gives the new direction its own 0.3 seconds before it can be reversed again.
      _heldUp = 0;
    }
    co_await NextFrame();
  }
}

}  // namespace gearlock
