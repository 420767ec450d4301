#pragma once
#include "engine/net/NetworkBehaviour.h"
#include "game/core/Core.h"

namespace gearlock {

class GameEvent;

/// Carries the end of a battle from the host to the clients. One for each session.
/// Unfinished: it carries no result yet.
class GameResultControllerNetwork : public NetworkBehaviour {
  ENGINE_CLASS(GameResultControllerNetwork, NetworkBehaviour)

 public:
  static inline GameLocal<Ref<GameResultControllerNetwork>> Instance;

 private:
  void OnSpawned() override;
  void OnDisabled() override;

  Ref<GameEvent> onSpawned;
};

}  // namespace gearlock
