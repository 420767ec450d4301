#pragma once
#include "game/core/Core.h"

namespace gearlock {

class GameTerrain;

/// Turns its object and builds a terrain again and again, to try both.
class GTSpinnerTst : public Component {
  ENGINE_CLASS(GTSpinnerTst, Component)

  void OnUpdate() override;

  Ref<GameTerrain> terrain;  // one that stays in play
  float rotation = 0;
  float generateTimer = 0;
  float generateSpeed = 0;  // builds a second
  float rotationSpeed = 0;  // degrees a second
};

}  // namespace gearlock
