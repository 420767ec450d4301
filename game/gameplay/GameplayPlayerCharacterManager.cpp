/*
 * Brings the heroes into a battle and starts it when the peers are ready or the waiting has lasted
 * too long. Without a session, stored players are copied into the scene at once. In a session
 * there are two waits, for the scenes and then for the bound players; they share one timer, ready
 * list and routine, which EndWait resets. After the first wait guests send their record as text,
 * while the host spawns networked parts for each player and passes the records on.
 */
#include "game/gameplay/GameplayPlayerCharacterManager.h"

#include "engine/data/Text.h"
#include "engine/net/NetworkRunner.h"
#include "engine/ui/Canvas.h"
#include "game/battle/hud/UICharHealthController.h"
#include "game/battle/hud/UIPlayerOnboardingController.h"
#include "game/battle/sound/GameplaySoundController.h"
#include "game/character/CharacterController.h"
#include "game/character/CharacterHands.h"
#include "game/character/CharacterView.h"
#include "game/data/registry/PlayerDataSet.h"
#include "game/data/registry/PlayerDataVariable.h"
#include "game/data/registry/VariableGetter.h"
#include "game/gameplay/GameplaySceneController.h"
#include "game/gameplay/grid/GrabableIndicator.h"
#include "game/replication/GameplayNetworkingInstantiator.h"
#include "game/replication/GameplayPlayerCharacterRPC.h"
#include "game/replication/MachineControllerNetwork.h"
#include "game/replication/ProjectileMgrRPC.h"
#include "game/session/Patience.h"
#include "game/session/Role.h"
#include "game/session/matchmaking/Matchmaker.h"
#include "game/session/matchmaking/NetworkSceneTransition.h"
#include "game/tank/scrap/ProjectileBlueprintController.h"
#include "game/tank/scrap/ProjectileCrafter.h"

namespace gearlock {

DESCRIBE(GameplayPlayerCharacterManager) {
  FIELDS(playerCanvas, activePlayerDataSet, charControllerPrefab, grabableIndicatorPrefab, playerHealthControllerPrefab,
         playerOnboardingPrefab, gameplayNetworkingInstantiator, gameplaySceneController);
  REQUIRED(playerCanvas, activePlayerDataSet, gameplayNetworkingInstantiator, gameplaySceneController);
  OPERATIONS(CreateCharacter, OnMixerPlayerJoin, OnMixerPlayerLeave);
}

namespace {

// Seconds that the peers are given. What they wait for is reported, so that these only smooth the way: whoever loads a
// little longer still hears the others' reports, and needs no second round. All of them pass behind the gates.
constexpr float kReportDelay = 4, kRecordDelay = 1, kSpawnDelay = 2, kBindDelay = 2, kAmmoDelay = 2;

// Needs a Matchmaker that has a runner; ActivePlayerCount, OnEnabled and IsWaitOver check for a
// session before they come here.
NetworkRunner& Runner() { return *Matchmaker::Instance->Runner(); }

int ActivePlayerCount() { return Role::IsConnected() ? Runner().ActivePlayers().Count() : 0; }

std::string WithoutSeparators(std::string text) {
  // Both characters divide the fields of a record. Left in a name, they would shift what follows
  // when ReadPlayerRecord splits the text; "a#b|c" becomes "abc".
  std::erase_if(text, [](char c) { return c == '#' || c == '|'; });
  return text;
}

}  // namespace

Ref<GameplayPlayerCharacterManager> GameplayPlayerCharacterManager::InScene() {
  return SceneManager::FindFirst<Self>(true);
}

// Without a session

void GameplayPlayerCharacterManager::CreateCharacter() {
  // In a session SpawnChain does this work with networked objects.
  if (Role::IsConnected()) return;
  for (const Ref<PlayerDataVariable>& player : List(activePlayerDataSet->items)) SpawnChar(player->id(), player, true);
}

void GameplayPlayerCharacterManager::SpawnChar(int player_num, Ref<PlayerDataVariable> playerDataVariable,
                                               bool inputenabled) {
  const CopyPlace here{.parent = &GetObject()}, onScreen{.parent = &playerCanvas->GetObject()};
  const Ref<GrabableIndicator> indicator = Copy(grabableIndicatorPrefab, here);
  indicator->GetObject().SetName("GrabableIndicator" + std::to_string(player_num));
  // Kept in the list so that SetMixerControlled and ControllerOf can find the hero later.
  const Ref<CharacterController> controller = controllers.Add(Copy(charControllerPrefab, here));
  controller->GetObject().SetName("CharacterController" + std::to_string(player_num));
  controller->InitPlayerCharacter(playerDataVariable, indicator, inputenabled);

  Copy(playerHealthControllerPrefab, onScreen)->SetModel(UICharHealthModel::OfPlayer(player_num));
  Copy(playerOnboardingPrefab, onScreen)->Init(player_num);
}

void GameplayPlayerCharacterManager::SetMixerControlled(bool isControlled) {
  for (const Ref<CharacterController>& controller : controllers)
    if (controller && controller->playerData()->isUsingMixer())
      controller->characterView()->SetMixerControlled(isControlled);
}

Routine GameplayPlayerCharacterManager::SetInputFalse(Ref<CharacterController> newController) {
  // The caller goes on before the input is off; the change lands a frame later.
  co_await NextFrame();
  newController->characterView()->ToggleInput(false);
  newController->characterView()->network_char = true;
}

// The record of a player

std::string GameplayPlayerCharacterManager::SetPlayerDataVariable(int player_id, int id, const std::string& mixerId,
                                                                  const std::string& usedCharacter, bool isUsingMixer,
                                                                  Color playerColor, int player_num) {
  // Three groups, for identity, color and network number, such as 2#2#ab#Hero#0|1#0#0#1|7.
  // ReadPlayerRecord relies on this order, so the two have to change together.
  return FormatPattern("{0}#{1}#{2}#{3}#{4}|{5}#{6}#{7}#{8}|{9}", player_id, id, WithoutSeparators(mixerId),
                       WithoutSeparators(usedCharacter), isUsingMixer ? 1 : 0, playerColor.r, playerColor.g,
                       playerColor.b, playerColor.a, player_num);
}

std::optional<GameplayPlayerCharacterManager::PlayerRecord> GameplayPlayerCharacterManager::ReadPlayerRecord(
    std::string_view text) {
  const std::vector<std::string> groups = Split(text, "|");
  // Too few groups or fields refuse the record, while surplus ones are ignored. All tests come
  // before the asset is created, so a refusal leaves nothing to clean up.
  if (groups.size() < 3) return {};
  const std::vector<std::string> who = Split(groups[0], "#"), shades = Split(groups[1], "#");
  if (who.size() < 5 || shades.size() < 4) return {};
  const std::optional<int> id = ParseInt(who[1]), mixerFlag = ParseInt(who[4]), networkId = ParseInt(groups[2]);
  if (!ParseInt(who[0]) || !id || !mixerFlag || !networkId) return {};
  // A well-formed record can still name an id or a hero that this peer does not know.
  if (!VariableGetter::GetPlayerHealth(*id) || !CharacterView::FindHeroTemplate(who[3])) return {};
  float color[4];
  for (size_t i = 0; i < 4; ++i) {
    const std::optional<float> shade = ParseFloat(shades[i]);
    if (!shade || !std::isfinite(*shade)) return {};
    color[i] = *shade;
  }

  // Passes to the caller with the record; NetworkSpawn destroys it when it turns the record down.
  const Ref<PlayerDataVariable> data = AssetStore::Create<PlayerDataVariable>();
  data->SetId(*id);
  data->SetMixerId(who[2]);
  data->SetUsedCharacter(who[3]);
  data->SetUsingMixer(*mixerFlag == 1);
  data->SetPlayerColor({color[0], color[1], color[2], color[3]});
  return PlayerRecord{data, *networkId};
}

// In a session

PlayerRef GameplayPlayerCharacterManager::GetPlayerRef(int playerId) { return Matchmaker::FindPlayer(playerId); }

PlayerRef GameplayPlayerCharacterManager::localPlayerRef() { return Runner().LocalPlayer(); }

Ref<GameplayPlayerCharacterRPC> GameplayPlayerCharacterManager::GetRpcScript(int network_id) {
  for (const auto& relay : SceneManager::FindAll<GameplayPlayerCharacterRPC>(true))
    if (relay->InputAuthority().id == network_id) return relay;
  // Throwing spares callers a null check: SetAllRPC uses the result directly.
  throw std::runtime_error("player " + std::to_string(network_id) + " holds no player relay");
}

void GameplayPlayerCharacterManager::OnEnabled() {
  if (!Role::IsConnected()) return;
  // Removing the handler first keeps it registered once, however often the component is enabled.
  Runner().Ended -= {this, &Self::HandleOnDisconnected};
  Runner().Ended += {this, &Self::HandleOnDisconnected};
}

void GameplayPlayerCharacterManager::OnStart() {
  if (!Role::IsConnected()) return;
  Matchmaker::Instance->GameplayPlayerCharacterManager_ = this;
  Runner().AddCallbacks(this);
  if (Runner().IsHost()) gameplayNetworkingInstantiator->InstantiateScriptRPC();
  // A host without guests has nobody to wait for and goes straight to spawning. Otherwise the host
  // reports its scene like the guests do.
  if (Runner().IsHost() && ActivePlayerCount() == 1)
    EndSceneWait();
  else
    StartRoutine(ReportSceneReady());
}

void GameplayPlayerCharacterManager::OnUpdate() {
  if (setTimerTransitionOn) currentTimer += Time::Delta();
}

void GameplayPlayerCharacterManager::HandleOnDisconnected(Ref<NetworkRunner>, SessionEnd) {
  EndWait();
  // Reaches the spawn chains too, so no half-built player is continued after the session.
  StopAllRoutines();
}

void GameplayPlayerCharacterManager::StartTimeoutTimer(bool start) {
  currentTimer = 0;
  setTimerTransitionOn = start;
}

void GameplayPlayerCharacterManager::CountIn(PlayerRef player) {
  if (!readyPlayerList.Contains(player)) readyPlayerList.Add(player);
  // The old wait is stopped because both callers start a new one right afterwards. A player who
  // reports twice is listed once.
  _currentWaitCorout.Stop();
}

bool GameplayPlayerCharacterManager::IsWaitOver() const {
  if (!Role::IsConnected()) return false;
  // Taken from the runner at each check, so nobody waits for a player who has left. With players
  // 1, 2 and 3 in the session and 1 and 3 ready, just 2 is missing.
  List<PlayerRef> missing = Runner().ActivePlayers();
  missing.RemoveWhere([this](PlayerRef player) { return readyPlayerList.Contains(player); });
  return currentTimer >= NETWORK_READY_TIMEOUT || !Patience::Holds(missing);
}

void GameplayPlayerCharacterManager::EndWait() {
  StartTimeoutTimer(false);
  readyPlayerList.Clear();
  // Both wait routines come here from inside themselves and still have work to do, so they depend
  // on Stop letting the current step finish.
  _currentWaitCorout.Stop();
}

// The first wait: every peer has its scene

Routine GameplayPlayerCharacterManager::ReportSceneReady() {
  co_await Seconds(kReportDelay);
  Matchmaker::Instance->BroadcastGameplaySceneReady(localPlayerRef());
}

void GameplayPlayerCharacterManager::CountPlayerReady(int senderID) {
  const PlayerRef sender = GetPlayerRef(senderID);
  // Reports from unknown players, or after the first wait has ended, must not start the timer
  // again.
  if (!sender || _hasSceneWaitEnded) return;
  CountIn(sender);
  // Every accepted report sets the timer back to zero, so a peer that is still loading has the
  // full timeout from the latest report on.
  StartTimeoutTimer(true);
  _currentWaitCorout = StartRoutine(WaitAllPlayersReady());
}

Routine GameplayPlayerCharacterManager::WaitAllPlayersReady() {
  co_await Until([this] { return IsWaitOver(); });
  EndSceneWait();
}

void GameplayPlayerCharacterManager::EndSceneWait() {
  // Reached from a lone host, from the finished wait and from PlayerSpawnedFinish. The flag lets
  // the first through, so the host spawns once and a guest sends its record once.
  if (std::exchange(_hasSceneWaitEnded, true)) return;
  EndWait();
  StartRoutine(Runner().IsHost() ? SpawnAsHost() : SendOwnPlayer());
}

Routine GameplayPlayerCharacterManager::SendOwnPlayer() {
  co_await Seconds(kRecordDelay);
  // One player per peer takes part in a session: the first local one. It is looked up after the
  // delay, so no reference is held across it.
  const PlayerDataVariable& own = *activePlayerDataSet->FirstLocalPlayer();
  Matchmaker::Instance->BroadcastSpawnPlayerData(own.id(), own.id(), own.mixerId(), own.usedCharacter(),
                                                 own.isUsingMixer(), own.GetPlayerColor(), localPlayerRef().id);
}

Routine GameplayPlayerCharacterManager::SpawnAsHost() {
  ServerSpawned = true;
  const Ref<PlayerDataVariable> own = activePlayerDataSet->FirstLocalPlayer();
  // This just starts the chain, whose first delay runs beside the ammo delay below. About two
  // seconds on, the first part is spawned and the ammo is set, neither waiting for the other.
  SpawnGrabableIndicators(own->id(), localPlayerRef().id, own);
  if (ActivePlayerCount() > 1) {
    if (const auto relay = SceneManager::FindFirst<ProjectileMgrRPC>()) relay->SendDirectionCannon();
    if (const auto relay = SceneManager::FindFirst<MachineControllerNetwork>()) relay->SetSyncMachines();
  }
  co_await Seconds(kAmmoDelay);
  if (const auto blueprints = SceneManager::FindFirst<ProjectileBlueprintController>()) blueprints->StartSetAmmo();
  if (const auto sound = SceneManager::FindFirst<GameplaySoundController>()) sound->SendAudioData();
}

void GameplayPlayerCharacterManager::NetworkSpawn(const std::string& playerdata, int senderID) {
  // A player who already has an entry is passed over, so a repeated record brings no second hero.
  if (Role::IsClient() || _spawned.Find(PlayerRef{senderID})) return;
  const std::optional<PlayerRecord> record = ReadPlayerRecord(playerdata);
  // The number in the record has to be the sender's own, or one peer could bring in a hero in the
  // name of another.
  if (record && record->networkId == senderID)
    return SpawnGrabableIndicators(record->data->id(), senderID, record->data);
  if (record) AssetStore::Destroy(record->data);
  LogWarning("The record that player " + std::to_string(senderID) + " sent is not sound");
}

void GameplayPlayerCharacterManager::SpawnGrabableIndicators(int, int network_id,
                                                             Ref<PlayerDataVariable> playerDataVariable) {
  const PlayerRef owner = GetPlayerRef(network_id);
  if (!owner || !Runner().IsHost() || _spawned.Find(owner)) return;
  // The empty entry claims the player before the chain starts. During the delay it turns away a
  // second request, and OnPlayerLeft can cancel the chain by removing it.
  _spawned.Set(owner, {});
  StartRoutine(SpawnChain(owner, playerDataVariable));
}

Routine GameplayPlayerCharacterManager::SpawnChain(PlayerRef owner, Ref<PlayerDataVariable> data) {
  co_await Seconds(kSpawnDelay);
  const List<Ref<Component>> templates{grabableIndicatorPrefab, charControllerPrefab, playerHealthControllerPrefab,
                                       playerOnboardingPrefab};
  for (const Ref<Component>& part : templates) {
    // Asked again after each wait, because the player may have left meanwhile. The parts spawned
    // so far are in the entry, from which OnPlayerLeft despawns them.
    if (!_spawned.Find(owner)) co_return;
    const Ref<NetworkObject> spawned = Runner().Spawn(part, {}, {}, owner);
    _spawned.Find(owner)->Add(spawned);
    Runner().SetPlayerObject(localPlayerRef(), spawned);
    co_await NextFrame();
  }
  co_await Seconds(kBindDelay);
  // Comes about four seconds and four frames after the claim: the spawn delay, one frame for each
  // part, then the bind delay.
  if (_spawned.Find(owner)) SetAllRPC(data->id(), owner.id, *data);
}

void GameplayPlayerCharacterManager::SetAllRPC(int currentPlayerId, int network_id, const PlayerDataVariable& data) {
  // The host's own relay carries all four messages; network_id tells the receivers whose parts are
  // meant.
  GameplayPlayerCharacterRPC& relay = *GetRpcScript(localPlayerRef().id);
  relay.RPCSpawnIndicatorsAction(network_id);
  relay.RPCSpawnControlAction(network_id,
                              SetPlayerDataVariable(currentPlayerId, data.id(), data.mixerId(), data.usedCharacter(),
                                                    data.isUsingMixer(), data.GetPlayerColor(), network_id));
  relay.RPCSpawnHealthUI(currentPlayerId, network_id);
  relay.RPCSpawnOnboardingUI(currentPlayerId, network_id);
}

int GameplayPlayerCharacterManager::PlayerNumberOf(int network_id, int currentPlayerId) {
  if (network_id == localPlayerRef().id) return currentPlayerId;
  // A stored number is kept for as long as the guest stays; 0 stands for none.
  if (const int known = _guestNumbers.Get(network_id)) return known;
  List<int> taken{activePlayerDataSet->FirstLocalPlayer()->id()};
  for (const auto& [guest, number] : _guestNumbers) taken.Add(number);
  // The guest's own number is tried first, then 1 to 4. If the local player has 1 and two guests
  // also bring 1, the first guest gets 2 and the second 3. With all of them taken, the guest's own
  // number is returned without being stored.
  for (const int number : {currentPlayerId, 1, 2, 3, 4})
    if (!taken.Contains(number)) return _guestNumbers.GetOrAdd(network_id) = number;
  return currentPlayerId;
}

// The second wait: every player is bound on this peer

void GameplayPlayerCharacterManager::PlayerSpawnedFinish(int sourceID) {
  const PlayerRef source = GetPlayerRef(sourceID);
  if (!source) return;
  if (_hasBattleStarted) return BringInLatecomer(source);
  EndSceneWait();  // a peer that missed a report still has to bring its own player in
  CountIn(source);
  // Unlike in the first wait, later reports do not reset the timer, so one timeout covers the
  // whole of this wait.
  if (!setTimerTransitionOn) StartTimeoutTimer(true);
  _currentWaitCorout = StartRoutine(WaitSpawnFinished());
}

Routine GameplayPlayerCharacterManager::WaitSpawnFinished() {
  co_await Until([this] { return IsWaitOver(); });
  // From here on PlayerSpawnedFinish hands a newly bound player to BringInLatecomer instead of
  // counting it.
  _hasBattleStarted = true;
  EndWait();
  if (const Ref<NetworkSceneTransition> transition = *NetworkSceneTransition::Instance; transition && Runner().IsHost())
    transition->RPC_OpenVersusTransition();
  gameplaySceneController->StartFromNetwork();
  for (const Ref<ProjectileCrafter>& spawner : SceneManager::FindAll<ProjectileCrafter>()) spawner->startSpawn = true;
}

void GameplayPlayerCharacterManager::FollowHost() {
  constexpr float kLeeway = 0.3f;  // seconds, for those who are just being bound here
  // Leaves at most 0.3 seconds of a running wait, and max never turns the timer back. Were the
  // timeout 10, a timer at 4 would jump to 9.7 and one at 9.9 would stay.
  if (Role::IsClient()) currentTimer = std::max(currentTimer, NETWORK_READY_TIMEOUT - kLeeway);
}

// Coming and going during the battle

Ref<CharacterController> GameplayPlayerCharacterManager::ControllerOf(PlayerRef player) const {
  for (const Ref<CharacterController>& controller : controllers)
    if (controller && controller->InputAuthority() == player) return controller;
  return {};
}

/// The countdown, with which the others dropped in, is over.
void GameplayPlayerCharacterManager::BringInLatecomer(PlayerRef player) {
  const Ref<CharacterController> controller = ControllerOf(player);
  // An active view means that the hero is already in play, so a repeated report does not place it
  // anew or replay the intro.
  if (!controller || controller->characterView()->GetObject().IsActiveSelf()) return;
  controller->InitiatePosition();
  controller->AnimateIntro();
}

void GameplayPlayerCharacterManager::OnPlayerLeft(Ref<NetworkRunner> runner, PlayerRef player) {
  if (player == runner->LocalPlayer()) return;  // the session ends
  if (const Ref<CharacterController> controller = ControllerOf(player)) {
    controller->characterView()->Hands().LoseHeldItem();  // or it would go with the hero
    controllers.Remove(controller);
  }
  for (const Ref<NetworkObject>& object : _spawned.Get(player)) runner->Despawn(object);
  // Without its entry a SpawnChain still under way ends at its next check. Dropping the guest's
  // number frees it for whoever joins next.
  _spawned.Remove(player);
  _guestNumbers.Remove(player.id);
}

}  // namespace gearlock
