#include "game/character/CharacterController.h"

#include "engine/net/NetworkAnimator.h"
#include "game/character/CharacterView.h"
#include "game/core/events/TypedEvents.h"
#include "game/data/registry/GameplayExtension.h"
#include "game/data/registry/PlayerDataVariable.h"
#include "game/data/registry/VariableGetter.h"
#include "game/gameplay/grab/GrabInteractible.h"
#include "game/gameplay/grid/GrabableIndicator.h"
#include "game/gameplay/grid/ItemGridPositionManager.h"
#include "game/replication/CharacterPosSynch.h"
#include "game/session/Role.h"
#include "game/session/matchmaking/Matchmaker.h"
#include "game/session/spawn/ParentNetworkedObject.h"
#include "game/stage/PlayerSpawner.h"

namespace gearlock {

DESCRIBE(CharacterController) {
  FIELDS(charViewTemplate, _characterPosSynch, _networkAnimator, _parentGrabNetworked);
  REQUIRED(_characterPosSynch);
  OPERATIONS(InitiatePosition, AnimateIntro);
}

void CharacterController::InitPlayerCharacter(Ref<PlayerDataVariable> newPlayerData,
                                              Ref<GrabableIndicator> assignedIndicator, bool inputenabled) {
  _playerData = newPlayerData;
  _characterView = Copy(charViewTemplate, {.parent = &GetObject()});
  _characterView->InitCharacterView(newPlayerData, assignedIndicator, this);

  ItemGrabber& hands = *_characterView->itemGrabber();
  hands.OnHoldItem = Callback<void(bool)>(this, &Self::HoldItem);
  hands.OnThrowAim = Callback<void(bool)>(this, &Self::ThrowAim);
  hands.characterController = this;
  hands.SetIndicator(false);
  _characterView->SetActive(false);

  _seeItemEvent = GameplayExtension::GetPlayerSeenItemTrigger(newPlayerData->id());
  _holdItemEvent = GameplayExtension::GetPlayerHoldItemTrigger(newPlayerData->id());
  _throwAimTrigger = GameplayExtension::GetPlayerThrowAimTrigger(newPlayerData->id());
  _characterView->SetEnabledInput = inputenabled;
  if (Role::IsConnected() && _parentGrabNetworked) _parentGrabNetworked->SetObservedTransform(hands.itemCarrySlot);
}

void CharacterController::InitCharacterSynch() {
  _characterPosSynch->SetSynch(_characterView, _characterView->CharacterActionController_);
}

void CharacterController::InitiatePosition() {
  if (!_characterView) return;
  // Peers don't agree on player numbers, but they do on the order of joining.
  const int seat = Role::IsConnected() ? Matchmaker::Instance->Runner()->ActivePlayers().IndexOf(InputAuthority()) + 1
                                       : _playerData->id();
  if (const Ref<PlayerSpawner> spawner = PlayerSpawner::GetSpawner(seat))
    _characterView->InitialWarp(spawner->Position());
  else if (Vector3 place; _characterView->IsOwnedHere() &&  // the other copies are told the owner's pick
                          ItemGridPositionManager::GetRandomEmptyTilePosition(place, {.allowOnGrabable = true}))
    _characterView->InitialWarp(place);
}

void CharacterController::AnimateIntro() {
  if (!_characterView) return;
  _characterView->SetActive(true);
  RaiseIfSet(VariableGetter::GetPlayerSpawnTrigger());
  _characterView->TransitionFSM("Spawn");
}

void CharacterController::OnUpdate() {
  if (!_characterView) return;
  CheckGrabable();
  _characterView->ManageShowInfo();
}

void CharacterController::OnDisabled() {
  if (_seenItem) _seenItem->RemoveObserver(&GetObject());
  _seenItem = {};
}

void CharacterController::CheckGrabable() {
  const bool looks = _characterView->GetObject().IsActiveSelf() && !_characterView->IsHoldingItem();
  const Ref<GrabInteractible> nearest = looks ? _characterView->GetNearestGrabable() : nullptr;
  if (nearest ? nearest != _seenItem : _seesItem) See(nearest);
  const Ref<GrabableIndicator> mark = _characterView->itemGrabber()->indicator;
  if (nearest && mark) mark->WorldParent()->SetPosition(nearest->Position());  // it may fly
}

void CharacterController::See(const Ref<GrabInteractible>& thing) {
  if (_seenItem) _seenItem->RemoveObserver(&GetObject());
  _seenItem = thing;
  _seesItem = static_cast<bool>(thing);
  ItemGrabber& hands = *_characterView->itemGrabber();
  hands.SetIndicator(_seesItem);
  if (thing) thing->AddObserver(&GetObject());
  RaiseIfSet(_seeItemEvent, _seesItem);
}

void CharacterController::HoldItem(bool isHolding) { RaiseIfSet(_holdItemEvent, isHolding); }
void CharacterController::ThrowAim(bool isAiming) { RaiseIfSet(_throwAimTrigger, isAiming); }

}  // namespace gearlock
