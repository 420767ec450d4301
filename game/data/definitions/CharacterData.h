#pragma once
#include "engine/data/Text.h"
#include "game/core/Core.h"

namespace gearlock {

/// A character who stands in the main menu.
class CharacterData : public DataAsset {
  ENGINE_CLASS(CharacterData, DataAsset)

 public:
  std::string CharacterID() const { return Replace(Asset::Name(), "Character_", ""); }
  const std::string& Name() const { return _name; }

  int MainMenuPosition = 0;

 private:
  std::string _name;
};

}  // namespace gearlock
