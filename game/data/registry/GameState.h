#pragma once
#include "game/core/Core.h"

namespace gearlock {

/// A tag for a state of the game, compared by identity.
class GameState : public DataAsset {
  ENGINE_CLASS(GameState, DataAsset)
};

}  // namespace gearlock
