#pragma once
#include "engine/net/NetworkBehaviour.h"
#include "game/core/Core.h"

namespace gearlock {

/// What networked objects hang under, so that every peer knows their parent: a hero's hands, or a spawned batch.
class ParentNetworkedObject : public NetworkBehaviour {
  ENGINE_CLASS(ParentNetworkedObject, NetworkBehaviour)

 public:
  /// Followed on this peer alone.
  void SetObservedTransform(Ref<SceneObject> observed) { _observedTransform = observed; }
  /// It follows something, and with it all that hangs below.
  bool IsCarrying() const { return static_cast<bool>(_observedTransform); }
  /// The host's decision; it can't be undone.
  void SetPersistentOnLoad(bool enabled);

 private:
  void OnSpawned() override { OnPersistentOnLoadChanged(); }
  void OnNetworkTick() override { Follow(); }
  /// At the ticks' pace alone, a held item would shiver behind the hands.
  void OnLateUpdate() override { Follow(); }
  void Follow();
  void OnPersistentOnLoadChanged();

  Ref<SceneObject> _observedTransform;
  Replicated<bool> _persistentOnLoad;
};

}  // namespace gearlock
