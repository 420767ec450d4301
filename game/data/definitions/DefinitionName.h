#pragma once
#include "game/story/text/GameTextManager.h"

namespace gearlock {

/// The name of a person or faction in the player's language.
inline std::string DefinitionName(const std::string& textID) {
  std::string name;
  return GameTextManager::GetText(textID, name) ? name : "!notFound";
}

}  // namespace gearlock
