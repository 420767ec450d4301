#pragma once
#include "game/core/Core.h"

namespace gearlock {

/// On the host, spawns the relays and mirrors of the gameplay scene.
class GameplayNetworkingInstantiator : public Component {
  ENGINE_CLASS(GameplayNetworkingInstantiator, Component)

 public:
  void InstantiateScriptRPC();

 private:
  Ref<SceneObject> GameplayPlayerCharacterRPCPrefab;
};

}  // namespace gearlock
