#pragma once
#include "engine/net/NetworkBehaviour.h"
#include "game/core/Core.h"

namespace gearlock {

/// Makes the clients' copies of an object follow the host's pose.
class PlayerSyncMgr : public NetworkBehaviour {
  ENGINE_CLASS(PlayerSyncMgr, NetworkBehaviour)

 private:
  void OnSpawned() override { Publish(); }
  void OnUpdate() override;
  void OnNetworkTick() override { _isTickFrame = true; }
  void Publish();
  bool IsCarried() const;

  Replicated<Vector3> NetworkPosition;
  Replicated<Quaternion> NetworkRotation;
  bool _isTickFrame = false;
};

}  // namespace gearlock
