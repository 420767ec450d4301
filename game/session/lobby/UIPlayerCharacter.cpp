#include "game/session/lobby/UIPlayerCharacter.h"

#include "engine/input/Input.h"
#include "engine/object/Describe.h"
#include "engine/ui/Rectangle.h"
#include "game/core/events/GameEvent.h"
#include "game/core/input/Rumble.h"
#include "game/core/input/SwipeTouchInputDetect.h"
#include "game/core/observable/Variables.h"
#include "game/core/ui/AtlasPicker.h"
#include "game/core/ui/ScreenFocus.h"
#include "game/core/ui/TextImageByPlatform.h"
#include "game/data/registry/PauseExtension.h"
#include "game/data/registry/PlayerDataVariable.h"
#include "game/presentation/text/GameTextManager.h"
#include "game/presentation/widgets/UIStaticFunction.h"
#include "game/session/Role.h"
#include "game/session/lobby/JoinPlayerNetworkController.h"
#include "game/session/matchmaking/Matchmaker.h"

namespace gearlock {
namespace {

struct CharacterPaths {
  ASSET(GameEvent, GetCharacterChanged, "EventTrigger/UI/Player Join/Trigger_PlayerJoin_CharacterChanged");
};

}  // namespace

DESCRIBE(UIPlayerCharacter) {
  FIELDS(_background, characterColorBG, _playerID, _playerName, _emptySeatText, charPortrait, _unactiveTransform,
         _activeTransform, _onSelectPlayerTransform, _onReadyTransform, _characterUsedTransform, _backButtonTransform,
         _myCharacterIndicator, _ownPrompts);
  REQUIRED(_background, characterColorBG, _playerID, _playerName, charPortrait, _unactiveTransform, _activeTransform,
           _onSelectPlayerTransform, _onReadyTransform, _characterUsedTransform, _backButtonTransform);
  FIELDS(_joinButtonText, _backButtonText, leftArrow, rightArrow, _swipeTouchInputDetect, _onCharacterChangedTrigger,
         _readyColor, _offsetXBasedOnId, _pivotPositionAnimationDuration, _pivotPositionOnConfirmed,
         _pivotPositionOnError, _selectionXDeltaPos, _arrowScaleOnSelect, _axisInputDelay);
  OPERATIONS(Submit, Cancel, Cycle, ButtonSelectedOk, ButtonUnselectChar, ButtonCancel, OkAction, CancelReady,
             SendSelectedOk);
}

void UIPlayerCharacter::Init(int id, const Shared<PlayerJoinModel>& model) {
  _id = id;
  _model = model;
  _pivotRectTransform = GetObject().Child(0)->Find<Rectangle>();
  _pivotTargetPosition = {_offsetXBasedOnId * static_cast<float>(id), 0};
  RestPivot();
  SetBaseModel(model);
}

void UIPlayerCharacter::SetupEvent(Callback<void()> onReady, Callback<void()> onUnready, Callback<void()> onQuit) {
  _onReady = std::move(onReady);
  _onUnready = std::move(onUnready);
  _onQuit = std::move(onQuit);
}

void UIPlayerCharacter::OnEnabled() {
  _shownAt = Time::UnscaledNow();
  if (_swipeTouchInputDetect) _swipeTouchInputDetect->RegisterSwipeAction({this, &Self::OnSwipeTouchAction});
}

void UIPlayerCharacter::OnDisabled() {
  if (_swipeTouchInputDetect) _swipeTouchInputDetect->UnregisterSwipeAction({this, &Self::OnSwipeTouchAction});
  EnableMyCharacterIndicator(false);
}

// Drawing.

void UIPlayerCharacter::Invalidate() {
  if (!_model) return;
  const bool isTaken = PlayerJoinModel::IsPlayerJoined(_id);
  ShowSeatTaken(isTaken);
  if (isTaken) {
    if (!haveNetworkInitiated()) {
      SetBGColor(PlayerJoinModel::GetPlayerData(_id)->GetPlayerColor());
      SetPlayerIDText(ChildIndex + 1);
    }
    ShowChoice();
    SetChar();
  }
  BaseView::Invalidate();
}

void UIPlayerCharacter::ShowSeatTaken(bool isTaken) {
  _activeTransform->SetActive(isTaken);
  _unactiveTransform->SetActive(!isTaken);
  ShowInvitation();
}

void UIPlayerCharacter::ShowInvitation() {
  if (!_emptySeatText || !_unactiveTransform->IsActiveSelf()) return;
  const bool isKeyboardFree = PlayerJoinModel::SystemPlayer().Has(ControllerType::Keyboard);
  const char* const local = isKeyboardFree ? "lobby-pressToJoin" : "lobby-pressGamepadToJoin";
  _emptySeatText->SetText(GameTextManager::GetText(Role::IsConnected() ? "lobby-waiting" : local));
}

void UIPlayerCharacter::ShowChoice() {
  const bool isReady = IsReady();
  _onSelectPlayerTransform->SetActive(!isReady);
  _onReadyTransform->SetActive(isReady);
  _background->SetColor(isReady ? _readyColor : Color::White());
  _backButtonTransform->SetActive(isReady || _id != 0 || _isQuitable);
  const bool isOwn = _id == 0 || !haveNetworkInitiated();
  for (const Ref<SceneObject>& prompt : _ownPrompts)
    prompt->SetActive(isOwn && !JoinPlayerNetworkController::IsRoomClosed());
  for (const Ref<TextImageByPlatform>& glyphs : {_joinButtonText, _backButtonText}) {
    glyphs->SetCheckByPlayer(_id);
    if (glyphs->IsActiveAndEnabled()) glyphs->UpdateCheck();
  }
}

void UIPlayerCharacter::SetChar() {
  const int heroes = _model->AvailableCharacter().Count();
  if (heroes == 0) return;
  if (_focusedCharacterIndex < 0) _focusedCharacterIndex = Random::Current().Range(0, heroes);
  _characterUsedTransform->SetActive(IsFocusTaken());
  _playerName->SetText(GameTextManager::GetText("playerName-" + FocusedCharacter()));
  charPortrait->ChangeSprite("potrait-char_" + FocusedCharacter());
}

/// The host may deal out a hero beyond those that this device has unlocked.
std::string UIPlayerCharacter::FocusedCharacter() const {
  const List<std::string>& heroes = _model->AvailableCharacter();
  return heroes.IsEmpty() || _focusedCharacterIndex < 0 ? "" : heroes[_focusedCharacterIndex % heroes.Count()];
}

bool UIPlayerCharacter::IsFocusTaken() const {
  return !Role::IsConnected() && !_model->IsCharacterAvailable(_id, FocusedCharacter());
}

void UIPlayerCharacter::SetArrowActive(bool isActive) {
  leftArrow->SetActive(isActive);
  rightArrow->SetActive(isActive);
}

void UIPlayerCharacter::EnableMyCharacterIndicator(bool isShown) {
  if (_myCharacterIndicator) _myCharacterIndicator->SetActive(isShown);
}

void UIPlayerCharacter::SetBGColor(Color color) { characterColorBG->SetColor(color); }

void UIPlayerCharacter::SetPlayerIDText(int number) { _playerID->SetText(fmt::format("P{}", number)); }

void UIPlayerCharacter::SetNetworkedCharacter(int focusedIndex) {
  _focusedCharacterIndex = focusedIndex;
  Invalidate();
  Logger::Log(fmt::format("[Client] set focused index as {}", focusedIndex));
}

void UIPlayerCharacter::NetworkedSetReadyVisual(bool isReady) {
  Logger::Log(fmt::format("[Client] set ready visual for player with id: {} to ready: {}", _network_id, isReady));
  _background->SetColor(isReady ? _readyColor : Color::White());
  ShowSeatTaken(isReady);
}

// Input.

void UIPlayerCharacter::SetActiveControl(bool isActive) {
  _controlable = isActive;
  if (!Role::IsConnected()) DetectTouchInput(isActive);
}

void UIPlayerCharacter::DetectTouchInput(bool detects) {
  if (_swipeTouchInputDetect) _swipeTouchInputDetect->SetDetectInput(detects);
}

bool UIPlayerCharacter::TakesInput() const {
  return _model && _controlable && IsActiveAndEnabled() && PlayerJoinModel::IsPlayerJoined(_id) &&
         !ScreenFocus::IsAsking() && !PauseExtension::GetIsControllerDisconnectedVariable()->Value();
}

void UIPlayerCharacter::OnUpdate() {
  if (_currentDelay > 0) _currentDelay -= Time::Delta();
  ShowInvitation();  // the keyboard also changes hands without a redraw
  if (!TakesInput()) return;
  InputPlayer& player = PlayerJoinModel::GetPlayer(_id);
  const float axis = player.GetAxis("UIHorizontal");
  const bool hasGoneWithoutController = _id != 0 && !Role::IsConnected() && player.Controllers().IsEmpty();
  if (hasGoneWithoutController)  // the others would wait for them for ever
    ButtonUnselectChar();
  else if (player.TakePress("UICancel"))
    Cancel();
  else if (player.TakePress("UISubmit"))
    Submit();
  else if (_currentDelay <= 0 && axis != 0)
    Cycle(axis);
}

/// The screen is the first player's controller.
void UIPlayerCharacter::OnSwipeTouchAction(float axis) {
  if (_id == 0) Cycle(axis);
}

void UIPlayerCharacter::Cycle(float axis) {
  const int heroes = _model->AvailableCharacter().Count();
  if (!TakesInput() || IsReady() || Role::IsConnected() || heroes == 0) return;
  _focusedCharacterIndex = (_focusedCharacterIndex + (axis > 0 ? 1 : heroes - 1)) % heroes;
  _currentDelay = _axisInputDelay;
  Invalidate();
  OnChangeCharacter(axis > 0);
}

void UIPlayerCharacter::Submit() {
  if (!TakesInput() || IsReady()) return;
  if (!IsFocusTaken()) return ButtonSelectedOk();
  UIStaticFunction::OnButtonNegative();
  OnCharacterSelectError();
}

void UIPlayerCharacter::Cancel() {
  if (!TakesInput()) return;
  if (IsReady()) return Role::IsConnected() ? RequestReady(false) : CancelReady();
  if (_id != 0) {
    UIStaticFunction::OnButtonNegative();
    return ButtonUnselectChar();
  }
  if (!_onQuit || !_isQuitable) return;
  if (Role::IsConnected()) Logger::Log("[Client] Attempt disconnected from room session");
  JoinPlayerNetworkController::LeaveSession();
  ButtonCancel();
}

// Readiness.

void UIPlayerCharacter::ButtonSelectedOk() {
  constexpr float kDoublePress = 0.5f;
  if (Matchmaker::Instance && Matchmaker::Instance->IsCreatingRoom()) return;
  // A host who opened the room with two presses would at once set off alone, with no way back.
  if (Role::IsConnected() && Time::UnscaledNow() - _shownAt < kDoublePress) return;
  if (Role::IsConnected())
    RequestReady(true);
  else
    OkAction();
}

void UIPlayerCharacter::RequestReady(bool isReady) {
  if (RoomNetworkHandler::Instance) RoomNetworkHandler::Instance->RPC_RequestReadyStatus(Role::LocalPlayer(), isReady);
}

void UIPlayerCharacter::SendSelectedOk() {
  if (Role::IsConnected() && _id == 0) Matchmaker::Instance->BroadcastSelectedData(ChildIndex);
}

void UIPlayerCharacter::OkAction() {
  if (IsFocusTaken() || FocusedCharacter().empty()) return;
  Logger::Log("ready is called");
  SetReady(true);
  PlayReadyFeedback();
  _onReady();
}

void UIPlayerCharacter::CancelReady() {
  if (Role::IsHost() && RoomNetworkHandler::Instance) RoomNetworkHandler::Instance->RPC_StartCountdown(false);
  SetReady(false);
  PlayReadyFeedback();
  _onUnready();
}

void UIPlayerCharacter::SetReady(bool isReady) {
  _model->SetCharacter(_id, isReady ? FocusedCharacter() : "");
  _model->SetModelDirty();
}

void UIPlayerCharacter::ButtonUnselectChar() {
  _model->ReleaseControl(_id);
  _model->QuitPlayer(_id);
  _onReady();  // those who stay may all be
  Nudge(_pivotPositionOnConfirmed);
}

void UIPlayerCharacter::ButtonCancel() {
  UIStaticFunction::OnButtonNegative();
  _onQuit();
}

// Movements.

void UIPlayerCharacter::PlayReadyFeedback() {
  if (IsReady()) {
    UIStaticFunction::OnButtonPositive();
    Rumble::Vibrate("PlayerJoin");
  } else {
    UIStaticFunction::OnButtonNegative();
  }
  Nudge(_pivotPositionOnConfirmed);
}

void UIPlayerCharacter::OnChangeCharacter(bool toRight) {
  Nudge({toRight ? _selectionXDeltaPos : -_selectionXDeltaPos, 0});
  _arrowTween.Complete();
  _arrowTween = Tween::Scale(toRight ? rightArrow : leftArrow, _arrowScaleOnSelect, _pivotPositionAnimationDuration / 2)
                    .SetLoops(2, Loop::BackAndForth);
  if (!_onCharacterChangedTrigger) _onCharacterChangedTrigger = CharacterPaths::GetCharacterChanged();
  _onCharacterChangedTrigger->Raise();
}

void UIPlayerCharacter::OnCharacterSelectError() {
  RestPivot();
  _pivotPositionTween =
      Tween::ShakeAnchoredPosition(_pivotRectTransform, _pivotPositionAnimationDuration, _pivotPositionOnError);
}

void UIPlayerCharacter::Nudge(const Vector2& offset) {
  RestPivot();
  _pivotPositionTween =
      Tween::AnchoredPosition(_pivotRectTransform, _pivotTargetPosition + offset, _pivotPositionAnimationDuration / 2)
          .SetLoops(2, Loop::BackAndForth);
}

void UIPlayerCharacter::RestPivot() {
  _pivotPositionTween.Complete();
  _pivotRectTransform->SetAnchoredPosition(_pivotTargetPosition);
}

}  // namespace gearlock
