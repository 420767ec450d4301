#include "game/session/matchmaking/Matchmaker.h"

#include "engine/data/Text.h"
#include "engine/net/Discovery.h"
#include "engine/net/NetworkBehaviour.h"
#include "engine/object/Describe.h"
#include "engine/online/Application.h"
#include "game/core/events/GameEvent.h"
#include "game/data/definitions/MissionData.h"
#include "game/data/definitions/TankData.h"
#include "game/presentation/text/GameTextManager.h"
#include "game/rewards/result/GameResultControllerNetwork.h"
#include "game/session/Patience.h"
#include "game/session/Role.h"
#include "game/session/SessionCrew.h"
#include "game/session/lobby/JoinPlayerNetworkController.h"
#include "game/session/lobby/MultiplayerRoomSetterController.h"
#include "game/session/lobby/OnJoinedResetData.h"
#include "game/session/lobby/PlayerJoinMgr.h"
#include "game/session/lobby/RoomNetworkHandler.h"
#include "game/session/matchmaking/NetworkPingInfo.h"
#include "game/session/matchmaking/SessionNotice.h"
#include "game/session/matchmaking/SessionTexts.h"
#include "game/session/matchmaking/VersionChecker.h"

namespace gearlock {

DESCRIBE(Matchmaker) {
  FIELDS(MAX_PLAYER, _roomSetterController, SetMultiplayerPanel, _notice, runnerPrefab,
         _gameResultControllerNetworkTemplate, _roomNetworkHandlerTemplate, _networkPingInfoPrefab, _enemyTankData,
         _playersColorCodes, _hostJoinEvent, _hostLeftEvent, _trigger_Connection_Result_Finish, _worldBattleStartEvent,
         _playerDataReceivedEvent, _onSuccessConnect);
  OPERATIONS(StartSinglePlayer, TryCreateRoom, TryConnectShared, CancelJoining, SetRoomCode, TogglePublic,
             SetMultiplayerPanelActive, BroadcastMissionData, BroadcastTankData, BroadcastStageData, SetDataArenaName,
             SetDataVersusBgName);
}

namespace {

/// Whoever guesses it can join. The clock would give a part of it away, and so would the game's own source of chance:
/// others see what comes of that.
std::string GenerateUniqueCode() {
  const uint64_t number = MakeNonce()[0];
  return fmt::format("{:04X}{:04}", number % 0x10000, (number >> 16) % 10'000);
}

std::string ErrorKeyOf(SessionEnd reason, bool sawOtherVersion, bool hasNoServer) {
  switch (reason) {
    case SessionEnd::Normal:
      return "OtherError";
    case SessionEnd::EndedByHost:
      return "ConnectionProblem";
    case SessionEnd::SessionClosed:
      return "GameClosed";
    case SessionEnd::SessionNotFound:
      return sawOtherVersion ? "OtherVersion" : "GameNotFound";
    case SessionEnd::SessionFull:
      return "GameIsFull";
    case SessionEnd::TimedOut:
      return hasNoServer ? "NoServer" : "ConnectionTimeout";
    default:
      return std::string(NameOf(reason));
  }
}

}  // namespace

void Matchmaker::OnWake() {
  if (Instance) {
    // The menu has come back, and with it new panels for the one that has lived on.
    if (SetMultiplayerPanel) Instance->SetMultiplayerPanel = SetMultiplayerPanel;
    if (_roomSetterController) Instance->SetRoomSetter(_roomSetterController);
    return Destroy(&GetObject());
  }
  Instance = this;
  SceneManager::KeepAcrossLoads(GetObject());
  _MissionData = Make<MissionData>();
  app_version = VersionChecker::MajorNumber(Application::Current().version).value_or(0);
}

void Matchmaker::OnEnabled() { SetRoomSetter(_roomSetterController); }

void Matchmaker::OnDestroyed() {
  if (Instance == this) Instance = nullptr;
  if (_runner) _runner->RemoveCallbacks(this);
  ShutDownRunner();
}

void Matchmaker::SetRoomSetter(const Ref<MultiplayerRoomSetterController>& panel) {
  _roomSetterController = panel;
  if (panel) panel->Init({this, &Self::TryCreateRoom});
}

void Matchmaker::SetMultiplayerPanelActive() {
  if (SetMultiplayerPanel) SetMultiplayerPanel->SetActive(!isConnected());
}

// Starting.

/// Needs no session, and a search that is still going on must not put the player into one.
void Matchmaker::StartSinglePlayer() {
  if (IsCreatingRoom()) CancelJoining();
}

void Matchmaker::TryCreateRoom(bool isRoomPublic) {
  ArenaName_.clear();
  if (isRoomPublic) _roomCode.clear();
  TryConnectShared(isRoomPublic, !isRoomPublic, false);
}

void Matchmaker::TryConnectShared(bool room_open, bool generate, bool client) {
  BeginAttempt();
  _attempt = StartRoutine(StartAfterVersionCheck(room_open, generate, client));
}

void Matchmaker::TryConnectSharedSession(bool room_open, bool client, const std::string& sessionCode,
                                         Callback<void()> successCallback) {
  BeginAttempt();
  _attempt = StartRoutine(StartSession(room_open, client, sessionCode, std::move(successCallback)));
}

/// A new attempt replaces whatever came before it, without a way back to the menu.
void Matchmaker::BeginAttempt() {
  _attempt.Stop();
  _refusal.Stop();
  Connected = _hasLostHost = false;
  if (_notice) _notice->Hide();
  _currentRoomStatus = RoomCreationStatus::Creating;
  ShutDownRunner();
  _currentRoomStatus = RoomCreationStatus::Creating;  // the shutdown has reset it
}

Routine Matchmaker::StartAfterVersionCheck(bool room_open, bool generate, bool client) {
  CanJoinMatchmaker = false;
  co_await Find<VersionChecker>()->CheckVersion();
  if (!CanJoinMatchmaker) co_return;
  if (generate) _roomCode = GenerateUniqueCode();
  co_await StartSession(room_open, client, _roomCode, {});
}

void Matchmaker::CompareLatestVersion(const std::string& latest_ver, const std::string& error) {
  app_version = VersionChecker::MajorNumber(Application::Current().version).value_or(0);
  const std::optional<int> latest = error.empty() ? VersionChecker::MajorNumber(latest_ver) : std::nullopt;
  if (latest) app_latest_version = *latest;
  CanJoinMatchmaker = latest && app_version >= *latest;
  if (!CanJoinMatchmaker) _refusal = StartRoutine(CantJoinHostLeftEventRaise(latest ? "" : "ConnectionProblem"));
}

Routine Matchmaker::CantJoinHostLeftEventRaise(std::string error) {
  const bool isOutdated = error.empty();
  if (PlayerJoinMgr::Instance) PlayerJoinMgr::Instance->HandleGameError(isOutdated ? "AppNotLatest" : error);
  if (_roomSetterController) _roomSetterController->FailedCreateNeedUpdate(!isOutdated);
  _currentRoomStatus = RoomCreationStatus::None;
  co_await Seconds(1.5f);
  RaiseIfSet(_trigger_Connection_Result_Finish);
  RaiseIfSet(_hostLeftEvent);
}

Routine Matchmaker::StartSession(bool room_open, bool client, std::string code, Callback<void()> successCallback) {
  code = ToUpper(code);
  SessionStart start = StartRunner(room_open, client, code);
  co_await start;
  if (start.Succeeded() && _runner) {
    OnStartSucceeded(code);
    successCallback();
  } else {
    OnStartFailed(start.Succeeded() ? SessionEnd::EndedByHost : start.Result());
  }
}

/// An error counts as a start that has failed.
SessionStart Matchmaker::StartRunner(bool room_open, bool client, const std::string& code) {
  Host = !client;
  try {
    _runner = Copy(runnerPrefab);
    _runner->SetProvidesInput(true);
    _runner->AddCallbacks(this);
    SessionSettings settings{.isHost = Host, .name = code, .places = MAX_PLAYER, .isVisible = room_open};
    settings.properties.Set("app_version", app_version);
    return _runner->Start(settings);
  } catch (const std::exception& error) {
    LogError(std::string("[Multiplayer] The session could not be started: ") + error.what());
    ShutDownRunner();
    return {};
  }
}

void Matchmaker::OnStartSucceeded(const std::string& code) {
  Application::Current().SetScreenMaySleep(false);
  _currentRoomStatus = RoomCreationStatus::Created;
  if (_networkPingInfoPrefab) _spawnedPingInfo = Copy(_networkPingInfoPrefab);
  if (_runner->IsHost()) {
    SpawnGameResultController();
    SpawnRoomNetworkHandler();
    UpdatePlayerColor(_runner->LocalPlayer(), GetPlayerColor(_runner->LocalPlayer()));
  }
  if (_roomSetterController) _roomSetterController->OnRoomSuccesfullyCreated(code);
  RaiseIfSet(_trigger_Connection_Result_Finish);
}

void Matchmaker::OnStartFailed(SessionEnd reason) {
  // Failed lasts until the runner reports its end.
  _currentRoomStatus = _runner ? RoomCreationStatus::Failed : RoomCreationStatus::None;
  if (_roomSetterController)
    _roomSetterController->OnRoomCreationFailed(
        FormatPattern(GameTextManager::GetText("multiplayer_ui_creationFailed"), NameOf(reason)));
  if (PlayerJoinMgr::Instance)
    PlayerJoinMgr::Instance->HandleGameError(
        ErrorKeyOf(reason, _runner && _runner->SawOtherBuild(), _runner && _runner->IsLocalOnly()));
  RaiseIfSet(_trigger_Connection_Result_Finish);
}

void Matchmaker::SpawnGameResultController() {
  if (const auto spawned = SpawnForHost(_gameResultControllerNetworkTemplate))
    GameResultControllerNetwork = spawned->Find<gearlock::GameResultControllerNetwork>();
}

void Matchmaker::SpawnRoomNetworkHandler() {
  if (const auto spawned = SpawnForHost(_roomNetworkHandlerTemplate))
    roomNetworkHandler = spawned->Find<RoomNetworkHandler>();
}

Ref<NetworkObject> Matchmaker::SpawnForHost(const Ref<Component>& objectTemplate) {
  if (!objectTemplate || !Role::IsHost()) return {};
  return _runner->Spawn(objectTemplate, {}, {}, _runner->LocalPlayer());
}

void Matchmaker::Despawn(const Ref<Component>& spawned) {
  if (spawned && Role::IsHost()) _runner->Despawn(spawned->Find<NetworkObject>());
}

// Players come and go. A runner that was given up may still report; it is not heard.

void Matchmaker::OnConnected(Ref<NetworkRunner> runner) {
  if (runner == _runner) Connected = true;
}

void Matchmaker::OnConnectionFailed(Ref<NetworkRunner> runner, SessionEnd) {
  if (runner == _runner) Connected = false;
}

void Matchmaker::OnPlayerJoined(Ref<NetworkRunner> runner, PlayerRef player) {
  if (runner != _runner) return;
  Connected = true;
  const bool isOwn = player == runner->LocalPlayer();
  if (runner->IsHost()) {
    BroadcastTankData();
    BroadcastMissionData();
    GiveColor(player);
    if (isOwn) {
      RaiseIfSet(_hostJoinEvent);
      _onSuccessConnect();
    }
    StartRoutine(SeatPlayer(player));
  }
  if (const auto reset = Find<OnJoinedResetData>(); reset && isOwn) reset->OnJoinedResetValues();
}

Routine Matchmaker::SeatPlayer(PlayerRef player) {
  const Ref<NetworkRunner> runner = _runner;
  for (; runner && runner->IsActive(player); co_await NextFrame()) {
    if (!roomNetworkHandler) continue;
    roomNetworkHandler->ProcessPlayerJoin(player, roomNetworkHandler->GetRandomAvailableCharacter());
    break;
  }
}

void Matchmaker::OnPlayerLeft(Ref<NetworkRunner> runner, PlayerRef player) {
  if (runner != _runner) return;
  UnregisterPlayerFromColor(player);
  if (player == runner->LocalPlayer()) {
    Despawn(GameResultControllerNetwork);
    Despawn(roomNetworkHandler);
  }
  if (roomNetworkHandler) roomNetworkHandler->ProcessPlayerLeft(player);
  SessionCrew::Forget(player);
  Patience::Forget(player);
}

// Colours.

Color Matchmaker::GetAvailableColor() const {
  List<Color> available = _playersColorCodes;
  for (const auto& [player, color] : _playerColorDict) available.Remove(color);
  return available.Count() > 0 ? available[0] : Color::White();
}

/// Sends every colour, since the newcomer knows none of them.
void Matchmaker::GiveColor(PlayerRef player) {
  if (!_playerColorDict.Find(player)) _playerColorDict.Set(player, GetAvailableColor());
  for (const auto& [holder, color] : _playerColorDict) BroadcastPlayerColor(holder, color);
}

void Matchmaker::UpdatePlayerColor(PlayerRef player, Color color) {
  if (JoinPlayerNetworkController::instance) JoinPlayerNetworkController::instance->UpdatePlayerView(player, color);
}

// Leaving.

void Matchmaker::CancelJoining() {
  const bool wasStarting = IsCreatingRoom();
  _attempt.Stop();
  Despawn(roomNetworkHandler);
  ShutDownRunner();
  if (wasStarting) OnStartFailed(SessionEnd::Cancelled);
  if (HasRoomCreationFailed()) _currentRoomStatus = RoomCreationStatus::None;
}

void Matchmaker::GiveUpConnection() {
  if (IsRoomCreated()) Notify(SessionTexts::CONNECTION_LOST_ID);
  CancelJoining();
}

void Matchmaker::ShutDownRunner() {
  const Ref<NetworkRunner> runner = _runner;
  if (runner) runner->Shutdown();
  if (_runner == runner) _runner = nullptr;  // unless a listener has started anew
}

void Matchmaker::OnSessionEnded(Ref<NetworkRunner> runner, SessionEnd reason) {
  if (runner != _runner) return;
  if (_spawnedPingInfo) _spawnedPingInfo->EventDestroyWhenDisconnected();
  _selectTankCorout.Stop();
  _hasLostHost = IsGuest() && !IsGameFinished();
  const bool wasInside = std::exchange(Connected, false);
  _playerColorDict.Clear();
  Patience::Renew();
  SessionCrew::ForgetAll();
  _runner = nullptr;
  JoinPlayerNetworkController::HostDisconnect();
  if (JoinPlayerNetworkController::instance) JoinPlayerNetworkController::instance->SetClosedRoom(false);

  if ((IsCreatingRoom() && !wasInside) || HasRoomCreationFailed()) {
    _currentRoomStatus = RoomCreationStatus::None;
    return;
  }
  if ((IsRoomCreated() || IsCreatingRoom()) && reason != SessionEnd::Normal)
    Notify(reason == SessionEnd::EndedByHost ? SessionTexts::HOST_LEFT_ID : SessionTexts::CONNECTION_LOST_ID);
  RaiseIfSet(_hostLeftEvent);
}

void Matchmaker::Notify(const std::string& textId) {
  if (_notice) _notice->Show(textId);
}

}  // namespace gearlock
