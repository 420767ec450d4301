#include "game/session/lobby/JoinPlayerNetworkController.h"

#include "engine/object/Describe.h"
#include "engine/online/Application.h"
#include "game/session/matchmaking/Matchmaker.h"
#include "game/worldmap/view/WorldMapController.h"

namespace gearlock {

DESCRIBE(JoinPlayerNetworkController) { OPERATIONS(ButtonDisconnect); }

void JoinPlayerNetworkController::SetClosedRoom(bool closed) {
  _closedRoom = closed;
  Logger::Log(fmt::format("closed room set to: {}", closed));
}

void JoinPlayerNetworkController::HostDisconnect() {
  using Status = Matchmaker::RoomCreationStatus;
  if (instance) instance->_currentTicketVersion = 0;
  Application::Current().SetScreenMaySleep(true);
  const Status status = Matchmaker::Instance->CurrentRoomStatus();
  if (status == Status::Creating || status == Status::GameFinished) return;
  if (instance)
    instance->ResetStateOnShutDown(true);
  else if (const auto worldMap = SceneManager::FindFirst<WorldMapController>(true))
    worldMap->CleanmapObj();
}

void JoinPlayerNetworkController::LeaveSession() {
  const Ref<Matchmaker> matchmaker = Matchmaker::Instance;
  if (!matchmaker || !(Matchmaker::IsConnected() || matchmaker->IsCreatingRoom())) return;
  if (instance) instance->ResetStateOnShutDown(true);
  matchmaker->CancelJoining();
}

}  // namespace gearlock
