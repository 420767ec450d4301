#include "game/session/lobby/UIPlayerCharacterJoin.h"

#include "engine/input/Input.h"
#include "engine/object/Describe.h"
#include "engine/ui/Label.h"
#include "engine/ui/Rectangle.h"
#include "game/core/events/GameEvent.h"
#include "game/data/definitions/MissionSingle.h"
#include "game/data/registry/SaveGameExtension.h"
#include "game/data/registry/TutorialExtension.h"
#include "game/data/registry/VariableGetter.h"
#include "game/data/save/SaveGameStringsVariable.h"
#include "game/session/Role.h"
#include "game/session/lobby/JoinPlayerNetworkController.h"
#include "game/session/lobby/PlalerJoinCharacterSpawner.h"
#include "game/session/lobby/UIPlayerCharacter.h"

namespace gearlock {
namespace {

struct SeatPaths {
  ASSET(GameEvent, GetStart, "EventTrigger/UI/Player Join/Trigger_PlayerJoin_SelectPlayerStart");
  ASSET(GameEvent, GetCancel, "EventTrigger/UI/Player Join/Trigger_PlayerJoin_SelectPlayerCancel");
  ASSET(GameEvent, GetDone, "EventTrigger/UI/Player Join/Trigger_PlayerJoin_SelectPlayerDone");
};

// Where cards and title slide in from.
constexpr float kContainerOutsideX = 800, kTitleOutsideY = 200;

Ref<JoinPlayerNetworkController> Network() { return JoinPlayerNetworkController::instance; }

bool IsPastTutorial() {
  return SaveGameExtension::GetCompletedTutorial()->Exist(TutorialExtension::GetFirstTutorialCompleteName()) &&
         !VariableGetter::GetCurrentMission()->IsOnTutorialMission();
}

}  // namespace

DESCRIBE(UIPlayerCharacterJoin) {
  FIELDS(playerCharacterUITemplate, _containerRT, _titleRT, _navigationRT, _countdownText, _characterSpawners,
         _inOutAnimationTime, _originalContainerAnchor, _originalTitleAnchor, disableMultiplayerCreateRoomView,
         _Trigger_Room_Closed, _Trigger_Room_Open);
  REQUIRED(_containerRT, _titleRT, _navigationRT, _countdownText);
  OPERATIONS(SetActiveControl, SetQuitable, Back, UnassignCharacter, CheckAllReady, StartCountDown, StopCountdown,
             SpawnAllCharacter, HideAllCharacter, OnQuit);
}

void UIPlayerCharacterJoin::Init(const Shared<PlayerJoinModel>& model) {
  if (model) _model = model;
  ClearValidateEvent();
  SetBaseModel(_model);
  Initiated();
}

void UIPlayerCharacterJoin::Invalidate() {
  if (!_model) return;
  if (playerCharacterUI.IsEmpty()) CreateCards();
  for (const auto& card : playerCharacterUI) card->Invalidate();
  if (!_countdownEnumerator.IsRunning()) _countdownText->SetText("");
  BaseView::Invalidate();
}

void UIPlayerCharacterJoin::CreateCards() {
  for (int seat = 0; seat < _model->MaxPlayer(); ++seat) {
    const auto card = playerCharacterUI.Add(Copy(playerCharacterUITemplate, {.parent = &_containerRT->GetObject()}));
    card->ChildIndex = seat;
    card->SetupEvent({this, &Self::OnPlayerReady}, {this, &Self::OnPlayerUnready}, {this, &Self::OnQuit});
    card->Init(seat, _model);
  }
}

void UIPlayerCharacterJoin::Activate() {
  AnimateIn();
  SeatPaths::GetStart()->Raise();
  BaseView::Activate();
}

void UIPlayerCharacterJoin::OnEnabled() {
  Logger::Log("player selection activated");
  // In a session the other seats are other devices'.
  if (!Role::IsConnected()) _gathering.Set(&Input::Current(), &Input::hearsFreeGamepads, true);
}

// The cards.

Ref<UIPlayerCharacter> UIPlayerCharacterJoin::OwnCard() const {
  return playerCharacterUI[playerCharacterUI.FindIndex([](const auto& card) { return card->Id() == 0; })];
}

bool UIPlayerCharacterJoin::TakesInput() const { return OwnCard()->TakesInput(); }

void UIPlayerCharacterJoin::SetActiveControl(bool isActive) {
  for (const auto& card : playerCharacterUI) card->SetActiveControl(isActive);
}

void UIPlayerCharacterJoin::SetQuitable(bool isQuitable) {
  _navigationRT->SetActive(isQuitable);
  for (const auto& card : playerCharacterUI) card->SetQuitable(isQuitable);
}

void UIPlayerCharacterJoin::Back() { OwnCard()->Cancel(); }

void UIPlayerCharacterJoin::UnassignCharacter() {
  for (const auto& card : playerCharacterUI) card->Unassign();
  Invalidate();
}

void UIPlayerCharacterJoin::OnPlayerReady() {
  SpawnAllCharacter();
  CheckAllReady();
}

void UIPlayerCharacterJoin::OnPlayerUnready() {
  StopCountdown();
  SpawnAllCharacter();
}

void UIPlayerCharacterJoin::OnQuit() {
  SetActiveControl(false);
  HideAllCharacter();
  Deactivate();
  for (int seat = 1; seat < _model->MaxPlayer() && !Role::IsConnected(); ++seat) {  // friends who share the device
    _model->ReleaseControl(seat);
    _model->QuitPlayer(seat);
  }
  SeatPaths::GetCancel()->Raise();
  RaiseIfSet(disableMultiplayerCreateRoomView);
}

// The countdown.

bool UIPlayerCharacterJoin::IsEverybodyReady() const {
  return PlayerJoinModel::PlayerCount() > 0 && _model->UsedCharacters().Count() == PlayerJoinModel::PlayerCount();
}

void UIPlayerCharacterJoin::CheckAllReady() {
  if (!Role::IsConnected()) {
    StopCountdown();
    if (IsEverybodyReady()) StartCountDown();
    return;
  }
  const Ref<RoomNetworkHandler> room = RoomNetworkHandler::Instance;
  if (Role::IsClient() || !room) return;
  room->RPC_StartCountdown(false);
  if (!IsEverybodyReady()) return;
  Logger::Log(fmt::format("[ALL] is room closed: {}", JoinPlayerNetworkController::IsRoomClosed()));
  if (!JoinPlayerNetworkController::IsRoomClosed()) room->RPC_StartCountdown(true);
}

void UIPlayerCharacterJoin::StartCountDown() {
  if (!GetObject().IsActiveInHierarchy()) return;
  _countdownEnumerator.Stop();
  _countdownEnumerator = StartRoutine(Countdown());
}

void UIPlayerCharacterJoin::StopCountdown() {
  _countdownEnumerator.Stop();
  _countdownText->SetText("");
  if (Role::IsClient()) return;
  if (Network()) Network()->SetRoomOpen();
  if (IsPastTutorial()) RaiseIfSet(_Trigger_Room_Open);
}

Routine UIPlayerCharacterJoin::Countdown() {
  if (Network()) Network()->SetRoomClosed();
  RaiseIfSet(_Trigger_Room_Closed);
  for (int second = 3; second > 0; --second) {
    _countdownTween.Kill();
    _countdownText->SetText(std::to_string(second));
    _countdownTween = Tween::Scale(_countdownText, 1, 1).SetFrom(Vector3(1.2f, 1.2f, 1.2f));
    co_await Seconds(1);
  }
  _countdownText->SetText("");
  co_await NextFrame();

  if (Network()) Network()->ResetCurrentTicketVersion();
  SetActiveControl(false);
  HideAllCharacter();
  co_await AnimateOut();
  SetOff();
}

/// In a session, or alone, the device is its first player's from here on. Friends who share it keep their seats.
void UIPlayerCharacterJoin::SetOff() {
  if (Network() && (Role::IsConnected() || PlayerJoinModel::PlayerCount() == 1)) Network()->ResetStateOnShutDown(false);
  Deactivate();
  if (Role::IsHostOrOffline()) SeatPaths::GetDone()->Raise();
}

// The stage.

void UIPlayerCharacterJoin::SpawnAllCharacter() {
  if (JoinPlayerNetworkController::IsRoomClosed()) return;
  for (int seat = 0; seat < std::min(playerCharacterUI.Count(), _characterSpawners.Count()); ++seat) {
    const std::string hero = _model->CharacterOf(playerCharacterUI[seat]->Id());
    if (hero.empty())
      HideCharacter(seat);
    else
      _characterSpawners[seat]->SetCharacter(hero);
  }
}

void UIPlayerCharacterJoin::HideAllCharacter() {
  for (const auto& spawner : _characterSpawners) spawner->Unsetcharacter();
}

void UIPlayerCharacterJoin::HideCharacter(int seat) { _characterSpawners[seat]->Unsetcharacter(); }

void UIPlayerCharacterJoin::AnimateIn() {
  _containerRT->SetAnchoredPosition({kContainerOutsideX, _originalContainerAnchor.y});
  _titleRT->SetAnchoredPosition({_originalTitleAnchor.x, kTitleOutsideY});
  Slide(_originalContainerAnchor, _originalTitleAnchor);
}

Tween UIPlayerCharacterJoin::AnimateOut() {
  return Slide({kContainerOutsideX, _originalContainerAnchor.y}, {_originalTitleAnchor.x, kTitleOutsideY});
}

Tween UIPlayerCharacterJoin::Slide(const Vector2& container, const Vector2& title) {
  Tween::KillAllOf(_containerRT);
  Tween::KillAllOf(_titleRT);
  Tween::AnchoredPosition(_containerRT, container, _inOutAnimationTime);
  return Tween::AnchoredPosition(_titleRT, title, _inOutAnimationTime);
}

}  // namespace gearlock
