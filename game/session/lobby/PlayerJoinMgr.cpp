#include "game/session/lobby/PlayerJoinMgr.h"

#include "engine/data/Text.h"
#include "engine/object/Describe.h"
#include "engine/ui/Label.h"
#include "engine/ui/TextInput.h"
#include "game/battle/status/TankModel.h"
#include "game/battle/view/TankView.h"
#include "game/core/events/GameEvent.h"
#include "game/core/observable/Variables.h"
#include "game/data/definitions/TankData.h"
#include "game/data/definitions/TankVariable.h"
#include "game/mainmenu/tanks/TankSelectionController.h"
#include "game/presentation/text/GameTextManager.h"
#include "game/session/Role.h"
#include "game/session/lobby/UIJoinMultiplayer.h"
#include "game/session/matchmaking/Matchmaker.h"
#include "game/session/matchmaking/SessionTexts.h"

namespace gearlock {

using namespace SessionTexts;

DESCRIBE(PlayerJoinMgr) {
  FIELDS(uiMultiplayer, inputFieldRoomCode, textMultiplayerConsole, TankSelectionController_, tankController,
         variable_Mission_Current_Selected_Tank, Trigger_MainMenu_MissionSelection_CameraTransitionStart,
         Trigger_MainMenu_SelectPlayer_Start, Trigger_JoinMultiplayer);
  REQUIRED(inputFieldRoomCode, textMultiplayerConsole);
  OPERATIONS(OpenUIJoinMultiplayer, ButtonJoinRoom, ButtonJoinRandomRoom, HandleGameError, ToSelectionMenu);
}

void PlayerJoinMgr::OnStart() {
  Instance = this;
  const Ref<Matchmaker> matchmaker = Matchmaker::Instance;
  if (Role::IsConnected()) matchmaker->CancelJoining();
  if (matchmaker && matchmaker->IsGameFinished())
    matchmaker->SetCurrentRoomStatus(Matchmaker::RoomCreationStatus::None);
  if (matchmaker) matchmaker->ForgetLostHost();
  if (!uiMultiplayer) return;
  uiMultiplayer->AddListenerJoinPublic({this, &Self::ButtonJoinRandomRoom});
  uiMultiplayer->AddListenerJoinPrivate({this, &Self::ButtonJoinRoom});
}

void PlayerJoinMgr::OnDestroyed() { AssetStore::Destroy(_shownTank); }

void PlayerJoinMgr::OpenUIJoinMultiplayer() {
  if (!uiMultiplayer) return;
  uiMultiplayer->SetInteractible(false);
  uiMultiplayer->GetObject().SetActive(true);
  StartRoutine(AllowJoiningNextFrame());
}

/// The press that opened the panel must not press one of its buttons.
Routine PlayerJoinMgr::AllowJoiningNextFrame() {
  co_await NextFrame();
  uiMultiplayer->SetInteractible(true);
}

void PlayerJoinMgr::ButtonJoinRoom() {
  const std::string code = ToUpper(Trim(inputFieldRoomCode->GetText()));
  ShowConsole("");
  if (!code.empty()) Join(code);
}

void PlayerJoinMgr::ButtonJoinRandomRoom() { Join(""); }

/// The buttons stay locked until the matchmaker reports the attempt's end.
void PlayerJoinMgr::Join(const std::string& code) {
  if (Role::IsConnected()) return;  // the lobby is about to open, and a new attempt would leave the room
  if (uiMultiplayer) uiMultiplayer->SetInteractible(false);
  ShowConsole(GameTextManager::GetText(LOOKING_ROOM_ID));
  Matchmaker::Instance->SetRoomCode(code);
  Matchmaker::Instance->TryConnectShared(code.empty(), false, true);
}

void PlayerJoinMgr::HandleGameError(const std::string& error) {
  static constexpr std::pair<std::string_view, const char*> texts[] = {
      {"GameIsFull", ROOM_ALRADY_FULL_ID},         {"GameNotFound", NO_ROOM_FOUND_ID},
      {"GameClosed", ROOM_NOT_AVAILABLE_ID},       {"ConnectionTimeout", CONNECTION_TIMEOUT_ID},
      {"ConnectionProblem", CONNECTION_FAILED_ID}, {"AppNotLatest", APP_NOT_LATEST},
      {"OtherVersion", OTHER_VERSION_ID},          {"NoServer", NO_SERVER_ID},
  };
  for (const auto& [key, textId] : texts)
    if (key == error) return ShowConsole(GameTextManager::GetText(textId));
  ShowConsole(error);
}

void PlayerJoinMgr::ShowConsole(const std::string& text) { textMultiplayerConsole->SetText(text); }

void PlayerJoinMgr::ToSelectionChar(const std::string& tank_idx) {
  ShowConsole("");
  tank_index = ReadInt(tank_idx);
  _move.Stop();
  _move = StartRoutine(MoveToHeroSelection());
}

Routine PlayerJoinMgr::MoveToHeroSelection() {
  if (TankSelectionController_) TankSelectionController_->infoselect = false;
  RaiseIfSet(Trigger_MainMenu_MissionSelection_CameraTransitionStart);
  const std::string tankId = Matchmaker::Instance->TankId;
  RaiseIfSet(Trigger_MainMenu_SelectPlayer_Start);
  co_await Seconds(0.25f);
  if (TankVariable::Get(tankId)) TakeHostTank(tankId);
  co_await Seconds(0.25f);
  if (TankSelectionController_) TankSelectionController_->CloseInfoAndSelect();
  RaiseIfSet(Trigger_JoinMultiplayer);
}

void PlayerJoinMgr::TakeHostTank(const std::string& tankId) {
  TankData::GetAllyTank()->SetTank(tankId);
  if (variable_Mission_Current_Selected_Tank) variable_Mission_Current_Selected_Tank->SetValue(tankId);
  if (!tankController) return;
  AssetStore::Destroy(std::exchange(_shownTank, TankData::Create(tankId)));
  tankController->_reinitOnEnable = tankController->_onInitForceReplaceTank = true;
  tankController->Init(Make<TankModel>(_shownTank));
}

}  // namespace gearlock
