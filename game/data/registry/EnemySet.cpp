/*
 * Keeps the list of enemies, tells listeners who came or went, and leaves searches by distance or
 * chance to the helpers in SetQueries.h.
 */
#include "game/data/registry/EnemySet.h"

#include "engine/object/Describe.h"
#include "game/data/registry/SetQueries.h"
#include "game/enemy/EnemyBehaviour.h"

namespace gearlock {

DESCRIBE(EnemySet) { OPERATIONS(ResetEvents); }

void EnemySet::Add(Ref<EnemyBehaviour> enemy) {
  // A repeated Add() of the same enemy stays silent, so listeners can pair each OnAdd with one
  // OnRemoved.
  if (members::AddOnce(items, enemy)) OnAdd(enemy);
}

void EnemySet::Remove(Ref<EnemyBehaviour> enemy) {
  // Listeners run after the enemy has left the list; removing one that isn't in it calls nobody.
  if (items.Remove(enemy)) OnRemoved(enemy);
}

void EnemySet::ResetEvents() {
  OnAdd.Clear();
  OnRemoved.Clear();
}

float EnemySet::GetNearestCharacterDistanceFrom(const Vector3& initialPosition) const {
  return members::NearestDistance(items, initialPosition);
}

Ref<EnemyBehaviour> EnemySet::GetNearestCharacterFrom(const Vector3& initialPosition) const {
  return members::Nearest(items, initialPosition);
}

Ref<EnemyBehaviour> EnemySet::GetFurthestCharacterFrom(const Vector3& initialPosition) const {
  return members::Furthest(items, initialPosition);
}

Ref<EnemyBehaviour> EnemySet::GetRandomCharacter() const { return members::PickOne(items); }

}  // namespace gearlock
