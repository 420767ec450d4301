#pragma once
#include "game/core/Core.h"

namespace gearlock {

/// Starts the scene in which stages are tried out.
class GameplayLabManager : public Component {
  ENGINE_CLASS(GameplayLabManager, Component)

 private:
  void OnStart() override;
};

}  // namespace gearlock
