/*
 * Lets players ask the host for input authority over an object and give it back. A request travels
 * to the host, which decides and assigns, and the result goes to everyone; the player it names
 * then runs one of the two stored callbacks. Release takes the same route but ends in a log line.
 */
#include "game/replication/AuthorityHandler.h"

#include "engine/net/Describe.h"
#include "engine/net/NetworkRunner.h"
#include "game/gameplay/grab/HeroReach.h"

namespace gearlock {

DESCRIBE(AuthorityHandler) {
  REMOTE(RPC_RequestAuthority, Anyone, Host);
  REMOTE(RPC_AuthorizationRequestResult, Host, Everyone);
  REMOTE(RPC_RequestRelease, Anyone, Host);
  REMOTE(RPC_ReleaseResponse, Host, Everyone);
}

void AuthorityHandler::OnSpawned() { Logger::Log("Authority Handler is spawned for " + Name()); }

void AuthorityHandler::Log(const std::string& text) const { Logger::Log("[" + Name() + "] " + text); }

void AuthorityHandler::RequestAuthority(Callback<void()> onAuthorized, Callback<void()> onUnauthorized) {
  // Before spawning, the refusal comes at once and no remote call is made.
  if (!IsSpawned()) return onUnauthorized();
  // There is room for one pair: a second request before the answer replaces the callbacks of the
  // first.
  _onAuthorized = onAuthorized;
  _onUnauthorized = onUnauthorized;
  if (!HasStateAuthority()) Log("Client requesting authority from host");
  RPC_RequestAuthority();
}

void AuthorityHandler::RPC_RequestAuthority() {
  REMOTE_CALL(RPC_RequestAuthority);
  Log("Host received authority request from player " + RemoteSender().ToText());
  HandleAuthorityRequest(RemoteSender());
}

void AuthorityHandler::HandleAuthorityRequest(PlayerRef requestingPlayer) {
  // Free means that the holder isn't an active player, so an object whose holder has left can be
  // taken again. A holder who is still active blocks requests, even their own.
  const bool isFree = !Runner()->IsActive(InputAuthority());
  const bool isGranted = isFree && MayReach(requestingPlayer, Position());
  if (isGranted) {
    Log("Host granting input authority to player " + requestingPlayer.ToText());
    SetAuthority(requestingPlayer);
  } else if (isFree) {
    Log("Denying player " + requestingPlayer.ToText() + ", whose hero is elsewhere");
  } else {
    Log("Object already owned by " + InputAuthority().ToText() + ", denying request from " + requestingPlayer.ToText());
  }
  // Sent on refusal too, since the requester waits for one of the callbacks.
  RPC_AuthorizationRequestResult(requestingPlayer, isGranted);
}

void AuthorityHandler::RPC_AuthorizationRequestResult(PlayerRef requestingPlayer, bool authorized) {
  REMOTE_CALL(RPC_AuthorizationRequestResult, requestingPlayer, authorized);
  // Everyone receives the result, but the callbacks belong to the one who asked.
  if (requestingPlayer != Runner()->LocalPlayer()) return;
  Log(fmt::format("Received authority result: {} for {}", authorized, requestingPlayer.id));
  const Callback<void()> answer = authorized ? _onAuthorized : _onUnauthorized;
  // Cleared before the call, on a copy: the answer may request authority again, and clearing
  // afterwards would wipe its new callbacks.
  ResetCallbacks();
  answer();
}

void AuthorityHandler::SetAuthority(PlayerRef requestingPlayer) {
  if (IsSpawned()) Network()->AssignInputAuthority(requestingPlayer);
}

void AuthorityHandler::RequestReleaseAuthority() {
  // Spares a pointless call. The host still compares the sender with the holder itself.
  if (HasInputAuthority()) RPC_RequestRelease();
}

void AuthorityHandler::RPC_RequestRelease() {
  REMOTE_CALL(RPC_RequestRelease);
  HandleReleaseAuthority(RemoteSender());
}

void AuthorityHandler::HandleReleaseAuthority(PlayerRef requester) {
  // Kept in a variable because SetAuthority below changes the holder, and the response still needs
  // the earlier answer.
  const bool isHolder = requester == InputAuthority();
  if (isHolder) {
    Log("Releasing authority for player " + requester.ToText());
    // An empty PlayerRef leaves the object without a holder.
    SetAuthority({});
  } else {
    Log("Player " + requester.ToText() + " cannot release authority they don't have");
  }
  RPC_ReleaseResponse(isHolder);
}

/// The change of authority itself has arrived before this.
void AuthorityHandler::RPC_ReleaseResponse(bool authorized) {
  REMOTE_CALL(RPC_ReleaseResponse, authorized);
  if (authorized) Log("authority is released");
}

}  // namespace gearlock
