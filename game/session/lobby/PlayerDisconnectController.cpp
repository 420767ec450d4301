#include "game/session/lobby/PlayerDisconnectController.h"

#include "engine/input/Input.h"
#include "engine/object/Describe.h"
#include "engine/ui/Label.h"
#include "engine/ui/Rectangle.h"
#include "game/core/observable/Variables.h"
#include "game/core/util/Singleton.h"
#include "game/data/registry/PauseExtension.h"
#include "game/data/registry/PlayerDataSet.h"
#include "game/data/registry/PlayerDataVariable.h"
#include "game/data/registry/VariableGetter.h"
#include "game/presentation/text/GameTextLektReplacer.h"
#include "game/presentation/text/GameTextManager.h"
#include "game/presentation/widgets/UIStaticFunction.h"
#include "game/session/Role.h"
#include "game/session/lobby/PlayerJoinModel.h"

namespace gearlock {

static BoolVariable& IsControllerMissing() { return *PauseExtension::GetIsControllerDisconnectedVariable(); }

List<Ref<PlayerDataVariable>> PlayerDisconnectModel::AllActivePlayerData() {
  return VariableGetter::GetActivePlayerDataSet()->items;
}

void PlayerDisconnectModel::AddDisconnectedPlayer(int playerID) {
  if (!_disconnectedPlayerID.Contains(playerID)) _disconnectedPlayerID.Add(playerID);
  SetDirty();
}

void PlayerDisconnectModel::RemoveDisconnectedPlayer(int playerID) {
  _disconnectedPlayerID.Remove(playerID);
  SetDirty();
}

void PlayerDisconnectModel::RemoveDisconnectedPlayer() {
  if (!_disconnectedPlayerID.IsEmpty()) RemoveDisconnectedPlayer(_disconnectedPlayerID.First());
}

void PlayerDisconnectModel::AssignPlayerNewControl(int place, bool isKeyboard) {
  PlayerJoinModel::GetPlayer(_disconnectedPlayerID[place])
      .AddController(isKeyboard ? Input::Current().Keyboard() : PlayerJoinModel::SystemPlayer().LastActiveController());
}

bool PlayerDisconnectModel::IsNobodyLeft() {
  return !AllActivePlayerData().Any(
      [](const Ref<PlayerDataVariable>& data) { return data->Player() && !data->Player()->HasEmptyHands(); });
}

void PlayerDisconnectModel::ReleaseControl(InputPlayer& player, const ControllerNotice& notice) {
  player.RemoveController(notice.controller);
  if (notice.controller->Type() == ControllerType::Keyboard) player.RemoveController(Input::Current().Mouse());
}

DESCRIBE(PlayerDisconnectView) {
  FIELDS(_notificationText, _helpText, _goOn);
  REQUIRED(_notificationText, _helpText, _goOn);
}

void PlayerDisconnectView::OnEnabled() {
  _shownAt = Time::UnscaledNow();
  // The keyboard may get free only now.
  WhileEnabled(PlayerJoinModel::SystemPlayer().OnControllerAdded, [this](const ControllerNotice&) { Invalidate(); });
}

void PlayerDisconnectView::Invalidate() {
  // In a room this device's only player is its first, whichever number their card shows.
  const char* textId = Role::IsConnected() ? "playerdisconnected-you" : "playerdisconnected-who";
  bool hasKeyboard = PlayerJoinModel::SystemPlayer().Has(ControllerType::Keyboard);
  if (Model() && !Model()->DisconnectedPlayerID().IsEmpty()) {
    const int lost = Model()->DisconnectedPlayerID().First();
    _notificationText->SetText(FormatPattern(GameTextManager::GetText(textId), lost + 1));
    hasKeyboard |= PlayerJoinModel::GetPlayer(lost).Has(ControllerType::Keyboard);  // as whoever plays alone has
  }
  _helpText->SetText(hasKeyboard ? "playerdisconnected-how" : "playerdisconnected-howGamepad");
  BaseView::Invalidate();
}

static bool DoesAnybodyCancel() {
  const Input& input = Input::Current();
  for (int player = 0; player < input.PlayerCount(); ++player)
    if (input.GetPlayer(player)->TakePress("UICancel")) return true;
  return input.SystemPlayer()->TakePress("UICancel");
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
  InputPlayer& free = PlayerJoinModel::SystemPlayer();
  InputPlayer& lost = PlayerJoinModel::GetPlayer(Model()->DisconnectedPlayerID().First());
  if (!lost.IsPlaying()) return _onPlayerContinue();  // the crew has come home meanwhile
  const bool isNobodyLeft = PlayerDisconnectModel::IsNobodyLeft(), goesOn = IsPressed(*_goOn);
  // At first the others still press what they were pressing in the battle.
  constexpr float kSurprise = 0.7f;  // seconds
  const bool isNoticed = Time::UnscaledNow() - _shownAt >= kSurprise;
  if (free.TakePress("UISubmit") || (isNobodyLeft && (goesOn || free.TakePress("UICancel"))))
    _onPlayerRejoin(goesOn || free.LastActiveController() == Input::Current().Keyboard());
  else if (goesOn || lost.TakePress("UISubmit") || (isNoticed && DoesAnybodyCancel()))
    _onPlayerContinue();
  else
    return;
  UIStaticFunction::OnButtonConfirm();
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
  WhileEnabled(Input::Current().OnControllerDisconnected, {this, &Self::OnControllerDisconnected});
}

// Losing.

/// A gamepad that lies beside the keyboard falls asleep without disturbing anybody. Of one who is alone here, all that
/// is pressed counts.
static bool PlaysWithAnother(InputPlayer& player, const Controller& lost) {
  Controller* used = player.LastActiveController();
  if (PlayerJoinModel::PlayerCount() == 1) {
    Controller* free = PlayerJoinModel::SystemPlayer().LastActiveController();
    if (!free) free = Input::Current().Keyboard();
    if (!used || used->LastActive() < free->LastActive()) used = free;
  }
  if (!used || used->LastActive() < lost.LastActive()) return false;
  player.AddController(used);
  return !player.HasEmptyHands();
}

void PlayerDisconnectController::OnControllerDisconnected(const ControllerNotice& notice) {
  InputPlayer* const player = notice.player;
  if (!player || !player->IsPlaying() || PlaysWithAnother(*player, *notice.controller)) return;
  PlayerDisconnectModel::ReleaseControl(*player, notice);
  // A screen serves one player: on a laptop with a touch screen, two heroes would walk under the same finger.
  Controller* touch = FindTouchController();
  const InputPlayer* toucher = Input::Current().HolderOf(touch);
  if (touch && (!toucher || toucher == player || !toucher->IsPlaying()))
    player->AddController(touch, false);
  else
    StartNotificationView(player->Id());
}

Controller* PlayerDisconnectController::FindTouchController() const {
  Controller* found = nullptr;
  for (Controller* controller : Input::Current().Controllers(ControllerType::Custom))
    if (controller->HardwareTypeId() == mobileCustomGUID) found = controller;
  return found;
}

void PlayerDisconnectController::CheckIsAnyPlayerLostController() {
  for (const Ref<PlayerDataVariable>& data : PlayerDisconnectModel::AllActivePlayerData()) {
    const InputPlayer* player = data->Player();
    if (player && player->IsPlaying() && player->HasEmptyHands()) StartNotificationView(player->Id());
  }
}

void PlayerDisconnectController::StartNotificationView(int playerID) {
  if (!_view) return;  // nobody could answer
  _resumeGameCoroutine.Stop();
  if (!IsControllerMissing().Value()) {
    IsControllerMissing().SetValue(true);
    _asking.Set(&Input::Current(), &Input::freeGamepads, FreeGamepads::ForAnswers);
    _asking.AtEnd([] { IsControllerMissing().SetValue(false); });
  }
  _model->AddDisconnectedPlayer(playerID);
  _view->Activate();
}

// Coming back.

void PlayerDisconnectController::OnPlayerTryRejoin(bool isKeyboard) {
  const List<int>& lost = _model->DisconnectedPlayerID();
  if (lost.IsEmpty()) return;
  // After a break all gamepads wake at once: each brings back its own player, whoever is named.
  const Controller* const pressed = PlayerJoinModel::SystemPlayer().LastActiveController();
  const int owner = isKeyboard || !pressed ? -1 : pressed->LastPlayer();
  if (owner >= 0 && PlayerJoinModel::GetPlayer(owner).IsPlaying() && PlayerJoinModel::GetPlayer(owner).HasEmptyHands())
    _model->AddDisconnectedPlayer(owner);  // also one without whom the others have gone on
  const int place = std::max(lost.IndexOf(owner), 0);
  _model->AssignPlayerNewControl(place, isKeyboard);
  _model->RemoveDisconnectedPlayer(lost[place]);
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
