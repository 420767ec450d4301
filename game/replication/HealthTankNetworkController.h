#pragma once
#include "engine/net/NetworkBehaviour.h"
#include "game/core/Core.h"

namespace gearlock {

/// The state of both tanks, as the host tells it to the clients.
/// Unfinished: it sends no health yet.
class HealthTankNetworkController : public NetworkBehaviour {
  ENGINE_CLASS(HealthTankNetworkController, NetworkBehaviour)

 public:
  static inline GameLocal<Ref<HealthTankNetworkController>> instance;

  bool isGameEnd = false;  // a tank has been destroyed

 private:
  void OnSpawned() override { instance = this; }
};

}  // namespace gearlock
