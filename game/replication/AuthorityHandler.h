#pragma once
#include "engine/net/NetworkBehaviour.h"
#include "game/core/Core.h"

namespace gearlock {

/// Lets the host give an item's input authority to one player at a time.
class AuthorityHandler : public NetworkBehaviour {
  ENGINE_CLASS(AuthorityHandler, NetworkBehaviour)

 public:
  /// For this peer's player. A second request replaces the callbacks of the first.
  void RequestAuthority(Callback<void()> onAuthorized, Callback<void()> onUnauthorized);
  /// Without any check.
  void SetAuthority(PlayerRef requestingPlayer);
  /// Does nothing unless this peer holds it.
  void RequestReleaseAuthority();
  void ResetCallbacks() { _onAuthorized = _onUnauthorized = {}; }

 private:
  void OnSpawned() override;
  void Log(const std::string& text) const;
  void RPC_RequestAuthority();
  void HandleAuthorityRequest(PlayerRef requestingPlayer);
  void RPC_AuthorizationRequestResult(PlayerRef requestingPlayer, bool authorized);
  void RPC_RequestRelease();
  void HandleReleaseAuthority(PlayerRef requester);
  void RPC_ReleaseResponse(bool authorized);

  Callback<void()> _onAuthorized, _onUnauthorized;
};

}  // namespace gearlock
