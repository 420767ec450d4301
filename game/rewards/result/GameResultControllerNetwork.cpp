/*
 * Carries the figures, drafts and standby marks of a battle's result between the host and its
 * clients. The host sends the rewards with the progress last, then the cards of each draft
 * followed by the flag that opens it. Clients read the replicated values and report standby, and
 * the host checks those marks before it moves on. One instance is kept across scene loads and
 * reached through Instance, which can be null.
 */
#include "game/rewards/result/GameResultControllerNetwork.h"

#include "engine/net/Describe.h"
#include "engine/net/NetworkRunner.h"
#include "game/core/events/GameEvent.h"
#include "game/rewards/result/GameResultController.h"
#include "game/session/Patience.h"
#include "game/session/Role.h"
#include "game/session/matchmaking/Matchmaker.h"
#include "game/session/matchmaking/NetworkConnectionWatcher.h"

namespace gearlock {

DESCRIBE(GameResultControllerNetwork) {
  FIELDS(onSpawned, onWaitSceneLoaded);
  OPERATIONS(ForgetLastBattle);
  REPLICATED(initialMoney, gainedMoney, draftingOptions, draftingInitiated, tankPartsCount, _playerStandbyStatus,
             progress, progressInitiated);
  // Goes to clients alone, since the host sends it while ending its own result.
  REMOTE(RPC_ShowClientCurtainScene, Host, Clients);
  REMOTE(RPC_SetGainedMoney, Host, Everyone);
  REMOTE(RPC_SetInitialMoney, Host, Everyone);
  REMOTE(RPC_SetDraftingOptions, Host, Everyone);
  REMOTE(RPC_DraftingInitiated, Host, Everyone);
  REMOTE(RPC_SetTankPartsCount, Host, Everyone);
  REMOTE(RPC_NotifyPlayerStandby, Anyone, Host);
  REMOTE(RPC_SetProgress, Host, Everyone);
}

void GameResultControllerNetwork::OnSpawned() {
  Logger::Log("Game Result Controller Network Spawned");
  // A second copy removes itself, so the first keeps its state and its listeners.
  if (Instance && Instance != this) return Destroy(Ref<Component>(this));
  Instance = this;
  SceneManager::KeepAcrossLoads(GetObject());
  RaiseIfSet(onSpawned);
}

void GameResultControllerNetwork::Resign() {
  // The check keeps a departing duplicate from clearing the Instance that others still use.
  if (Instance == this) Instance = nullptr;
}

Ref<GameResultControllerNetwork> GameResultControllerNetwork::OnHost() {
  return Role::IsHost() ? Instance.Get() : nullptr;
}

// Rewards.

bool GameResultControllerNetwork::IsAheadOfHost() {
  // Progress is the last figure to be sent, so its flag also stands for the money and the parts. A
  // client without an instance counts as ahead too.
  return Role::IsClient() && !(Instance && Instance->progressInitiated);
}

void GameResultControllerNetwork::ForgetLastBattle() {
  // Only the flag is lowered. The old figures stay until the next result overwrites them.
  if (HasStateAuthority()) progressInitiated = false;
}

void GameResultControllerNetwork::RPC_SetInitialMoney(int money) {
  REMOTE_CALL(RPC_SetInitialMoney, money);
  initialMoney = money;
}

void GameResultControllerNetwork::RPC_SetGainedMoney(int gained) {
  REMOTE_CALL(RPC_SetGainedMoney, gained);
  gainedMoney = gained;
}

void GameResultControllerNetwork::RPC_SetTankPartsCount(int value) {
  REMOTE_CALL(RPC_SetTankPartsCount, value);
  tankPartsCount = value;
}

void GameResultControllerNetwork::RPC_SetProgress(float value) {
  REMOTE_CALL(RPC_SetProgress, value);
  progress = value;
  progressInitiated = true;  // this is sent last
}

void GameResultControllerNetwork::RPC_ShowClientCurtainScene() {
  REMOTE_CALL(RPC_ShowClientCurtainScene);
  onWaitSceneLoaded();
}

// Drafts.

void GameResultControllerNetwork::OpenDraft(const List<std::string>& candidates) {
  // Every slot is written, even with fewer candidates, or cards of an earlier draft would stay in
  // the rest. Candidates beyond kMostOptions are not sent.
  for (int i = 0; i < kMostOptions; ++i) RPC_SetDraftingOptions(i, i < candidates.Count() ? candidates[i] : "");
  // Sent after the cards, because it makes the clients look at them.
  RPC_DraftingInitiated(true);
}

void GameResultControllerNetwork::CloseDraft() {
  RPC_DraftingInitiated(false);
  // The next wait must rest on fresh reports, not on those given for this draft.
  ResetStandbyStatus();
}

void GameResultControllerNetwork::RPC_SetDraftingOptions(int index, std::string value) {
  REMOTE_CALL(RPC_SetDraftingOptions, index, value);
  if (index >= 0 && index < kMostOptions) draftingOptions.Edit()[index] = value;
}

void GameResultControllerNetwork::RPC_DraftingInitiated(bool isInitiated) {
  REMOTE_CALL(RPC_DraftingInitiated, isInitiated);
  draftingInitiated = isInitiated;
  if (HasStateAuthority()) return;
  // Drops a check still pending from the call before, so a quick close and reopen leads to one
  // look at the latest state.
  StopAllRoutines();
  StartRoutine(CheckDraftingClient());
}

Routine GameResultControllerNetwork::CheckDraftingClient() {
  // Leaves a frame for the replicated cards to arrive before they are read.
  co_await NextFrame();
  if (GameResultController::Instance) GameResultController::Instance->FollowHostDraft();
}

List<std::string> GameResultControllerNetwork::DraftingOptions() const {
  List<std::string> options;
  for (const NetworkText<32>& option : draftingOptions.Get())
    if (!option.IsEmpty()) options.Add(option.Text());
  return options;
}

// Standby.

void GameResultControllerNetwork::RPC_NotifyPlayerStandby(PlayerRef source, bool onStandby) {
  REMOTE_CALL(RPC_NotifyPlayerStandby, source, onStandby);
  // The mark is stored under the sender and not under source, so a peer can mark only itself.
  _playerStandbyStatus.Edit().Set(RemoteSender(), onStandby);
}

bool GameResultControllerNetwork::IsOnStandby(PlayerRef player) const { return _playerStandbyStatus->Get(player); }

void GameResultControllerNetwork::ResetStandbyStatus() { _playerStandbyStatus.Edit().Clear(); }

void GameResultControllerNetwork::SetTimerActive(bool active) {
  if (!HasStateAuthority()) return;
  _timerOn = active;
  // Zeroed when switched on and when switched off, so no time carries over into the next wait.
  _currentTimer = 0;
}

void GameResultControllerNetwork::OnUpdate() {
  if (_timerOn) _currentTimer += Time::Delta();
}

bool GameResultControllerNetwork::IsAllClientsFinished() {
  List<PlayerRef> missing = Runner()->ActivePlayers();
  missing.RemoveWhere([this](PlayerRef player) { return IsOnStandby(player); });
  const Ref<NetworkConnectionWatcher> watcher = NetworkConnectionWatcher::Instance;
  // Once the timeout is reached the host goes on even with players missing. Without a watcher
  // there is no such limit, and Patience alone decides how long the missing are waited for.
  if (watcher && _currentTimer >= watcher->DisconnectTimeout())
    LogInfo("[Host] Reach game reward timeout");
  else if (Patience::Holds(missing))
    return false;
  // A positive answer also stops the timer, so the next wait has to start it again.
  SetTimerActive(false);
  return true;
}

}  // namespace gearlock
