#include "game/session/lobby/RoomNetworkHandler.h"

#include "engine/net/Describe.h"
#include "game/core/util/RandomItem.h"
#include "game/session/lobby/JoinPlayerNetworkController.h"
#include "game/session/lobby/UIPlayerCharacterJoin.h"
#include "game/session/matchmaking/Matchmaker.h"
#include "game/session/matchmaking/SessionTexts.h"

namespace gearlock {

DESCRIBE(RoomNetworkHandler) {
  FIELDS(_characterChoices);
  REMOTE(RPC_NotifyRoomIsClosed, Host, Everyone);
  REMOTE(RPC_StartCountdown, Host, Everyone);
  REMOTE(RPC_SendRoomDataPackage, Host, Everyone);
  REMOTE(RPC_RequestReadyStatus, Anyone, Host);
  REMOTE(RPC_NotifyShutdownFromHost, Host, Clients);
}

namespace {

Ref<JoinPlayerNetworkController> Lobby() { return JoinPlayerNetworkController::instance; }

/// Not from within the call that the session is just delivering.
Routine SafeShutdown(Ref<NetworkRunner> runner) {
  co_await NextFrame();
  if (!runner) co_return;
  Matchmaker::Instance->Notify(SessionTexts::ROOM_NOT_AVAILABLE_ID);
  runner->Shutdown();
}

}  // namespace

void RoomNetworkHandler::OnSpawned() {
  Logger::Log("Room Network Handler spawned properly");
  if (Instance && Instance != this) return Destroy(this);
  Instance = this;
  Logger::Log(
      fmt::format("player room datas on player {}, isHost: {}", Runner()->LocalPlayer().id, Runner()->IsHost()));
  for (const auto& [id, seat] : _currentRoomDatas) Logger::Log(fmt::format("data: {} exist", id));
  if (!HasStateAuthority()) return;
  _availableCharacters = _characterChoices;
  _currentRoomDatas.Clear();
  _readiness.Clear();
  canProcessData = true;
  Logger::Log("[Host] clean up player room datas");
}

int RoomNetworkHandler::GetRandomAvailableCharacter() {
  if (_availableCharacters.IsEmpty()) return 0;
  const int character = RandomItem(_availableCharacters);
  _availableCharacters.Remove(character);
  return character;
}

void RoomNetworkHandler::ProcessPlayerJoin(PlayerRef player, int selectedChar) {
  Logger::Log(fmt::format("[Host] {} has entered the room", player.id));
  Logger::Log(fmt::format("[Host] can process join request from {} with selected char {}: {}", player.id, selectedChar,
                          canProcessData));
  const bool isSeated = canProcessData && (_currentRoomDatas.Contains(player.id) || Seat(player, selectedChar));
  ReturnCharacter(selectedChar);  // it was drawn for nothing unless the player has just got it
  if (isSeated) SendLatestUpdatedData();
}

bool RoomNetworkHandler::Seat(PlayerRef player, int selectedChar) {
  const int slot = GetAvailableViewSlot();
  if (slot < 0) return false;
  _currentRoomDatas.Add(player.id, {player.id, slot, player, selectedChar});
  _availableCharacters.Remove(selectedChar);
  Logger::Log(fmt::format("[Host] created new room data, NetworkId: {0}, playerRef: {0}", player.id));
  return true;
}

/// The seats never have a gap.
int RoomNetworkHandler::GetAvailableViewSlot() const {
  if (_currentRoomDatas.Count() < std::min(Matchmaker::Instance->MAX_PLAYER, kPackageEntries))
    return _currentRoomDatas.Count();
  Logger::LogError("[Multiplayer] There is no more available character view slots");
  return -1;
}

void RoomNetworkHandler::ReturnCharacter(int character) {
  for (const auto& [id, seat] : _currentRoomDatas)
    if (seat.characterID == character) return;
  if (!_availableCharacters.Contains(character)) _availableCharacters.Add(character);
}

void RoomNetworkHandler::ProcessPlayerLeft(PlayerRef player) {
  Logger::Log(fmt::format("[Host] can process request left from {}: {}", player.id, canProcessData));
  if (!canProcessData || !_currentRoomDatas.Contains(player.id)) return;
  const int character = _currentRoomDatas[player.id].characterID;
  _currentRoomDatas.Remove(player.id);
  _readiness.Remove(player.id);
  ReturnCharacter(character);
  for (int slot = 0; auto& [id, seat] : _currentRoomDatas) seat.viewID = slot++;
  SendLatestUpdatedData();
}

void RoomNetworkHandler::RPC_RequestReadyStatus(PlayerRef source, bool ready) {
  REMOTE_CALL(RPC_RequestReadyStatus, source, ready);
  Logger::Log(fmt::format("set player {} status as {}", source.id, ready));
  if (source == RemoteSender()) ProcessReadyStatusChange(source, ready);
}

void RoomNetworkHandler::ProcessReadyStatusChange(PlayerRef source, bool ready) {
  if (!_currentRoomDatas.Contains(source.id)) return;
  Logger::Log(fmt::format("[Host] can process request ready status changed from {}: {}", source.id, canProcessData));
  if (canProcessData) _readiness.GetOrAdd(source.id).isWanted = ready;
}

void RoomNetworkHandler::UpdateReadiness() {
  const double now = Time::Current().unscaledNow;
  for (auto& [id, seat] : _currentRoomDatas) {
    Readiness& readiness = _readiness.GetOrAdd(id);
    if (seat.isReady == readiness.isWanted || !readiness.changes.Spend(1, now)) continue;
    seat.isReady = readiness.isWanted;
    SendLatestUpdatedData();
  }
}

void RoomNetworkHandler::SendAway(PlayerRef player) {
  RPC_NotifyShutdownFromHost(player.id);
  Runner()->SendAway(player);
}

void RoomNetworkHandler::SendLatestUpdatedData() { _owesPackage = true; }

/// One package, whatever has changed.
void RoomNetworkHandler::OnNetworkTick() {
  if (canProcessData) UpdateReadiness();
  if (!std::exchange(_owesPackage, false)) return;
  List<PlayerNetworkRoomData> package;
  for (const auto& [id, seat] : _currentRoomDatas) package.Add(seat);
  package.Resize(kPackageEntries);
  RPC_SendRoomDataPackage(VersionTicket(), package);
}

void RoomNetworkHandler::RPC_SendRoomDataPackage(int version, const List<PlayerNetworkRoomData>& roomData) {
  REMOTE_CALL(RPC_SendRoomDataPackage, version, roomData);
  if (Lobby()) Lobby()->ClientReceiveRoomData(version, roomData);
}

void RoomNetworkHandler::RPC_StartCountdown(bool isStart) {
  REMOTE_CALL(RPC_StartCountdown, isStart);
  if (!Lobby()) return;
  if (isStart)
    Lobby()->Panel()->StartCountDown();
  else
    Lobby()->Panel()->StopCountdown();
  Logger::Log(fmt::format("[Client][host] receive info countdown {}", isStart));
}

void RoomNetworkHandler::RPC_NotifyRoomIsClosed(bool closed) {
  REMOTE_CALL(RPC_NotifyRoomIsClosed, closed);
  if (!Lobby()) return;
  Lobby()->SetClosedRoom(closed);
  Logger::Log(fmt::format("[Client] receive info that room is closed {}", closed));
}

void RoomNetworkHandler::RPC_NotifyShutdownFromHost(int player_id) {
  REMOTE_CALL(RPC_NotifyShutdownFromHost, player_id);
  if (player_id != Runner()->LocalPlayer().id) return;
  StartRoutine(SafeShutdown(Runner()));
}

void RoomNetworkHandler::TerminateNetwork() {
  if (Instance == this) Instance = nullptr;
  ProcessingDataClosed();
}

void RoomNetworkHandler::ProcessingDataClosed() {
  if (std::exchange(canProcessData, false)) Logger::Log("[Host] Stop listening to room data request");
}

}  // namespace gearlock
