/*
 * Finds a boarder for a blow to turn to, but only while the player isn't steering and nothing
 * strikable outside the Player layer is in front.
 */
#include "game/character/combat/BoarderAtHand.h"

#include "engine/object/LayerMask.h"
#include "engine/physics/Collider.h"
#include "game/character/CharacterView.h"
#include "game/data/registry/EnemySet.h"
#include "game/data/registry/GlobalConstant.h"
#include "game/enemy/EnemyBehaviour.h"

namespace gearlock {

Ref<EnemyBehaviour> BoarderAtHand(const CharacterView& hero) {
  constexpr float kReach = 3.5f;  // of a fist, to the boarder's middle
  const auto canStrike = [](const Ref<Collider>& collider) {
    return collider->Find<IDamageable>() && LayerName(collider->GetObject().Layer()) != "Player";
  };
  if (hero.IsPlayerInputMovement() || hero.GetColliderInFront().Any(canStrike)) return {};
  const Ref<EnemyBehaviour> nearest =
      GlobalConstant::instance()->activeEnemySet->GetNearestCharacterFrom(hero.Position());
  // Height is left out: a boarder 3 away along the floor counts even when it stands higher, one at
  // exactly 3.5 doesn't.
  return nearest && (nearest->Position() - hero.Position()).XZ().Length() < kReach ? nearest : Ref<EnemyBehaviour>();
}

}  // namespace gearlock
