#pragma once
#include <span>
#include <vector>

#include "engine/net/NetworkRunner.h"
#include "game/core/Core.h"

namespace gearlock {

class GameEvent;
class GameplayPlayerCharacterManager;
class GameResultControllerNetwork;
class MissionData;
class MultiplayerRoomSetterController;
class NetworkPingInfo;
class RoomNetworkHandler;
class SessionNotice;
class TankData;

/// Owns the one network session: creates and joins rooms, hands out the players' colours, carries the session's
/// messages and tells the game when it is over. Single player runs without a session.
class Matchmaker : public Component, public SessionCallbacks {
  ENGINE_CLASS(Matchmaker, Component)

 public:
  ENGINE_INNER_ENUM(RoomCreationStatus, None, Creating, Created, Failed, GameFinished);

  static inline GameLocal<Ref<Matchmaker>> Instance;

  /// A session exists, also for a host without clients. Where it is true, `Instance->Runner()` can be used.
  static bool IsConnected() {
    const Matchmaker* keeper = Instance.Get().Get();
    return keeper && keeper->Connected && keeper->_runner;
  }
  /// Another peer decides what happens here, or did until its session ended: nobody takes over what a host has left
  /// behind. Until the menu opens or the next session begins.
  static bool IsGuest() {
    const Matchmaker* keeper = Instance.Get().Get();
    return keeper && (IsConnected() ? !keeper->_runner->IsHost() : keeper->_hasLostHost);
  }
  void ForgetLostHost() { _hasLostHost = false; }
  /// None without a session, or when nobody in it has that id.
  static PlayerRef FindPlayer(int id) {
    return IsConnected() && Instance->_runner->IsActive({id}) ? PlayerRef{id} : PlayerRef();
  }

  /// None without a session. Its `Ended` tells of the shutdown.
  Ref<NetworkRunner> Runner() const { return _runner; }
  /// The runner reaches the host, or is the host's.
  bool isConnected() const { return _runner && _runner->IsConnected(); }
  int GetPlayerIndex(int idx_default) const { return isConnected() ? _runner->LocalPlayer().id : idx_default; }

  RoomCreationStatus CurrentRoomStatus() const { return _currentRoomStatus; }
  /// The run has ended, and everybody goes home by themselves.
  bool IsGameFinished() const { return CurrentRoomStatus() == RoomCreationStatus::GameFinished; }
  void SetCurrentRoomStatus(RoomCreationStatus status) { _currentRoomStatus = status; }
  bool IsCreatingRoom() const { return _currentRoomStatus == RoomCreationStatus::Creating; }
  bool IsRoomCreated() const { return _currentRoomStatus == RoomCreationStatus::Created; }
  bool HasRoomCreationFailed() const { return _currentRoomStatus == RoomCreationStatus::Failed; }

  // Starting and leaving.

  void StartSinglePlayer();
  void TryCreateRoom(bool isRoomPublic);
  /// Starts a session once the version gate has let this app through: under a new code or the one that was set.
  void TryConnectShared(bool room_open, bool generate, bool client);
  /// Starts a session without asking for the version.
  void TryConnectSharedSession(bool room_open, bool client, const std::string& sessionCode,
                               Callback<void()> successCallback = {});
  /// Gives up a pending start, or leaves the session.
  void CancelJoining();
  /// Leaves a session whose host can't be reached any more, and tells the player so.
  void GiveUpConnection();
  /// Shows a text in the banner that outlasts scene changes.
  void Notify(const std::string& textId);
  /// The version check's answer: one of the two texts is empty.
  void CompareLatestVersion(const std::string& latest_ver, const std::string& error);

  const std::string& RoomCode() const { return _roomCode; }
  void SetRoomCode(const std::string& code) { _roomCode = code; }
  void TogglePublic(bool isPublic) { PublicRoom = isPublic; }
  void SetMultiplayerPanelActive();
  /// The panel lives with the menu, this component longer: each new panel announces itself.
  void SetRoomSetter(const Ref<MultiplayerRoomSetterController>& panel);

  void SpawnGameResultController();
  void SpawnRoomNetworkHandler();

  // Colours.

  /// White for a player who has none.
  Color GetPlayerColor(PlayerRef player) const { return _playerColorDict.Get(player, Color{1, 1, 1, 1}); }
  Color GetAvailableColor() const;
  void UpdatePlayerColor(PlayerRef player, Color color);
  void UnregisterPlayerFromColor(PlayerRef player) { _playerColorDict.Remove(player); }

  // Messages to all other peers. These do nothing on a client:

  void BroadcastMissionData();
  void BroadcastTankData();
  void BroadcastEnemyTankData(const std::string& enemy_name, int AI_Index, int difficultyAddition, bool isFightingBoss,
                              int isDropProjectile, int isDropMod, bool isDropMachine);
  void BroadcastStageData(const std::string& ArenaName);
  void BroadcastPlayerColor(PlayerRef targetPlayer, Color color);
  void BroadcastNetworkPrefabBatchSpawnData(std::span<const uint8_t> dataToSend, const std::string& databaseName);
  /// `code` is 11 to 15: the general, coin, relic, NPC or drop events.
  void BroadcastNetworkMapEventData(std::span<const uint8_t> dataToSend, int code);
  void BroadcastVersusBackground(const std::string& data);

  // Any peer may send these, about its own player:

  void BroadcastCharacterChange(int id, int childIndex, int focus_id);
  void BroadcastSelectedData(int ChildIndex);
  /// `player_num` is the sender's session player id.
  void BroadcastSpawnPlayerData(int player_id, int _id, const std::string& _mixerId, const std::string& _usedCharacter,
                                bool _isUsingMixer, Color _playerColor, int player_num);
  /// Also reaches this peer.
  void BroadcastGameplaySceneReady(PlayerRef source);

  void SetDataArenaName(const std::string& data) { ArenaName_ = data; }
  void SetDataVersusBgName(const std::string& data);
  const std::string& versus_bg_name() const { return _versus_bg_name; }

  int MAX_PLAYER = 4;
  bool Host = false;  // what the last start asked for
  bool PublicRoom = false;
  bool CanJoinMatchmaker = false;
  int app_version = 0, app_latest_version = 0;  // major numbers

  std::string TankId;
  int TankIdx = 0;
  std::string ArenaName_;
  std::string PlayerData_;
  Shared<MissionData> _MissionData;  // the host's, as last sent or received

  /// The gameplay scene's manager puts itself here.
  Ref<GameplayPlayerCharacterManager> GameplayPlayerCharacterManager_;
  Ref<gearlock::GameResultControllerNetwork> GameResultControllerNetwork;  // on the host
  Ref<RoomNetworkHandler> roomNetworkHandler;                              // on the host

 private:
  void OnWake() override;
  void OnEnabled() override;
  void OnDestroyed() override;

  void OnConnected(Ref<NetworkRunner> runner) override;
  void OnConnectionFailed(Ref<NetworkRunner> runner, SessionEnd reason) override;
  void OnPlayerJoined(Ref<NetworkRunner> runner, PlayerRef player) override;
  void OnPlayerLeft(Ref<NetworkRunner> runner, PlayerRef player) override;
  void OnSessionEnded(Ref<NetworkRunner> runner, SessionEnd reason) override;
  void OnReliableData(Ref<NetworkRunner> runner, PlayerRef sender, const DataKey& key,
                      std::span<const uint8_t> data) override;

  void BeginAttempt();
  Routine StartAfterVersionCheck(bool room_open, bool generate, bool client);
  Routine CantJoinHostLeftEventRaise(std::string error);
  Routine StartSession(bool room_open, bool client, std::string code, Callback<void()> successCallback);
  SessionStart StartRunner(bool room_open, bool client, const std::string& code);
  void OnStartSucceeded(const std::string& code);
  void OnStartFailed(SessionEnd reason);
  void ShutDownRunner();
  void GiveColor(PlayerRef player);
  Routine SeatPlayer(PlayerRef player);
  Ref<NetworkObject> SpawnForHost(const Ref<Component>& objectTemplate);
  void Despawn(const Ref<Component>& spawned);

  // MatchmakerMessages.cpp. Each handler answers false for a message that makes no sense.
  enum class Message : int;
  void Send(Message message, std::span<const uint8_t> bytes);
  void Send(Message message, std::string_view text);
  bool Receive(Message message, PlayerRef sender, std::span<const uint8_t> bytes);
  bool ReceiveText(Message message, PlayerRef sender, const std::string& text);
  bool SetDataMission(std::string_view json);
  bool SetDataTank(const std::string& data);
  Routine SelectTankCorout(std::string tankIndex, std::string tankId);
  bool SetDataCharacterChange(PlayerRef sender, const std::string& data);
  bool SetDataSelected(const std::string& data);
  bool SetDataEnemyTank(const std::string& data);
  bool SetSpawnPlayerName(PlayerRef sender, const std::string& data);
  bool SetDataPlayerReady(PlayerRef sender, const std::string& data);
  bool SetDataPlayerColorCode(const std::string& receivedMessage);
  bool SetDataBulkNetworkObjectSpawned(std::span<const uint8_t> receivedData);

  Ref<MultiplayerRoomSetterController> _roomSetterController;
  Ref<SceneObject> SetMultiplayerPanel;  // shown while there is no session
  Ref<SessionNotice> _notice;
  Ref<NetworkRunner> runnerPrefab;
  Ref<gearlock::GameResultControllerNetwork> _gameResultControllerNetworkTemplate;
  Ref<RoomNetworkHandler> _roomNetworkHandlerTemplate;
  Ref<NetworkPingInfo> _networkPingInfoPrefab;
  Ref<TankData> _enemyTankData;  // the usual enemy slot when unset
  List<Color> _playersColorCodes;
  Ref<GameEvent> _hostJoinEvent, _hostLeftEvent, _trigger_Connection_Result_Finish;
  Ref<GameEvent> _worldBattleStartEvent, _playerDataReceivedEvent;
  WiredEvent<> _onSuccessConnect;

  bool Connected = false;
  bool _hasLostHost = false;
  RoomCreationStatus _currentRoomStatus = RoomCreationStatus::None;
  Ref<NetworkRunner> _runner;
  std::string _roomCode;
  std::string _versus_bg_name;
  Map<PlayerRef, Color> _playerColorDict;
  Ref<NetworkPingInfo> _spawnedPingInfo;
  Routine _attempt, _refusal, _selectTankCorout;
};

}  // namespace gearlock
