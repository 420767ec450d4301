#include "game/gameplay/grab/GrabInteractible.h"

#include <limits>

#include "engine/net/Describe.h"
#include "game/character/CharacterView.h"
#include "game/core/events/GameEvent.h"
#include "game/gameplay/grab/HeroReach.h"
#include "game/gameplay/grab/IRepairable.h"
#include "game/replication/AuthorityHandler.h"
#include "game/session/Role.h"

namespace gearlock {

DESCRIBE(GrabInteractible) {
  FIELDS(_onStartHighlight, _onStopHighlight, _onStartHighlightWithTransform, _onStopHighlightWithTransform,
         _onHighlightColor, _onHighlightedEvent, _authorityHandler, interactionType, _priority, _middle);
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
  TellWhoSees();
  if (_observingActor.Count() > 1) return;
  _onStartHighlight();
  RaiseIfSet(_onHighlightedEvent);
}

void GrabInteractible::RemoveObserver(Ref<SceneObject> seeingGameObject) {
  _observingActor.RemoveWhere(
      [&](const Ref<SceneObject>& observer) { return !observer || observer == seeingGameObject; });
  _onStopHighlightWithTransform(seeingGameObject);
  if (_observingActor.IsEmpty())
    _onStopHighlight();
  else
    TellWhoSees();
}

Ref<SceneObject> GrabInteractible::FirstToSee() const {
  Ref<SceneObject> first;
  int lowest = std::numeric_limits<int>::max();
  for (const Ref<SceneObject>& observer : _observingActor) {
    const Ref<CharacterView> hero = observer ? observer->FindBelow<CharacterView>(true) : nullptr;
    const int number = hero ? hero->PlayerNumber() : 0;
    if (number < std::exchange(lowest, std::min(lowest, number))) first = observer;
  }
  return first;
}

void GrabInteractible::TellWhoSees() {
  if (const Ref<CharacterView> hero = FirstToSee()->FindBelow<CharacterView>(true))
    _onHighlightColor(hero->CharacterColor());
}

bool GrabInteractible::NeedsRing(const Ref<SceneObject>& observer) const {
  return _onHighlightColor.Wired().Count() == 0 && FirstToSee() == observer;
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
