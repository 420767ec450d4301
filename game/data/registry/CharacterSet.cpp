/*
 * Keeps the list of player characters and answers which is nearest, furthest or picked by chance.
 * The searches are left to the helpers in SetQueries.h; where exceptions are allowed, the list is
 * filtered first. Add() and Remove() change the list before they call onValueChange, so listeners
 * see the new state.
 */
#include "game/data/registry/CharacterSet.h"

#include "engine/object/Describe.h"
#include "game/character/CharacterView.h"
#include "game/data/registry/SetQueries.h"

namespace gearlock {

DESCRIBE(CharacterSet) { OPERATIONS(TogglePlayerInput); }

void CharacterSet::Add(Ref<CharacterView> character) {
  members::AddOnce(items, character);
  onValueChange();
}

void CharacterSet::Remove(Ref<CharacterView> character) {
  items.Remove(character);
  onValueChange();
}

float CharacterSet::GetNearestCharacterDistanceFrom(const Vector3& initialPosition) const {
  return members::NearestDistance(items, initialPosition);
}

Ref<CharacterView> CharacterSet::GetNearestCharacterFrom(const Vector3& initialPosition,
                                                         const Characters& exceptions) const {
  return members::Nearest(GetFilteredItemByExceptions(exceptions), initialPosition);
}

Ref<CharacterView> CharacterSet::GetNearestCharacterFromByCandidate(const Vector3& initialPosition,
                                                                    const Characters& candidate) {
  // Searches only the caller's list, whether or not its characters are in a set.
  return members::Nearest(candidate, initialPosition);
}

Ref<CharacterView> CharacterSet::GetFurthestCharacterFrom(const Vector3& initialPosition) const {
  return members::Furthest(items, initialPosition);
}

Ref<CharacterView> CharacterSet::GetRandomCharacter(const Characters& exceptions) const {
  return members::PickOne(GetFilteredItemByExceptions(exceptions));
}

CharacterSet::Characters CharacterSet::GetFilteredItemByExceptions(const Characters& exceptions) const {
  // The filter gets each character by reference, so its address is what is looked up among the
  // exceptions. With no exceptions, nobody is dropped for that reason.
  return members::Where(items, [&](const CharacterView& character) { return !exceptions.Contains(&character); });
}

bool CharacterSet::IsAllCharacterDead() const {
  // Looks for one character that is still alive; an empty reference doesn't count as one. Two dead
  // and one alive give false.
  return !items.Any([](const Ref<CharacterView>& character) { return character && !character->IsDead(); });
}

void CharacterSet::TogglePlayerInput(bool playerInputEnabled) {
  for (const Ref<CharacterView>& character : members::Living(items)) character->ToggleInput(playerInputEnabled);
}

}  // namespace gearlock
