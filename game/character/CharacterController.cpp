#include "game/character/CharacterController.h"

#include "engine/net/NetworkAnimator.h"
#include "game/character/CharacterView.h"
#include "game/character/GrabChoice.h"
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
#include "game/tank/scrap/ProjectileScrapController.h"
#include "game/tank/scrap/ScrapAbsorber.h"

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
                          ItemGridPositionManager::GetRandomEmptyTilePosition(place, false, false, true))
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
  const Vector3 place = _characterView->Position();
  _step = (place - std::exchange(_stand, place)).XZ();
  const Vector2 before = std::exchange(_facing, _characterView->direction);
  _hasTurned = _facing != before;
  _standsStill = _step.Length() < kStep && !_hasTurned;
  NoteWhereTo(before);
  _hasLostItem &= _standsStill;
  if (!_standsStill || _characterView->IsPlayerInputMovement()) _movedAt = Time::NowExact();
  if (Coasts() && !_characterView->IsPlayerInputMovement()) _coastedAt = Time::NowExact();
  if (HasSettled()) {
    _leftItem = {};
    _leftPlace.reset();
  }
  const bool looks = _characterView->GetObject().IsActiveSelf() && !_characterView->IsHoldingItem() &&
                     !_characterView->IsInState("Channeling");
  Ref<GrabInteractible> nearest;
  if (looks)
    nearest = _characterView->IsOwnedHere() ? _characterView->GetNearestGrabable()
                                            : _characterView->characterPosSynch->Marked();
  if (nearest ? nearest != _seenItem : _seesItem) See(nearest);
  const Ref<GrabableIndicator> mark = _characterView->itemGrabber()->indicator;
  if (!nearest || !mark) return;
  mark->WorldParent()->SetPosition(nearest->PlaceOfMark());  // it may fly
  mark->ShowRing(nearest->NeedsRing(&GetObject()));
  const Ref<ProjectileScrapController> piece = nearest->Find<ProjectileScrapController>();
  mark->ShowThrough(piece ? piece->Picture() : nullptr);
  mark->ShowHold(CharacterHands::IsInRunningLine(*nearest), _characterView->Hands().Looseness());
}

void CharacterController::NoteWhereTo(const Vector2& before) {
  constexpr float kSixthOfATurn = 0.5f, kAhead = 0.8f;  // cosines
  const bool wasSteered = std::exchange(_isSteered, _characterView->IsPlayerInputMovement());
  const Vector2 facing = _facing.Normalized();
  if (!_isSteered || (wasSteered && Dot(before.Normalized(), facing) > kSixthOfATurn)) return;
  _setOffAt = Time::NowExact();
  const Vector2 way = _seenItem ? (_seenItem->Position() - _characterView->Position()).XZ() : Vector2();
  _leftItem = Dot(way, facing) < kAhead * way.Length() ? _seenItem : nullptr;
  _leftPlace = _characterView->Position();
}

bool CharacterController::HasLeft(const GrabInteractible& thing) const {
  constexpr float kStoodOn = 1.2f, kMemory = 1.5f;           // units, seconds
  if (Time::NowExact() - _setOffAt > kMemory) return false;  // they may have come back in a curve
  return &thing == _leftItem || (_leftPlace && Distance(thing.Position(), *_leftPlace) < kStoodOn);
}

Ref<GrabInteractible> CharacterController::MeantItem() const {
  constexpr float kReaction = 0.25f;  // seconds
  // Something has pushed it aside, or a mate was quicker: nobody could have noticed yet.
  if (_hasLostItem && _formerlySeen && Time::NowExact() - _seenSince < kReaction) return _formerlySeen;
  // Nor has anybody who only comes to a stop asked for a mark at their side.
  constexpr float kSight = 0.15f;
  const bool isNew = _hasChangedUnasked ? Time::NowExact() - _seenSince < kSight : _seenSince == Time::NowExact();
  if (isNew && !_formerlySeen) return nullptr;
  const CharacterHands& hands = _characterView->Hands();
  const bool isStillMeant = _hasTurned ? hands.IsInReach(_formerlySeen) : hands.CanStillTake(_formerlySeen);
  return isNew && isStillMeant ? _formerlySeen : _seenItem;
}

void CharacterController::See(const Ref<GrabInteractible>& thing) {
  constexpr float kStop = 0.05f;  // seconds
  _formerlySeen = _seenItem;
  _seenSince = Time::NowExact();
  // Who steps up to something expects it to be marked there.
  const Vector2 way = thing ? (thing->Position() - _characterView->Position()).XZ().Normalized() : Vector2();
  _hasChangedUnasked = Time::NowExact() - _coastedAt < kStop && Dot(way, _facing.Normalized()) < kStraight &&
                       _formerlySeen && !ScrapAbsorber::IsUseless(*_formerlySeen);
  _hasLostItem = HasSettled() && _formerlySeen && !ScrapAbsorber::IsUseless(*_formerlySeen) &&
                 !_characterView->Hands().CouldTake(_formerlySeen);
  if (_seenItem) _seenItem->RemoveObserver(&GetObject());
  _seenItem = thing;
  _seesItem = static_cast<bool>(thing);
  ItemGrabber& hands = *_characterView->itemGrabber();
  hands.SetIndicator(_seesItem);
  if (hands.indicator) hands.indicator->ShowPlayer(_characterView->PlayerNumber(), _characterView->CharacterColor());
  if (thing) thing->AddObserver(&GetObject());
  RaiseIfSet(_seeItemEvent, _seesItem);
}

void CharacterController::HoldItem(bool isHolding) { RaiseIfSet(_holdItemEvent, isHolding); }
void CharacterController::ThrowAim(bool isAiming) { RaiseIfSet(_throwAimTrigger, isAiming); }

}  // namespace gearlock
