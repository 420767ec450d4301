#pragma once
#include "game/core/Core.h"

namespace gearlock {

/// Where one player enters the stage. Its object is tagged "Respawn".
class PlayerSpawner : public Component {
  ENGINE_CLASS(PlayerSpawner, Component)

 public:
  static Ref<PlayerSpawner> GetSpawner(int searchedID);

 private:
  void OnStart() override;

  Ref<SceneObject> visual;  // for whoever lays out the stage; hidden in play
  int playerID = 0;
};

}  // namespace gearlock
