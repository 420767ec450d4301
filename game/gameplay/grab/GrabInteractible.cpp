#include "game/gameplay/grab/GrabInteractible.h"

#include "engine/net/Describe.h"
#include "game/core/events/GameEvent.h"
#include "game/gameplay/grab/HeroReach.h"
#include "game/gameplay/grab/IRepairable.h"
#include "game/replication/AuthorityHandler.h"
#include "game/session/Role.h"

namespace gearlock {

DESCRIBE(GrabInteractible) {
  FIELDS(_onStartHighlight, _onStopHighlight, _onStartHighlightWithTransform, _onStopHighlightWithTransform,
         _onHighlightedEvent, _authorityHandler, interactionType, _priority);
  REPLICATED(isWaitingForAuthority);
  REMOTE(RPC_FinishHazard, Anyone, Host);
}

void GrabInteractible::OnSpawned() {
  if (!_authorityHandler) _authorityHandler = Find<AuthorityHandler>();
}

void GrabInteractible::AddObserver(Ref<SceneObject> seeingGameObject) {
  _observingActor.Remove(nullptr);  // a player who has left
  if (_observingActor.Contains(seeingGameObject)) return;
  _observingActor.Add(seeingGameObject);
  _onStartHighlightWithTransform(seeingGameObject);
  if (_observingActor.Count() > 1) return;
  _onStartHighlight();
  RaiseIfSet(_onHighlightedEvent);
}

void GrabInteractible::RemoveObserver(Ref<SceneObject> seeingGameObject) {
  _observingActor.RemoveWhere(
      [&](const Ref<SceneObject>& observer) { return !observer || observer == seeingGameObject; });
  _onStopHighlightWithTransform(seeingGameObject);
  if (_observingActor.IsEmpty()) _onStopHighlight();
}

void GrabInteractible::RequestAuthorityToGrab(Callback<void()> onAuthorized, Callback<void()> onUnauthorized) {
  if (!_authorityHandler || !Role::IsConnected()) {
    Logger::Log("Request Grab authorized");
    return onAuthorized();
  }
  if (!IsSpawned() || isInteracted || isWaitingForAuthority) {
    Logger::Log("Request Grab unauthorized");
    return onUnauthorized();
  }
  isWaitingForAuthority = true;
  auto endingTheWait = [this](Callback<void()> answer) {
    return Callback<void()>(this, [this, answer] {
      isWaitingForAuthority = false;
      answer();
    });
  };
  _authorityHandler->RequestAuthority(endingTheWait(onAuthorized), endingTheWait(onUnauthorized));
}

void GrabInteractible::RPC_FinishHazard() {
  REMOTE_CALL(RPC_FinishHazard);
  if (!IsActiveAndEnabled() || !MayReach(RemoteSender(), Position())) return;
  for (const Ref<IRepairable>& repairable : GetObject().FindAll<IRepairable>())
    if (repairable) repairable->FinishRepair();
}

}  // namespace gearlock
