#pragma once
#include "engine/net/NetworkBehaviour.h"
#include "game/core/Core.h"

namespace gearlock {

/// Makes networked objects where it stands: the host for all peers, a game without a session for itself.
class PrefabNetworkInstantiator : public Component {
  ENGINE_CLASS(PrefabNetworkInstantiator, Component)

 public:
  void Spawn();

 private:
  void OnEnabled() override;

  List<Ref<NetworkBehaviour>> prefabsToInstantiate;
  bool _spawnOnEnabled = false;

  List<Ref<NetworkBehaviour>> _activeObjects;
};

}  // namespace gearlock
