#pragma once
#include "engine/net/NetworkBehaviour.h"
#include "game/core/Core.h"

namespace gearlock {

/// What networked objects hang under, so that every peer knows their parent: a hero's hands, or a spawned batch.
class ParentNetworkedObject : public NetworkBehaviour {
  ENGINE_CLASS(ParentNetworkedObject, NetworkBehaviour)

 public:
  /// Followed each tick, on this peer alone.
  void SetObservedTransform(Ref<SceneObject> observed) { _observedTransform = observed; }
  /// The host's decision; it can't be undone.
  void SetPersistentOnLoad(bool enabled);

 private:
  void OnSpawned() override { OnPersistentOnLoadChanged(); }
  void OnNetworkTick() override;
  void OnPersistentOnLoadChanged();

  Ref<SceneObject> _observedTransform;
  Replicated<bool> _persistentOnLoad;
};

}  // namespace gearlock
