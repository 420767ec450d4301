#include "game/character/combat/BlowTarget.h"

#include "engine/navigation/NavMesh.h"
#include "engine/navigation/NavMeshAgent.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "game/character/CharacterView.h"
#include "game/character/combat/Weapon.h"
#include "game/enemy/EnemyBehaviour.h"
#include "game/gameplay/damage/DamageableComponent.h"
#include "game/tank/scrap/ScrapBin.h"

namespace gearlock {

namespace {

// As the clips place the hit box. Whatever touches the hero's reach is hit once the hero faces it.
constexpr float kAhead = 1.6f, kRadius = 1.6f, kReach = 3;
constexpr float kSight = 6, kLongestLunge = 2.2f;

/// An egg has no behaviour, and a guest's copy of it not even a body that can be hurt.
bool IsFoe(const SceneObject& thing) {
  if (LayerName(thing.Layer()) != "Enemy") return false;
  const Ref<EnemyBehaviour> boarder = thing.Find<EnemyBehaviour>();
  return !boarder || (boarder->GetHealth() > 0 && !boarder->RepelsPunches());
}

/// The step that a blow needs to meet a boarder, who may be diving at the hero or flying from the last blow. None when
/// it would be too long, or belts and machines are in the way. The boarder itself may have been thrown against them.
std::optional<float> LungeTo(const SceneObject& foe, const Vector3& from) {
  constexpr float kBody = 0.7f, kBlow = 0.15f;  // the latter in seconds
  const Ref<NavMeshAgent> agent = foe.Find<NavMeshAgent>();
  const Vector3 place = foe.Position() + (agent ? agent->Velocity() : Vector3()) * kBlow;
  const Vector3 way(place.x - from.x, 0, place.z - from.z);
  const float lunge = std::max(way.Length() - kBody - kReach, 0.0f);
  if (lunge > kLongestLunge || NavMesh::RayCast(from, from + way.Normalized() * lunge)) return {};
  return lunge;
}

/// A rooted boarder can't back away from a blow, so whoever wants to fight it walks up to it. A step at another one
/// ends outside its reach.
bool EndsBesideRootedOne(const List<Ref<Collider>>& bodies, const Vector3& from, const Vector3& foe, float lunge) {
  constexpr float kItsReach = 4.5f;
  const Vector3 end = from + Vector3(foe.x - from.x, 0, foe.z - from.z).Normalized() * lunge;
  return bodies.Any([&](const Ref<Collider>& body) {
    const Ref<EnemyBehaviour> boarder = body->Find<EnemyBehaviour>();
    return boarder && boarder->walkSpeed == 0 && Distance(end, boarder->Position()) < kItsReach &&
           Distance(from, boarder->Position()) >= kItsReach;
  });
}

bool IsWorkedByPunches(const SceneObject& thing, CharacterView& hero) {
  const Ref<DamageableComponent> machine = thing.Find<DamageableComponent>();
  return machine && machine->CheckDamageHitInfo(&hero) == DamageHitInfo::success;
}

bool IsStraightAhead(const SceneObject& thing, const CharacterView& hero) {
  constexpr float kStraight = 0.9f;  // a cosine
  const Vector2 way = (thing.Position() - hero.Position()).XZ();
  return Dot(way, hero.direction.Normalized()) > kStraight * way.Length();
}

}  // namespace

BlowTarget BlowTarget::Of(CharacterView& hero) {
  const Vector3 chest = hero.Position() + Vector3::Up();
  const auto bodiesAt = [](const Vector3& middle, float radius) {
    return ScrapBin::StruckThrough(Physics::OverlapSphere(middle, radius, ~LayerMask::Of({"Ground", "Detector"})));
  };
  const auto inFront = bodiesAt(chest + hero.rotatedTransform->Forward() * kAhead, kRadius);
  const auto inReach = bodiesAt(chest, kReach), inSight = bodiesAt(chest, kSight);
  const bool hasJustStruck = hero.GetWeapon()->HasJustStruckFoe();
  BlowTarget best;
  std::tuple<bool, bool, bool, float> bestRank;
  bool isBoarderNear = false, isOtherMachineAhead = false;
  for (const Ref<Collider>& body : inSight) {
    const Ref<SceneObject> thing = &body->GetObject();
    isBoarderNear |= bool(thing->Find<EnemyBehaviour>());
    BlowTarget found{thing, IsFoe(*thing), inFront.Contains(body)};
    const bool isBehind = Dot((thing->Position() - hero.Position()).XZ(), hero.direction) < 0;
    if (!found.isFoe && (hasJustStruck || !IsWorkedByPunches(*thing, hero))) {
      const Ref<DamageableComponent> machine = thing->Find<DamageableComponent>();
      isOtherMachineAhead |= machine && !machine->IsEnabled() && !isBehind && inReach.Contains(body);
      continue;
    }
    // Also to one that is barely in reach, for it may back away.
    std::optional<float> lunge = found.isFoe ? LungeTo(*thing, hero.Position()) : std::nullopt;
    if (lunge > 0.0f && EndsBesideRootedOne(inSight, hero.Position(), thing->Position(), *lunge)) lunge.reset();
    if (!lunge && !found.isInFront && !inReach.Contains(body)) {
      isOtherMachineAhead |= !found.isFoe && IsStraightAhead(*thing, hero);
      continue;
    }
    found.lunge = lunge.value_or(0);
    const std::tuple rank(!found.isFoe, !found.isInFront, isBehind, Distance(thing->Position(), hero.Position()));
    if (best.thing && rank >= bestRank) continue;
    best = found;
    bestRank = rank;
  }
  // Whoever strikes at a boarder that is still out of reach, or has been thrown back, doesn't mean the lever there.
  constexpr double kPause = 1.5;  // between two blows
  const bool wouldTurnToMachine = best.thing && !best.isFoe && !best.isInFront;
  const bool isAfterBoarder = isBoarderNear && (wouldTurnToMachine || hero.GetWeapon()->HasJustStruckFoe(kPause));
  // Nor does whoever punches a spawner that has just gone to sleep, or one that they haven't quite reached.
  if (!best.isFoe && (isAfterBoarder || (wouldTurnToMachine && isOtherMachineAhead))) best = {};
  best.isFight = best.isFoe || isAfterBoarder || hasJustStruck;
  return best;
}

}  // namespace gearlock
