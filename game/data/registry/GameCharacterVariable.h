#pragma once
#include "game/core/Core.h"

namespace gearlock {

class CharacterView;

/// The live character of one player.
class GameCharacterVariable : public DataAsset {
  ENGINE_CLASS(GameCharacterVariable, DataAsset)

 public:
  Ref<CharacterView> Value;
  bool Deathable = false;  // else its health never changes and isn't shown
};

}  // namespace gearlock
