/*
 * Steers a knight by mouse and lets its blows hit things. Each frame the controller either walks
 * to the pointer, starts an attack or checks for arrival, in that order of precedence. An attack
 * hits later, through CheckAttack, which calls GetHit on the Attackable components it finds.
 * NavMeshAgentAnimator separately passes the agent's speed to the animator.
 */
#include "engine/input/Input.h"
#include "engine/navigation/NavMeshAgent.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "engine/render/Camera.h"
#include "engine/ui/EventSystem.h"
#include "game/core/Core.h"

namespace gearlock {

/// Goes at a knight's blow.
class Attackable : public Component {
  ENGINE_CLASS(Attackable, Component)

 public:
  // What a hit does by default; a derived class can override it to survive.
  virtual void GetHit() { Destroy(Ref(&GetObject())); }
};

DESCRIBE(Attackable) {}

/// Walks to the pointer while the left button is held, and strikes on the right one.
class PlayerKnightController : public Component {
  ENGINE_CLASS(PlayerKnightController, Component)

  void OnUpdate() override {
    if (EventSystem::Current() && EventSystem::Current()->IsPointerOverScreen()) return;
    if (Input::Current().GetMouseButton(0))
      WalkToPointer();
    else if (Input::Current().GetMouseButtonDown(1))
      Attack();
    else if (Distance(Position(), m_destination) <= 1)
      Find<NavMeshAgent>()->SetIsStopped(true);
  }

  void WalkToPointer() {
    const Vector2 pointer = Input::Current().MousePosition();
    const Ray ray = Camera::Main()->ScreenPointToRay({pointer.x, pointer.y, 0});
    // Where the ray meets the level plane at the knight's height. From a camera at height 10 with
    // direction.y -0.5 and the knight at 0, that is (0 - 10) / -0.5 = 20 along the ray. A level
    // ray divides by zero, and a negative result lies behind the camera; both leave the old
    // destination.
    const float distance = (Position().y - ray.origin.y) / ray.direction.y;
    if (!std::isfinite(distance) || distance <= 0) return;
    m_destination = ray.At(distance);
    Find<NavMeshAgent>()->SetDestination(m_destination);
    Find<NavMeshAgent>()->SetIsStopped(false);
  }

  void Attack() {
    if (const Ref<Animator> animator = FindBelow<Animator>()) animator->SetTrigger("Attack");
    CallLater(attackHitDelay, {this, &Self::CheckAttack});
  }

  void CheckAttack() {
    // The sphere's centre lies ahead of the knight, so what stands behind it is out of reach.
    for (const Ref<Collider>& collider : Physics::OverlapSphere(Position() + GetObject().Forward(), 1))
      if (const Ref<Attackable> victim = collider ? collider->Find<Attackable>() : nullptr) victim->GetHit();
  }

  float attackHitDelay = 0.5f;

  Vector3 m_destination;
};

DESCRIBE(PlayerKnightController) {
  FIELDS(attackHitDelay);
  REQUIRES(NavMeshAgent);
}

/// Tells the animator at or below it the agent's "Speed".
class NavMeshAgentAnimator : public Component {
  ENGINE_CLASS(NavMeshAgentAnimator, Component)

  void OnUpdate() override {
    if (const Ref<Animator> animator = FindBelow<Animator>())
      animator->SetFloat("Speed", Distance(Find<NavMeshAgent>()->Velocity(), Vector3()));
  }
};

DESCRIBE(NavMeshAgentAnimator) { REQUIRES(NavMeshAgent); }

}  // namespace gearlock
