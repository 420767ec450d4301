#pragma once
#include "game/core/Core.h"

namespace gearlock {

class GameEvent;

/// Gives up the run on the map. In a session only the host can, and for all.
class WorldMapQuitController : public Component {
  ENGINE_CLASS(WorldMapQuitController, Component)

 public:
  void OnStartQuit();
  void QuitWorldMap();

 private:
  float _gameFinishAnimationDuration = 0;  // seconds
  Ref<GameEvent> _worldQuitEvent;
};

}  // namespace gearlock
