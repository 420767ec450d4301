#include "game/character/CornerSlip.h"

#include "engine/navigation/NavMesh.h"
#include "engine/physics/Physics.h"
#include "game/core/Core.h"
#include "game/enemy/EnemyBehaviour.h"
#include "game/gameplay/damage/DamageableComponent.h"
#include "game/stage/hazards/HazardBurn.h"
#include "game/stage/objects/Traps.h"

namespace gearlock {

bool CornerSlip::HurtsAt(const Vector3& place) {
  constexpr float kBody = 0.7f;  // a little more than a hero's
  for (const Ref<Collider>& collider :
       Physics::OverlapCapsule(place + Vector3::Up() * kBody, place + Vector3::Up() * 2, kBody))
    if (collider->FindAbove<HazardBurn>() || collider->FindAbove<IcicleTrap>()) return true;
  return false;
}

/// Boarders only pass by.
static bool IsThereForPunches(const Vector3& place) {
  return Physics::OverlapSphere(place + Vector3::Up(), 1).Any([](const Ref<Collider>& collider) {
    return collider->Find<DamageableComponent>() && !collider->FindAbove<EnemyBehaviour>();
  });
}

void CornerSlip::Rest() { _restedFor += Time::Delta(); }

Vector3 CornerSlip::Find(const Vector3& from, const Vector3& stick, float furthest, bool mayStay) {
  constexpr float kTouch = 0.3f, kRoom = 1.5f, kMargin = 0.03f, kLook = 0.5f;
  constexpr float kAtOnce = 0.5f, kPace = 2.1f;  // units, and units a second
  constexpr float kPastUseless = 1.4f;           // whoever runs at its very middle may want to stand there
  constexpr float kStop = 0.45f;                 // seconds: whoever still pushes doesn't mean to stay
  constexpr float kNewTry = 1;                   // seconds: whoever lets go and soon pushes again hangs there
  constexpr float kBesideAMachine = 1;
  constexpr float kWayOn = 4.5f, kNook = 1;  // a side that leads on is worth a longer detour
  constexpr float kSlanted = 0.5f;           // a stick is never quite straight, and machines stand square
  const bool isAlongX = std::abs(stick.x) > std::abs(stick.z);
  const bool isDiagonal = std::min(std::abs(stick.x), std::abs(stick.z)) > kSlanted;
  const Vector3 way = isDiagonal ? stick : isAlongX ? Vector3(Sign(stick.x), 0, 0) : Vector3(0, 0, Sign(stick.z));
  const Vector3 start = from - way * 0.1f;  // a ray that begins on an edge ends there
  if (!NavMesh::RayCast(start, from + way * kTouch)) {
    _pushedFor = 0;
    return {};
  }
  const bool isMachine = IsThereForPunches(from + way), takesTime = isMachine || mayStay || isDiagonal;
  if (std::exchange(_restedFor, 0.0f) > (takesTime ? 0 : kNewTry)) _pushedFor = 0;
  if (_pushedFor < kStop) furthest = std::min(furthest, takesTime ? kAtOnce + kPace * _pushedFor : kPastUseless);
  if (isMachine) furthest = std::min(furthest, kBesideAMachine);
  _pushedFor += Time::Delta();

  Vector3 best;
  float least = std::numeric_limits<float>::max();
  for (const Vector3& side : {Vector3(-way.z, 0, way.x), Vector3(way.z, 0, -way.x)}) {
    const auto isFree = [&](float distance) {
      const Vector3 beside = start + side * distance;
      return !NavMesh::RayCast(start, beside) && !NavMesh::RayCast(beside, beside + way * kRoom);
    };
    float blocked = 0, free = std::min(kLook, furthest);
    while (!isFree(free) && free < furthest) free = std::min((blocked = free) + kLook, furthest);
    if (!isFree(free)) continue;
    while (free - blocked > kMargin) (isFree((blocked + free) / 2) ? free : blocked) = (blocked + free) / 2;
    const Vector3 aside = side * free;
    if (HurtsAt(from + aside) || HurtsAt(from + aside + way * kRoom / 2)) continue;
    const Vector3 beside = start + aside;
    const float detour = free + (NavMesh::RayCast(beside, beside + way * kWayOn) ? kNook : 0);
    if (detour >= least) continue;
    least = detour;
    best = aside;
  }
  return best;
}

}  // namespace gearlock
