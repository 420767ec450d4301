#pragma once
#include "game/core/AssetPath.h"

namespace gearlock {

class CharacterData;

/// The characters that players can be.
class CharacterExtension {
 public:
  static Ref<CharacterData> GetCharacter(const std::string& characterID);

  // clang-format off
  ASSET(SaveGameStringsVariable, GetUnlockedCharacter, "Variable/Gamestate/Variable_State_Unlocked_Characters");
  // clang-format on
};

}  // namespace gearlock
