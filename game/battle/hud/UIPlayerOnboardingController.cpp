#include "game/battle/hud/UIPlayerOnboardingController.h"

#include "engine/input/Input.h"
#include "engine/object/Describe.h"
#include "game/character/CharacterController.h"
#include "game/character/CharacterView.h"
#include "game/character/combat/BlowMark.h"
#include "game/core/events/TypedEvents.h"
#include "game/data/registry/GameCharacterVariable.h"
#include "game/data/registry/GameplayExtension.h"
#include "game/data/registry/VariableGetter.h"
#include "game/gameplay/grab/GrabableComponent.h"
#include "game/gameplay/grid/GridVisualTester.h"
#include "game/tank/belts/ConnectibleSet.h"

namespace gearlock {

DESCRIBE(UIPlayerOnboardingController) {
  FIELDS(_attackOn, _grabDropOn, _rotateOn, _throwOn, _moveOn, _debuffActionOn);
  OPERATIONS(Activate, Deactivate, Refresh, TurnOffAllButton, AttackOn, GrapDropOn, RotateOn, ThrowOn, MoveOn,
             DebuffActionOn, PlayerSeeItemHander, PlayerSeeDebuffHander, PlayerHoldItemHandler, PlayerAimThrowHandler,
             PlayerIdleHandle);
}

template <class Channel, class Value>
void UIPlayerOnboardingController::Follow(const Ref<Channel>& channel, void (Self::*note)(Value)) {
  channel->RegisterOnRaise(Callback<void(Value)>(this, [this, note](Value value) {
    (this->*note)(value);
    Refresh();
  }));
}

void UIPlayerOnboardingController::Init(int playerID) {
  if (_initModel) return;
  _initModel = Make<UIPlayerOnboardingModel>(playerID);
  Follow(GameplayExtension::GetPlayerHoldItemTrigger(playerID), &Self::PlayerHoldItemHandler);
  Follow(GameplayExtension::GetPlayerThrowAimTrigger(playerID), &Self::PlayerAimThrowHandler);
  Follow(GameplayExtension::GetPlayerSeenItemTrigger(playerID), &Self::PlayerSeeItemHander);
  Follow(GameplayExtension::GetPlayerSeenDebuffTrigger(playerID), &Self::PlayerSeeDebuffHander);
  Follow(GameplayExtension::GetPlayerIdleTrigger(playerID), &Self::PlayerIdleHandle);
  CreateView();  // now, behind the curtain: in the frame of the first report it would be felt
}

void UIPlayerOnboardingController::CreateView() {
  const auto original = AssetStore::Load<UIPlayerOnboardingView>("Tutorial/Prefab_Char_Onboarding_View");
  if (_view || !_initModel || !original) return;
  _view = Copy(original, {.parent = &GetObject()});
  _view->Bind(_initModel);
}

void UIPlayerOnboardingController::Activate() {
  CreateView();
  if (_view) _view->Activate();
}

void UIPlayerOnboardingController::Deactivate() {
  if (_view) _view->Deactivate();
}

void UIPlayerOnboardingController::Refresh() {
  if (!_view) CreateView();
  UpdateState();
}

namespace {

/// A tap does nothing to a belt of a running line.
bool SeesLockedBelt(const Ref<CharacterView>& hero) {
  const Ref<GrabInteractible> seen = hero && hero->controller_ ? hero->controller_->SeenItem() : nullptr;
  return seen && CharacterHands::IsInRunningLine(*seen);
}

/// In the hands, or, while they are empty, a belt anywhere: a raid has none.
bool HasThingToTurn(const Ref<CharacterView>& hero, bool isHolding) {
  if (!isHolding) return !ConnectibleSet::ActiveSet()->Items().IsEmpty();
  const Ref<GrabableComponent> held = hero ? hero->itemGrabber()->HeldItem() : nullptr;
  return held && held->IsTurnable();
}

}  // namespace

void UIPlayerOnboardingController::OnUpdate() {
  constexpr int kFramesBetweenLooks = 4;  // and no two players look in the same one
  if (!_initModel || (Time::FrameCount() + _initModel->playerId()) % kFramesBetweenLooks != 0) return;
  const Ref<CharacterView> hero = VariableGetter::GetPlayer(_initModel->playerId())->Value;
  const Ref<BlowMark> mark = hero && !_playerHoldItem ? hero->FindBelow<BlowMark>() : nullptr;
  const bool sees = mark && mark->Target();
  if (std::exchange(_seesTarget, sees) != sees) AttackOn(sees);
  if (_playerIdle && _view && _view->HasNoPlace()) _hasRoomForAll = false;
  UpdateState();
}

void UIPlayerOnboardingController::UpdateState() {
  if (!_view) return;
  // Those who play on other devices see their own prompts, and whoever has gone without a controller needs none.
  const Ref<CharacterView> hero = VariableGetter::GetPlayer(_initModel->playerId())->Value;
  const InputPlayer* player = Input::Current().GetPlayer(_initModel->playerId() - 1);
  const bool isPlaying = player && !player->Controllers().IsEmpty() && (!hero || hero->IsOwnedHere());
  OnboardingPrompts prompts = isPlaying ? ChoosePrompts() : OnboardingPrompts();
  if (!_playerIdle && SeesLockedBelt(hero)) prompts.grab = prompts.emptyFaceButtons = false;
  if (prompts.rotate) prompts.rotate = HasThingToTurn(hero, _playerHoldItem);
  if (prompts.drop && hero && hero->itemGrabber()->Cursor()) prompts.drop = !hero->itemGrabber()->Cursor()->IsRefused();
  if (prompts != _shown) _view->Show(_shown = prompts);
}

OnboardingPrompts UIPlayerOnboardingController::ChoosePrompts() const {
  if (_playerHoldItem && _playerThrowAim)
    return {.rotate = _rotateOn, .throwConfirmAndCancel = _throwOn, .emptyFaceButtons = _rotateOn || _throwOn};
  if (_playerThrowAim) return {.pointConfirmAndCancel = true};
  if (_playerHoldItem)
    return {.drop = _grabDropOn,
            .rotate = _rotateOn,
            .throwing = _throwOn,
            .move = _moveOn,
            .emptyFaceButtons = _grabDropOn || _rotateOn || _throwOn};
  const bool canGrab = _playerSeeItem && _grabDropOn;
  if (_debuffActionOn && !_seenDebuffId.empty() && !_attackOn) return {.debuffId = _seenDebuffId};
  const bool showsAll = _playerIdle && _hasRoomForAll;
  return {.attack = _attackOn || showsAll,
          .grab = canGrab || showsAll,
          .rotate = showsAll,
          .throwing = showsAll,
          .move = _moveOn || showsAll,
          .emptyFaceButtons = canGrab};
}

}  // namespace gearlock
