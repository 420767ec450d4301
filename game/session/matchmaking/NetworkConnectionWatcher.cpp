#include "game/session/matchmaking/NetworkConnectionWatcher.h"

#include "engine/net/Describe.h"
#include "game/core/util/Singleton.h"
#include "game/session/matchmaking/Matchmaker.h"

namespace gearlock {

DESCRIBE(NetworkConnectionWatcher) {
  FIELDS(_disconnectTimeout, _silenceNotice, _silenceNoticeDelay, _checkInterval, _maxRetryAttempts, _retryDelay,
         OnConnectionLost, OnRetryAttempt, OnDisconnected);
  OPERATIONS(ResetHeartbeat, ResetRetryCount);
  REPLICATED(LastHeartbeat);
}

void NetworkConnectionWatcher::OnWake() {
  if (ClaimInstance(Instance, this)) SceneManager::KeepAcrossLoads(GetObject());
}

void NetworkConnectionWatcher::OnSpawned() {
  ResetHeartbeat();
  ResetRetryCount();
}

void NetworkConnectionWatcher::ResetHeartbeat() {
  _lastHeartbeatTime = Time::NowExact();
  _nextCheckTime = _lastHeartbeatTime + _checkInterval;
}

void NetworkConnectionWatcher::ResetRetryCount() {
  _currentRetryAttempt = 0;
  _isRetrying = false;
}

/// Once a second is enough: the links keep themselves alive, and a beat in every tick would be a packet in every tick.
void NetworkConnectionWatcher::OnNetworkTick() {
  if (HasStateAuthority()) LastHeartbeat = std::fmod(Time::NowExact(), 2) >= 1;
}

/// The session renders only while it hears the host.
void NetworkConnectionWatcher::OnNetworkRender() { _lastHeartbeatTime = Time::NowExact(); }

void NetworkConnectionWatcher::OnUpdate() {
  const double now = Time::NowExact();
  if (!IsSpawned() || HasStateAuthority() || now < _nextCheckTime) return;
  _nextCheckTime = now + _checkInterval;
  if (_silenceNotice) _silenceNotice->SetActive(now - _lastHeartbeatTime > _silenceNoticeDelay);
  if (now - _lastHeartbeatTime > _disconnectTimeout) StartRoutine(HandleConnectionLoss());
}

Routine NetworkConnectionWatcher::HandleConnectionLoss() {
  OnConnectionLost();
  LogWarning("[NetworkWatcher] Connection issues detected");
  if (_currentRetryAttempt >= _maxRetryAttempts || _isRetrying) {
    DisconnectFromSession();
    co_return;
  }
  _isRetrying = true;
  ++_currentRetryAttempt;
  OnRetryAttempt();
  LogInfo(fmt::format("[NetworkWatcher] Retry attempt {}/{}", _currentRetryAttempt, _maxRetryAttempts));
  co_await RealSeconds(_retryDelay);
  ResetHeartbeat();
  _isRetrying = false;
}

void NetworkConnectionWatcher::DisconnectFromSession() {
  LogWarning("[NetworkWatcher] Disconnecting due to timeout");
  try {
    // The shutdown takes this object with it, and with it the listeners on the same object.
    OnDisconnected();
  } catch (const std::exception& error) {
    LogError(std::string("[NetworkWatcher] Disconnect failed: ") + error.what());
  }
  if (Matchmaker::Instance) Matchmaker::Instance->GiveUpConnection();
  LogInfo("[NetworkWatcher] Disconnected due to host timeout");
}

}  // namespace gearlock
