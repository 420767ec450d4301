#include "game/session/lobby/MultiplayerRoomSetterController.h"

#include "engine/object/Describe.h"
#include "engine/ui/Label.h"
#include "game/data/registry/GlobalConstant.h"
#include "game/presentation/text/GameTextManager.h"
#include "game/session/lobby/JoinPlayerNetworkController.h"
#include "game/session/matchmaking/Matchmaker.h"
#include "game/session/matchmaking/SessionTexts.h"

namespace gearlock {

using namespace SessionTexts;

DESCRIBE(MultiplayerRoomSetterController) {
  FIELDS(PublicRoom, textMultiplayerConsole, onlineStatusText, roomIDText, _dialog, _localOnlySign,
         _enabledObjectOnJoined, _disabledObjectOnJoined, _disabledObjectOnDisabled);
  REQUIRED(textMultiplayerConsole, roomIDText);
  OPERATIONS(SetPublic, StartCreateRoom, CreateRoom, Close);
}

static void SetAllActive(const List<Ref<SceneObject>>& objects, bool active) {
  for (const Ref<SceneObject>& object : objects)
    if (object) object->SetActive(active);
}

void MultiplayerRoomSetterController::OnEnabled() {
  if (Matchmaker::Instance) Matchmaker::Instance->SetRoomSetter(this);
  textMultiplayerConsole->GetObject().SetActive(false);
  ShowRoom(false);
}

void MultiplayerRoomSetterController::OnDisabled() {
  StopAllRoutines();
  SetAllActive(_disabledObjectOnDisabled, false);
}

/// A server may answer late.
void MultiplayerRoomSetterController::OnUpdate() {
  const Ref<NetworkRunner> runner =
      _hasRoom && Matchmaker::Instance ? Matchmaker::Instance->Runner() : Ref<NetworkRunner>();
  const bool isFound = NetworkServices::Current().hasServers && runner && !runner->IsLocalOnly();
  const bool hasRoom = runner && runner->ActivePlayers().Count() < GlobalConstant::instance()->MaxPlayer;
  if (_localOnlySign) _localOnlySign->SetActive(hasRoom && !isFound);
}

void MultiplayerRoomSetterController::StartCreateRoom(bool isPublic) {
  PublicRoom = isPublic;
  CreateRoom();
}

void MultiplayerRoomSetterController::CreateRoom() {
  ShowConsole(GameTextManager::GetText(CREATING_ROOM));
  SetAllActive(_disabledObjectOnJoined, false);  // first: a refusal may come within the call
  OnCreateRoom(PublicRoom);
}

void MultiplayerRoomSetterController::Close() {
  JoinPlayerNetworkController::LeaveSession();
  GetObject().SetActive(false);
}

void MultiplayerRoomSetterController::OnRoomSuccesfullyCreated(const std::string& sessionCode) {
  roomIDText->SetText(sessionCode);
  roomIDText->SetActive(!sessionCode.empty());  // a public room has none
  textMultiplayerConsole->GetObject().SetActive(false);
  if (onlineStatusText)
    onlineStatusText->SetText(GameTextManager::GetText(PublicRoom ? ONLINE_TEXT_ID : ROOM_CODE_TEXT_ID));
  ShowRoom(true);
}

void MultiplayerRoomSetterController::OnRoomCreationFailed(const std::string& errorMessage) {
  roomIDText->SetText("");
  ShowConsole(errorMessage);
  ShowRoom(false);
  if (IsActiveAndEnabled()) StartRoutine(HideConsoleLater());
}

void MultiplayerRoomSetterController::FailedCreateNeedUpdate(bool connectionproblem) {
  ShowConsole(GameTextManager::GetText(connectionproblem ? CONNECTION_FAILED_ID : APP_NOT_LATEST));
  ShowRoom(false);
}

void MultiplayerRoomSetterController::ShowRoom(bool exists) {
  SetAllActive(_enabledObjectOnJoined, exists);
  SetAllActive(_disabledObjectOnJoined, !exists);
  if (_dialog) _dialog->SetActive(!exists);
  _hasRoom = exists;
  OnUpdate();
}

void MultiplayerRoomSetterController::ShowConsole(const std::string& text) {
  StopAllRoutines();
  textMultiplayerConsole->SetText(text);
  textMultiplayerConsole->GetObject().SetActive(true);
}

Routine MultiplayerRoomSetterController::HideConsoleLater() {
  co_await Seconds(2);
  textMultiplayerConsole->GetObject().SetActive(false);
}

}  // namespace gearlock
