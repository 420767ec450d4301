#pragma once
#include <optional>

#include "engine/net/Session.h"
#include "game/core/Core.h"

namespace engine {
class Canvas;
class NetworkObject;
}  // namespace engine

namespace gearlock {

class CharacterController;
class GameplayNetworkingInstantiator;
class GameplayPlayerCharacterRPC;
class GameplaySceneController;
class GrabableIndicator;
class PlayerDataSet;
class PlayerDataVariable;
class UICharHealthController;
class UIPlayerOnboardingController;

/// Brings the players into the gameplay scene: for each a grab indicator, a hero, a health bar and button prompts.
///
/// Without a session the scene calls CreateCharacter. In a session every peer first reports that its scene is up; then
/// each client sends its player, the host spawns them all, and the battle starts once every player is bound.
class GameplayPlayerCharacterManager : public Component, public SessionCallbacks {
  ENGINE_CLASS(GameplayPlayerCharacterManager, Component)

 public:
  static constexpr float NETWORK_READY_TIMEOUT = 20;  // seconds, for each of the two waits

  /// None on a peer that has not reached the gameplay scene.
  static Ref<GameplayPlayerCharacterManager> InScene();

  /// A player as peers tell each other: "id#id#mixerId#hero#mixerFlag|r#g#b#a|networkId".
  struct PlayerRecord {
    Ref<PlayerDataVariable> data;
    int networkId = 0;
  };
  /// The two separators are left out of the texts.
  static std::string SetPlayerDataVariable(int player_id, int id, const std::string& mixerId,
                                           const std::string& usedCharacter, bool isUsingMixer, Color playerColor,
                                           int player_num);
  /// Nothing for a malformed text or an unknown hero.
  static std::optional<PlayerRecord> ReadPlayerRecord(std::string_view text);

  void CreateCharacter();
  void SpawnChar(int player_num, Ref<PlayerDataVariable> playerDataVariable, bool inputenabled);
  void OnMixerPlayerJoin() { SetMixerControlled(true); }
  void OnMixerPlayerLeave() { SetMixerControlled(false); }

  // What peers report. `senderID` is the player whom the link belongs to, never one that a message names.
  void CountPlayerReady(int senderID);
  void NetworkSpawn(const std::string& playerdata, int senderID);
  /// From the player relay: this player's objects are bound here.
  void PlayerSpawnedFinish(int sourceID);
  /// The host begins the battle. Whomever it no longer waits for, its clients needn't await either.
  void FollowHost();

  void SpawnGrabableIndicators(int currentPlayerId, int network_id, Ref<PlayerDataVariable> playerDataVariable);
  /// The player number under which this peer keeps that peer's hero. Every device counts its players from 1, so
  /// another's hero takes the first free number when its own is in use here: else they would share health and prompts.
  int PlayerNumberOf(int network_id, int currentPlayerId);
  /// No player when the session has none of that id.
  static PlayerRef GetPlayerRef(int playerId);
  static PlayerRef localPlayerRef();
  /// The relay that this player holds; raises an error when there is none.
  static Ref<GameplayPlayerCharacterRPC> GetRpcScript(int network_id);
  Routine SetInputFalse(Ref<CharacterController> newController);

  Ref<Canvas> playerCanvas;
  List<Ref<CharacterController>> controllers;
  bool ServerSpawned = false;

 private:
  void OnEnabled() override;
  void OnStart() override;
  void OnUpdate() override;
  void OnPlayerLeft(Ref<NetworkRunner> runner, PlayerRef player) override;

  void SetMixerControlled(bool isControlled);
  void HandleOnDisconnected(Ref<NetworkRunner> runner, SessionEnd reason);
  void StartTimeoutTimer(bool start);
  void CountIn(PlayerRef player);
  /// Everybody who is still there has been counted, or the time is up.
  bool IsWaitOver() const;
  void EndWait();
  void EndSceneWait();
  Routine ReportSceneReady();
  Routine WaitAllPlayersReady();
  Routine SendOwnPlayer();
  Routine SpawnAsHost();
  Ref<CharacterController> ControllerOf(PlayerRef player) const;
  Routine SpawnChain(PlayerRef owner, Ref<PlayerDataVariable> data);
  void SetAllRPC(int currentPlayerId, int network_id, const PlayerDataVariable& data);
  Routine WaitSpawnFinished();
  void BringInLatecomer(PlayerRef player);

  Ref<PlayerDataSet> activePlayerDataSet;
  Ref<CharacterController> charControllerPrefab;
  Ref<GrabableIndicator> grabableIndicatorPrefab;
  Ref<UICharHealthController> playerHealthControllerPrefab;
  Ref<UIPlayerOnboardingController> playerOnboardingPrefab;
  Ref<GameplayNetworkingInstantiator> gameplayNetworkingInstantiator;
  Ref<GameplaySceneController> gameplaySceneController;

  List<PlayerRef> readyPlayerList;                    // counted in the present wait
  Map<PlayerRef, List<Ref<NetworkObject>>> _spawned;  // on the host: each player's objects
  Map<int, int> _guestNumbers;                        // by network id
  float currentTimer = 0;
  bool setTimerTransitionOn = false;
  bool _hasSceneWaitEnded = false, _hasBattleStarted = false;
  Routine _currentWaitCorout;
};

}  // namespace gearlock
