#include "game/session/lobby/PlayerJoinController.h"

#include "engine/input/Input.h"
#include "engine/object/Describe.h"
#include "game/core/AssetPath.h"
#include "game/core/events/GameEvent.h"
#include "game/core/util/RandomItem.h"
#include "game/core/util/Singleton.h"
#include "game/presentation/widgets/UIStaticFunction.h"
#include "game/session/Role.h"
#include "game/session/lobby/PlayerJoinFirstTimeView.h"
#include "game/session/lobby/UIPlayerCharacter.h"
#include "game/session/lobby/UIPlayerCharacterJoin.h"

namespace gearlock {
namespace {

struct Paths {
  ASSET(GameEvent, GetJoinedTrigger, "EventTrigger/UI/Player Join/Trigger_PlayerJoin_JoinFirstTime");
};

Controller* FirstFreeGamepad() {
  const List<Controller*> gamepads = PlayerJoinModel::SystemPlayer().Controllers(ControllerType::Joystick);
  return gamepads.IsEmpty() ? nullptr : gamepads.First();
}

/// A free seat does, and a player who has lost theirs.
bool NeedsController(int seat) {
  return !PlayerJoinModel::IsPlayerJoined(seat) || PlayerJoinModel::GetPlayer(seat).Controllers().IsEmpty();
}

}  // namespace

DESCRIBE(PlayerJoinController) {
  FIELDS(_view, _firstTimeView, _maxPlayer);
  OPERATIONS(ForceAddPlayer, OnPlayerJoined, ActivateFirstTimeView, PlayerJoin, SetQuitable, SetVisibility);
}

void PlayerJoinController::OnWake() {
  _model = Make<PlayerJoinModel>(_maxPlayer);
  if (!_view) return;
  _model->QuitAll();
  KeepAcrossLoadsIfRoot(GetObject());
  _view->Init(_model);
  _view->Deactivate();
  if (_firstTimeView) {
    _firstTimeView->SetupEvent({this, &Self::FirstPlayerJoin});
    _firstTimeView->Init(_model);
  }
  ForceAddPlayer(0, true);
  LogInfo("Mobile platform: Player automatically added in Awake");
}

void PlayerJoinController::ForceAddPlayer(int playerIndex, bool isUsingController) {
  if (isUsingController)
    _model->SetPlayerController(playerIndex, FirstFreeGamepad());
  else
    _model->SetPlayerKeyboard(playerIndex);
  _model->AddPlayer(playerIndex);
  const List<std::string>& heroes = _model->AvailableCharacter();
  if (!heroes.IsEmpty()) _model->SetCharacter(playerIndex, RandomItem(heroes));
  if (_firstTimeView) _firstTimeView->Deactivate();
  isPlayerAdded = true;
  OnPlayerJoined();
}

void PlayerJoinController::OnPlayerJoined() {
  Paths::GetJoinedTrigger()->Raise();
  LogInfo("Player joined and event raised.");
}

void PlayerJoinController::ActivateFirstTimeView() {
  if (isPlayerAdded || PlayerJoinModel::IsPlayerJoined(0)) OnPlayerJoined();
}

void PlayerJoinController::FirstPlayerJoin(int, bool) {
  _firstTimeView->DisableControl();
  StartRoutine(CloseFirstTimeView());
}

Routine PlayerJoinController::CloseFirstTimeView() {
  co_await NextFrame();
  _firstTimeView->Deactivate();
  OnPlayerJoined();
}

void PlayerJoinController::SetQuitable(bool isQuitable) { _view->SetQuitable(isQuitable); }

void PlayerJoinController::SetVisibility(bool isVisible) {
  if (!isVisible) return _view->Deactivate();
  if (_view->IsActive()) return;  // the host calls its clients to the lobby anew whenever somebody joins
  if (!_view->OwnCard()->haveNetworkInitiated()) {
    SeatFirstPlayerAlone();
    _view->SetActiveControl(true);
    _view->UnassignCharacter();
  }
  _view->Activate();
  _view->Invalidate();
}

/// The other controllers are left for friends.
void PlayerJoinController::SeatFirstPlayerAlone() {
  _model->QuitAll();
  GiveFirstPlayerControllers();
  _model->AddPlayer(0);
}

void PlayerJoinController::GiveFirstPlayerControllers() {
  if (Role::IsConnected()) return _model->GiveAllControllersTo(0);
  Controller* const used = PlayerJoinModel::SystemPlayer().LastActiveController();
  if (used && used->Type() == ControllerType::Joystick) return _model->SetPlayerController(0, used);
  _model->SetPlayerKeyboard(0);
  for (Controller* touch : Input::Current().Controllers(ControllerType::Custom)) _model->SetPlayerController(0, touch);
}

void PlayerJoinController::OnUpdate() {
  if (!_view || Role::IsConnected() || !_view->TakesInput()) return;
  if (NeedsController(0) && !_view->OwnCard()->IsReady()) MoveFriendToFirstSeat();
  InputPlayer& free = PlayerJoinModel::SystemPlayer();
  if (PlayerJoinModel::PlayerCount() == 1 && free.TakePress("UICancel")) return _view->Back();
  const Controller* pressed = free.LastActiveController();
  if (!pressed || !free.TakePress("UISubmit")) return;
  for (int seat = 0; seat < _maxPlayer; ++seat)
    if (NeedsController(seat)) return PlayerJoin(seat, pressed->Type() == ControllerType::Keyboard);
  UIStaticFunction::OnButtonNegative();  // the tank is full
}

/// When the others have gone on without the first player, nobody else could get that card ready.
void PlayerJoinController::MoveFriendToFirstSeat() {
  for (int seat = 1; seat < _maxPlayer; ++seat) {
    if (NeedsController(seat)) continue;
    const List<Controller*> held = PlayerJoinModel::GetPlayer(seat).Controllers();
    _model->ReleaseControl(0);  // and whoever comes back joins anew
    _view->playerCharacterUI[seat]->ButtonUnselectChar();
    for (Controller* controller : held) _model->SetPlayerController(0, controller);
    return;
  }
}

void PlayerJoinController::PlayerJoin(int playerIndex, bool isKeyboard) {
  if (Role::IsConnected() || !NeedsController(playerIndex)) return;
  if (isKeyboard) {
    _model->SetPlayerKeyboard(playerIndex);
  } else {
    _model->ReleaseControl(playerIndex);  // and whoever has lost theirs joins anew
    _model->SetPlayerController(playerIndex, PlayerJoinModel::SystemPlayer().LastActiveController());
  }
  _model->AddPlayer(playerIndex);
  UIStaticFunction::OnButtonConfirm();
  if (_view) _view->OnPlayerReady();
}

}  // namespace gearlock
