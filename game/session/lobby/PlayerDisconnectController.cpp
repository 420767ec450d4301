#include "game/session/lobby/PlayerDisconnectController.h"

#include "engine/input/Input.h"
#include "engine/object/Describe.h"
#include "engine/ui/Label.h"
#include "engine/ui/Rectangle.h"
#include "game/core/observable/Variables.h"
#include "game/core/util/Singleton.h"
#include "game/data/registry/PauseExtension.h"
#include "game/data/registry/PlayerDataVariable.h"
#include "game/presentation/text/GameTextLektReplacer.h"
#include "game/presentation/text/GameTextManager.h"
#include "game/presentation/widgets/UIStaticFunction.h"
#include "game/session/Role.h"
#include "game/session/lobby/PlayerJoinModel.h"

namespace gearlock {

static BoolVariable& IsControllerMissing() { return *PauseExtension::GetIsControllerDisconnectedVariable(); }

DESCRIBE(PlayerDisconnectView) {
  FIELDS(_notificationText, _helpText, _goOn);
  REQUIRED(_notificationText, _helpText, _goOn);
}

void PlayerDisconnectView::OnEnabled() { _shownAt = Time::UnscaledNow(); }

void PlayerDisconnectView::Invalidate() {
  // In a room this device's only player is its first, whichever number their card shows.
  const char* textId = Role::IsConnected() ? "playerdisconnected-you" : "playerdisconnected-who";
  if (Model() && !Model()->DisconnectedPlayerID().IsEmpty())
    _notificationText->SetText(
        FormatPattern(GameTextManager::GetText(textId), Model()->DisconnectedPlayerID().First() + 1));
  const bool offersKeyboard = !Model() || Model()->IsFree(*Input::Current().Keyboard());
  _helpText->SetText(offersKeyboard ? "playerdisconnected-how" : "playerdisconnected-howGamepad");
  BaseView::Invalidate();
}

/// No screen listens to pointers meanwhile.
static bool IsPressed(const Rectangle& button) {
  const Input& input = Input::Current();
  const auto isOn = [&](const Vector2& point) { return button.LocalRect().Contains(button.ScreenToLocal(point)); };
  const auto presses = [&](const Touch& touch) { return touch.phase == TouchPhase::Began && isOn(touch.position); };
  return input.Touches().Any(presses) || (input.GetMouseButtonDown(0) && isOn(input.MousePosition()));
}

void PlayerDisconnectView::OnUpdate() {
  if (!Model() || Model()->DisconnectedPlayerID().IsEmpty()) return;
  const List<int>& lost = Model()->DisconnectedPlayerID();
  if (!PlayerJoinModel::GetPlayer(lost.First()).IsPlaying())
    return _onPlayerContinue();  // the crew has come home meanwhile
  // At first people still press what they were pressing in the battle.
  constexpr float kSurprise = 0.7f;  // seconds
  if (Time::UnscaledNow() - _shownAt < kSurprise) return;
  const int missing = lost.Count();
  Controller* const keyboard = Input::Current().Keyboard();
  Controller* goesOnWith = IsPressed(*_goOn) ? keyboard : nullptr;
  for (InputPlayer* player : Input::Current().Everybody()) {
    Controller* const pressed = player->LastActiveController();  // none, when another has just taken what they shared
    if (pressed && player->TakePress("UISubmit")) _onPlayerRejoin(pressed);
    if (player->TakePress("UICancel")) goesOnWith = pressed;
  }
  if (goesOnWith) Model()->IsNobodyLeft() && goesOnWith == keyboard ? _onPlayerRejoin(keyboard) : _onPlayerContinue();
  if (lost.Count() < missing) UIStaticFunction::OnButtonConfirm();
}

DESCRIBE(PlayerDisconnectController) {
  FIELDS(_view, mobileCustomGUID);
  OPERATIONS(CheckIsAnyPlayerLostController, Dismiss);
}

void PlayerDisconnectController::OnWake() {
  if (!ClaimInstance(Instance, this)) return;
  KeepAcrossLoadsIfRoot(GetObject());
  IsControllerMissing().SetValue(false);
  if (!_view) return;
  _view->_onPlayerRejoin = {this, &Self::OnPlayerTryRejoin};
  _view->_onPlayerContinue = {this, &Self::OnPlayerContinue};
  _view->Bind(_model);
  _view->Deactivate();
}

void PlayerDisconnectController::OnEnabled() {
  WhileEnabled(Input::Current().OnControllerConnected,
               [this](const ControllerNotice& notice) { _model->GiveNew(*notice.controller); });
  WhileEnabled(Input::Current().OnControllerDisconnected, {this, &Self::OnControllerDisconnected});
}

/// After all others, who may have a better use for a press.
void PlayerDisconnectController::OnLateUpdate() {
  if (IsControllerMissing().Value() || !_view) return;
  if (_model->AskWhoTries())
    StartNotificationView();
  else
    _model->LookAtHands();
}

// Losing.

void PlayerDisconnectController::OnControllerDisconnected(const ControllerNotice& notice) {
  InputPlayer* const player = notice.player;
  // A gamepad that lies around falls asleep without disturbing anybody.
  if (!player->IsPlaying() || !_model->IsInHands(*notice.controller)) return;
  // A screen serves one player: on a laptop with a touch screen, two heroes would walk under the same finger.
  Controller* const touch = FindTouchController();
  const InputPlayer* const toucher = Input::Current().HolderOf(touch);
  if (touch && (toucher == player || !toucher->IsPlaying())) {
    touch->StandIn();
    return player->AddController(touch);
  }
  _model->AddDisconnectedPlayer(player->Id());
  StartNotificationView();
}

Controller* PlayerDisconnectController::FindTouchController() const {
  Controller* found = nullptr;
  for (Controller* controller : Input::Current().Controllers(ControllerType::Custom))
    if (controller->HardwareTypeId() == mobileCustomGUID) found = controller;
  return found;
}

void PlayerDisconnectController::CheckIsAnyPlayerLostController() {
  if (_model->AskForThoseWithNothing()) StartNotificationView();
}

void PlayerDisconnectController::StartNotificationView() {
  if (!_view) return;  // nobody could answer
  _resumeGameCoroutine.Stop();
  if (!IsControllerMissing().Value()) {
    IsControllerMissing().SetValue(true);
    _asking.Set(&Input::Current(), &Input::hearsFreeGamepads, true);
    _asking.AtEnd([] { IsControllerMissing().SetValue(false); });
  }
  _view->Activate();
}

// Coming back.

void PlayerDisconnectController::OnPlayerTryRejoin(Controller* pressed) {
  _model->AssignPlayerNewControl(*pressed);
  GoOnIfAllAreBack();
}

void PlayerDisconnectController::Dismiss() {
  while (!_model->DisconnectedPlayerID().IsEmpty()) OnPlayerContinue();
}

void PlayerDisconnectController::OnPlayerContinue() {
  _model->RemoveDisconnectedPlayer();
  GoOnIfAllAreBack();
}

void PlayerDisconnectController::GoOnIfAllAreBack() {
  if (!_model->DisconnectedPlayerID().IsEmpty()) return;
  _view->Deactivate();
  _resumeGameCoroutine = StartRoutine(ResumeGame());
}

Routine PlayerDisconnectController::ResumeGame() {
  co_await NextFrame();
  _asking.End();
}

}  // namespace gearlock
