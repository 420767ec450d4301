#include "game/replication/AuthorityHandler.h"

#include "engine/net/Describe.h"
#include "engine/net/NetworkRunner.h"

namespace gearlock {

DESCRIBE(AuthorityHandler) {
  REMOTE(RPC_RequestAuthority, Anyone, Host);
  REMOTE(RPC_AuthorizationRequestResult, Host, Everyone);
  REMOTE(RPC_RequestRelease, Holder, Host);
}

void AuthorityHandler::RequestAuthority(Callback<void()> onAuthorized, Callback<void()> onUnauthorized) {
  if (!IsSpawned()) return onUnauthorized();
  _onAuthorized = onAuthorized;
  _onUnauthorized = onUnauthorized;
  RPC_RequestAuthority();
}

void AuthorityHandler::RPC_RequestAuthority() {
  REMOTE_CALL(RPC_RequestAuthority);
  const bool isFree = !Runner()->IsActive(InputAuthority());
  if (isFree) SetAuthority(RemoteSender());
  RPC_AuthorizationRequestResult(RemoteSender(), isFree);
}

void AuthorityHandler::RPC_AuthorizationRequestResult(PlayerRef requestingPlayer, bool authorized) {
  REMOTE_CALL(RPC_AuthorizationRequestResult, requestingPlayer, authorized);
  if (requestingPlayer != Runner()->LocalPlayer()) return;
  const Callback<void()> answer = authorized ? _onAuthorized : _onUnauthorized;
  ResetCallbacks();
  answer();
}

void AuthorityHandler::SetAuthority(PlayerRef requestingPlayer) {
  if (IsSpawned()) Network()->AssignInputAuthority(requestingPlayer);
}

void AuthorityHandler::RequestReleaseAuthority() {
  if (HasInputAuthority()) RPC_RequestRelease();
}

void AuthorityHandler::RPC_RequestRelease() {
  REMOTE_CALL(RPC_RequestRelease);
  SetAuthority({});
}

}  // namespace gearlock
