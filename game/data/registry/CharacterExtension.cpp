/*
 * Finds a character's data by ID: "Fox" would lead to "Variable/Characters/Character_Fox".
 */
#include "game/data/registry/CharacterExtension.h"

#include "game/data/definitions/CharacterData.h"

namespace gearlock {

Ref<CharacterData> CharacterExtension::GetCharacter(const std::string& characterID) {
  return LoadData<CharacterData>("Variable/Characters/Character_" + characterID);
}

}  // namespace gearlock
