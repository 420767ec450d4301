#include "game/character/combat/BlowTarget.h"

#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "game/character/CharacterView.h"
#include "game/character/combat/SuperArmor.h"
#include "game/enemy/EnemyBehaviour.h"
#include "game/gameplay/damage/DamageableComponent.h"

namespace gearlock {

namespace {

// As the clips place the hit box. Whatever touches the hero's reach is hit once the hero faces it.
constexpr float kAhead = 1.6f, kRadius = 1.6f, kReach = 3;

/// An egg has no behaviour, and a guest's copy of it not even a body that can be hurt.
bool IsFoe(const SceneObject& thing) {
  if (LayerName(thing.Layer()) != "Enemy") return false;
  const Ref<EnemyBehaviour> boarder = thing.Find<EnemyBehaviour>();
  if (!boarder) return true;
  constexpr DamageSourceType kPunch = DamageSourceType::Normal;
  constexpr int kAnyDamage = 100;
  return boarder->GetHealth() > 0 && boarder->GetReducedDamage(kAnyDamage, kPunch) > 0 &&
         !SuperArmor::GetAttackerStaggerValue(&boarder->GetObject(), kPunch);
}

bool IsWorkedByPunches(const SceneObject& thing, CharacterView& hero) {
  const Ref<DamageableComponent> machine = thing.Find<DamageableComponent>();
  return machine && machine->CheckDamageHitInfo(&hero) == DamageHitInfo::success;
}

/// Whoever strikes at a boarder that is still out of reach doesn't mean the lever behind them.
bool IsBoarderNear(const Vector3& place) {
  constexpr float kNear = 6;
  return Physics::OverlapSphere(place, kNear).Any([](const Ref<Collider>& collider) {
    return bool(collider->Find<EnemyBehaviour>());
  });
}

}  // namespace

BlowTarget BlowTarget::Of(CharacterView& hero) {
  const Vector3 chest = hero.Position() + Vector3::Up();
  BlowTarget best;
  float nearest = 0;
  const auto look = [&](const Vector3& center, float radius, bool isInFront) {
    for (const Ref<Collider>& collider : Physics::OverlapSphere(center, radius)) {
      const Ref<SceneObject> thing = &collider->GetObject();
      const bool isFoe = IsFoe(*thing);
      if (!isFoe && !IsWorkedByPunches(*thing, hero)) continue;
      const float distance = Distance(thing->Position(), hero.Position());
      const auto rank = [](const BlowTarget& target) { return 2 * target.isFoe + target.isInFront; };
      const BlowTarget found{thing, isFoe, isInFront};
      if (best.thing && std::pair(-rank(found), distance) >= std::pair(-rank(best), nearest)) continue;
      best = found;
      nearest = distance;
    }
  };
  look(chest + hero.rotatedTransform->Forward() * kAhead, kRadius, true);
  look(chest, kReach, false);
  const bool wouldTurnToMachine = best.thing && !best.isFoe && !best.isInFront;
  return wouldTurnToMachine && IsBoarderNear(chest) ? BlowTarget() : best;
}

}  // namespace gearlock
