#include "game/battle/hud/UIPlayerOnboardingController.h"

#include "engine/input/Input.h"
#include "engine/object/Describe.h"
#include "game/character/CharacterView.h"
#include "game/core/events/TypedEvents.h"
#include "game/core/input/InputController.h"
#include "game/core/observable/Variables.h"
#include "game/data/registry/GameCharacterVariable.h"
#include "game/data/registry/GameplayExtension.h"
#include "game/data/registry/PauseExtension.h"
#include "game/data/registry/VariableGetter.h"

namespace gearlock {

DESCRIBE(UIPlayerOnboardingController) {
  FIELDS(_attackOn, _grabDropOn, _rotateOn, _throwOn, _moveOn, _debuffActionOn);
  OPERATIONS(Activate, Deactivate, Refresh, TurnOffAllButton, AttackOn, GrapDropOn, RotateOn, ThrowOn, MoveOn,
             DebuffActionOn, PlayerSeeItemHander, PlayerSeeDebuffHander, PlayerHoldItemHandler, PlayerAimThrowHandler,
             PlayerIdleHandle);
}

template <class Channel, class Value>
void UIPlayerOnboardingController::UpdateOn(const Ref<Channel>& channel, void (Self::*note)(Value)) {
  channel->RegisterOnRaise(Callback<void(Value)>(this, [this, note](Value value) {
    (this->*note)(value);
    UpdateState();
  }));
}

void UIPlayerOnboardingController::Init(int playerID) {
  if (_initModel) return;
  _initModel = Make<UIPlayerOnboardingModel>(playerID);
  UpdateOn(GameplayExtension::GetPlayerHoldItemTrigger(playerID), &Self::PlayerHoldItemHandler);
  UpdateOn(GameplayExtension::GetPlayerThrowAimTrigger(playerID), &Self::PlayerAimThrowHandler);
  UpdateOn(GameplayExtension::GetPlayerSeenItemTrigger(playerID), &Self::PlayerSeeItemHander);
  UpdateOn(GameplayExtension::GetPlayerSeenDebuffTrigger(playerID), &Self::PlayerSeeDebuffHander);
  UpdateOn(GameplayExtension::GetPlayerIdleTrigger(playerID), &Self::OnIdleReported);
  // A hero who has lost the controller stands still, and nothing else is reported.
  if (const auto isMissing = PauseExtension::GetIsControllerDisconnectedVariable())
    Follow(isMissing->OnValueChange(), {this, &Self::UpdateState});

  // Behind the curtain: in the frame of the first report it would be felt.
  ASSET(UIPlayerOnboardingView, Template, "/Tutorial/Prefab_Char_Onboarding_View");
  const Ref<UIPlayerOnboardingView> original = Template();
  if (!original) return;
  _view = Copy(original, {.parent = &GetObject(), .active = false});
  _view->Bind(_initModel);
}

void UIPlayerOnboardingController::OnIdleReported(bool isIdle) {
  PlayerIdleHandle(isIdle);
  CreateView();
}

void UIPlayerOnboardingController::CreateView() {
  if (_view && !std::exchange(_hasAppeared, true)) _view->Activate();
}

void UIPlayerOnboardingController::Activate() {
  CreateView();
  if (_view) _view->Activate();
}

void UIPlayerOnboardingController::Deactivate() {
  if (_view) _view->Deactivate();
}

void UIPlayerOnboardingController::Refresh() {
  CreateView();
  UpdateState();
}

void UIPlayerOnboardingController::UpdateState() {
  if (!_view) return;
  // Those who play on other devices see their own prompts, and whoever has gone without a controller needs none.
  const Ref<CharacterView> hero = VariableGetter::GetPlayer(_initModel->playerId())->Value;
  const InputPlayer* player = Input::Current().GetPlayer(_initModel->playerId() - 1);
  const bool isPlaying = player && !player->Controllers().IsEmpty() && (!hero || hero->IsOwnedHere());
  // The touch pad shows the two buttons of an aim only for a throw.
  const bool pointsByTouch =
      hero && _playerThrowAim && !_playerHoldItem && hero->inputController()->IsUsingVirtualController();
  const OnboardingPrompts prompts = isPlaying && !pointsByTouch ? ChoosePrompts() : OnboardingPrompts();
  if (prompts != _shown) _view->Show(_shown = prompts);
}

OnboardingPrompts UIPlayerOnboardingController::ChoosePrompts() const {
  if (_playerThrowAim)  // with empty hands they point
    return {.rotate = _playerHoldItem && _rotateOn,
            .throwConfirmAndCancel = _throwOn,
            .emptyFaceButtons = _rotateOn || _throwOn};
  if (_playerHoldItem)
    return {.drop = _grabDropOn,
            .rotate = _rotateOn,
            .throwing = _throwOn,
            .move = _moveOn,
            .emptyFaceButtons = _grabDropOn || _rotateOn || _throwOn};
  const bool canGrab = _playerSeeItem && _grabDropOn;
  const std::string debuffId = _debuffActionOn ? _seenDebuffId : "";
  return {.attack = _attackOn || _playerIdle,
          .grab = canGrab || _playerIdle,
          .rotate = _playerIdle,
          .throwing = _playerIdle,
          .move = _moveOn || _playerIdle,
          .emptyFaceButtons = canGrab || !debuffId.empty(),
          .debuffId = debuffId};
}

}  // namespace gearlock
