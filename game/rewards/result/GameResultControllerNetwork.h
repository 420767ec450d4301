#pragma once
#include <array>

#include "engine/net/NetworkBehaviour.h"
#include "engine/net/Replicated.h"
#include "game/core/Core.h"

namespace gearlock {

class GameEvent;

/// Carries the end of a battle from the host to the clients. One for each session.
///
/// Before each draft, and before the result ends, the host waits until every player is on standby. A client who waits
/// there repeats its report whenever it finds it cleared, so the host may clear the reports at any time.
class GameResultControllerNetwork : public NetworkBehaviour {
  ENGINE_CLASS(GameResultControllerNetwork, NetworkBehaviour)

 public:
  static constexpr const char* MULTIPLAYER_CURTAIN_SCENE = "WorldMap_Multiplayer_Curtain";
  static constexpr int kMostOptions = 5;

  static inline GameLocal<Ref<GameResultControllerNetwork>> Instance;
  /// None on a client and without a session.
  static Ref<GameResultControllerNetwork> OnHost();

  Replicated<int> initialMoney, gainedMoney;
  Replicated<std::array<NetworkText<32>, kMostOptions>> draftingOptions;  // empty entries are no options
  Replicated<bool> draftingInitiated;
  Replicated<int> tankPartsCount;
  Replicated<float> progress;  // through the mission, 0 to 1
  /// The host has told how the battle ended. Until then, all that stands here is from the one before.
  Replicated<bool> progressInitiated;

  /// On clients, when the host has ended the result.
  WiredEvent<> onWaitSceneLoaded;

  /// On a client whose battle has ended before the host's.
  static bool IsAheadOfHost();

  // The host's calls.
  void RPC_ShowClientCurtainScene();
  void RPC_SetGainedMoney(int gained);
  void RPC_SetInitialMoney(int money);
  void RPC_SetDraftingOptions(int index, std::string value);
  void RPC_DraftingInitiated(bool isInitiated);
  void RPC_SetTankPartsCount(int value);
  void RPC_SetProgress(float value);
  void OpenDraft(const List<std::string>& candidates);
  void CloseDraft();

  /// The host chooses from cards right now. False without a session.
  static bool IsDraftOpen() { return Instance && Instance->draftingInitiated; }
  /// The cards of the open draft, in order.
  List<std::string> DraftingOptions() const;

  /// Counts for whoever sent it, whatever `source` says.
  void RPC_NotifyPlayerStandby(PlayerRef source, bool onStandby);
  bool IsOnStandby(PlayerRef player) const;
  void ResetStandbyStatus();
  void SetTimerActive(bool active);
  /// Everybody who is still there is on standby, or the time is up.
  bool IsAllClientsFinished();

 private:
  void OnSpawned() override;
  void OnDespawned() override { Resign(); }
  void OnDisabled() override { Resign(); }
  void OnUpdate() override;
  void Resign();
  void ForgetLastBattle();
  Routine CheckDraftingClient();

  Ref<GameEvent> onSpawned;

  Replicated<Map<PlayerRef, bool>> _playerStandbyStatus;
  float _currentTimer = 0;
  bool _timerOn = false;
};

}  // namespace gearlock
