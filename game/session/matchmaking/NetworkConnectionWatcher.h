#pragma once
#include "engine/net/NetworkBehaviour.h"
#include "game/core/Core.h"

namespace gearlock {

/// Ends a client's session when the host has been silent for too long.
class NetworkConnectionWatcher : public NetworkBehaviour {
  ENGINE_CLASS(NetworkConnectionWatcher, NetworkBehaviour)

 public:
  static inline GameLocal<Ref<NetworkConnectionWatcher>> Instance;

  float DisconnectTimeout() const { return _disconnectTimeout; }
  void ResetHeartbeat();
  void ResetRetryCount();

  WiredEvent<> OnConnectionLost, OnRetryAttempt, OnDisconnected;

 private:
  void OnWake() override;
  void OnSpawned() override;
  void OnNetworkTick() override;
  void OnNetworkRender() override;
  void OnUpdate() override;

  Routine HandleConnectionLoss();
  void DisconnectFromSession();

  float _disconnectTimeout = 45;  // scaled seconds
  Ref<SceneObject> _silenceNotice;
  float _silenceNoticeDelay = 3;  // scaled seconds without the host after which it shows
  float _checkInterval = 1;
  int _maxRetryAttempts = 3;
  float _retryDelay = 5;  // real seconds

  Replicated<bool> LastHeartbeat;
  double _lastHeartbeatTime = 0, _nextCheckTime = 0;
  int _currentRetryAttempt = 0;
  bool _isRetrying = false;
};

}  // namespace gearlock
