/*
 * Keeps host and clients in step through scene changes: the host sends commands, and clients
 * report by database name what they have loaded and built. Each kind of report has its own map,
 * which the host polls every frame until no player is worth waiting for or the time is up. The
 * wait for built maps begins only after the wait for data has ended, so the two run in sequence
 * even if both are requested at once. Spawning and despawning clear the reports and stop the
 * waits, so nothing carries over from one session to the next.
 */
#include "game/session/matchmaking/NetworkSceneTransition.h"

#include "engine/net/Describe.h"
#include "engine/net/NetworkRunner.h"
#include "game/core/events/GameEvent.h"
#include "game/gameplay/GameplayPlayerCharacterManager.h"
#include "game/replication/WorldMapTankBehaviorRPC.h"
#include "game/scenes/SceneTransitionController.h"
#include "game/session/Patience.h"
#include "game/session/spawn/PrefabDatabase.h"
#include "game/worldmap/view/WorldMapController.h"

namespace gearlock {

DESCRIBE(NetworkSceneTransition) {
  FIELDS(_mapPrefabDatabases, _nextGameTrigger, _launchTankTrigger);
  OPERATIONS(StartToWorldMap);
  REPLICATED(MapHasGenerated);
  REMOTE(RPC_ClientNotifyDBReady, Clients, Host);
  REMOTE(RPC_ClientNotifyWorldInstantiated, Clients, Host);
  REMOTE(RPC_MainMenuToWorldMap, Host, Clients);
  REMOTE(RPC_OpenWorldMapCurtain, Host, Everyone);
  REMOTE(RPC_BattleToWorldMap, Host, Clients);
  REMOTE(RPC_SetMapHasGenerated, Host, Everyone);
  REMOTE(RPC_OpenVersusTransition, Host, Everyone);
  REMOTE(RPC_MainMenuLaunchTank, Host, Everyone);
}

static Ref<SceneTransitionController> TransitionsOrWarning() {
  if (!SceneTransitionController::Instance)
    Logger::LogWarning(
        "[Client] Fail to transition from main menu to world map: Scene Transition Controller Instance is null");
  return SceneTransitionController::Instance;
}

void NetworkSceneTransition::OnSpawned() {
  Logger::Log("Scene Transition NetworkBehavior is spawned properly");
  // A second copy never takes over Instance. Only the side with authority may despawn it;
  // elsewhere it is left alone until that despawn arrives.
  if (Instance && Instance != this) {
    if (HasStateAuthority()) Runner()->Despawn(Network());
    return;
  }
  Instance = this;
  Reset();
  SceneManager::KeepAcrossLoads(GetObject());
}

void NetworkSceneTransition::OnDespawned() {
  // A surplus copy that despawns must not clear the registration of the one in use.
  if (Instance == this) {
    Instance = nullptr;
    Reset();
  }
  Logger::Log("Transition Scene Network is Despawned");
}

void NetworkSceneTransition::Reset() {
  // A wait stopped here neither sends its command nor calls its onFinished.
  StopAllRoutines();
  MapHasGenerated = false;
  _isMapOpen = false;
  _playerReadyWorldMapData.Clear();
  _playerWorldMapInstantiateFinished.Clear();
}

// The host's waits.

void NetworkSceneTransition::StartToWorldMap() {
  // A repeated request during the wait is ignored, so the scene change and the command to the
  // clients happen once.
  if (HasStateAuthority() && !_dataWait.IsRunning()) _dataWait = StartRoutine(WaitForMapData());
}

Routine NetworkSceneTransition::WaitForMapData() {
  if (auto transitions = TransitionsOrWarning()) transitions->ChangeSceneMainMenuToWorldMap();
  Logger::Log("[Host] waiting map data to be ready");
  // The reports go in by pointer because they keep arriving while the routine sleeps; a copy would
  // never change. The empty routine means there is nothing to wait for first.
  co_await WaitForClients(&_playerReadyWorldMapData, {});
  RPC_MainMenuToWorldMap();
}

void NetworkSceneTransition::StartOpenWorldMapCurtain(Callback<void()> onFinished) {
  // Without authority nothing starts and onFinished is never called. The routine takes the
  // callback by value, so it outlives this call.
  if (HasStateAuthority()) StartRoutine(WaitForBuiltMaps(std::move(onFinished)));
}

Routine NetworkSceneTransition::WaitForBuiltMaps(Callback<void()> onFinished) {
  Logger::Log("[Host] waiting all clients finished instantiating world map");
  co_await WaitForClients(&_playerWorldMapInstantiateFinished, _dataWait);
  Logger::Log("[Host] all clients have finished instantiate world map ");
  onFinished();
}

/// Begins with the end of `before`: clients build no map until the wait for its data has let them go.
Routine NetworkSceneTransition::WaitForClients(const Reports* reports, Routine before) {
  co_await Seconds(0.2f);
  while (before.IsRunning()) co_await NextFrame();
  Logger::Log(fmt::format("[Host] start timeout time: {}s", WAIT_TIMEOUT));
  // The deadline is set only once the earlier wait is over, so a slow data phase takes nothing
  // from the 45 seconds for building.
  const double deadline = Time::NowExact() + WAIT_TIMEOUT;
  while (!IsAllPlayerReady(*reports)) {
    // Running out of time ends the routine just as success does, and the caller carries on either
    // way. Only the log line below tells the two apart.
    if (Time::NowExact() > deadline) co_return;
    co_await NextFrame();
  }
  Logger::Log("[Host] all players are ready");
}

/// Or not worth waiting for any longer.
bool NetworkSceneTransition::IsAllPlayerReady(const Reports& reports) const {
  // Starts from all active players and strikes out the local one and those who have reported every
  // listed database. With databases A and B, a client that has reported only A stays missing.
  // Empty slots in the list are skipped, and with no databases nobody is missing.
  List<PlayerRef> missing = Runner()->ActivePlayers();
  missing.RemoveWhere([&](PlayerRef player) {
    const List<std::string> names = reports.Get(player);
    const auto isAwaited = [&](const Ref<PrefabDatabase>& database) {
      return database && !names.Contains(database->Name());
    };
    return player == Runner()->LocalPlayer() || !_mapPrefabDatabases.Any(isAwaited);
  });
  // Players can still be missing when this returns true: Patience decides whether they are worth
  // holding the others up for.
  return !Patience::Holds(missing);
}

// The clients' reports.

bool NetworkSceneTransition::IsMapDatabase(const std::string& name) const {
  return _mapPrefabDatabases.Any([&](const Ref<PrefabDatabase>& each) { return each && each->Name() == name; });
}

void NetworkSceneTransition::RPC_ClientNotifyDBReady(PlayerRef player, std::string databaseName) {
  REMOTE_CALL(RPC_ClientNotifyDBReady, player, databaseName);
  // The sender is taken from the call itself, so a client cannot report on behalf of another by
  // passing a different player.
  const PlayerRef client = RemoteSender();
  List<std::string>& names = _playerReadyWorldMapData.GetOrAdd(client);
  // Names outside the host's own list are dropped, and repeats are ignored, so a list holds each
  // name at most once.
  if (!IsMapDatabase(databaseName) || names.Contains(databaseName)) return;
  names.Add(databaseName);
  Logger::Log(fmt::format("[Client-Host] Client {} notify to host database {} is ready", client.id, databaseName));
}

void NetworkSceneTransition::RPC_ClientNotifyWorldInstantiated(PlayerRef player, bool instantiated,
                                                               std::string databaseName) {
  REMOTE_CALL(RPC_ClientNotifyWorldInstantiated, player, instantiated, databaseName);
  const PlayerRef client = RemoteSender();
  List<std::string>& names = _playerWorldMapInstantiateFinished.GetOrAdd(client);
  // Skips reports that change nothing: true for a name already listed, or false for one that is
  // not. A false for a listed name withdraws it, and the client counts as missing again.
  if (!IsMapDatabase(databaseName) || names.Contains(databaseName) == instantiated) return;
  if (instantiated) {
    names.Add(databaseName);
    Logger::Log(fmt::format("[Client-Host] Client {} have finished enable {}", client.id, databaseName));
  } else {
    names.Remove(databaseName);
    Logger::Log(fmt::format("[Client-Host] Client {} disable {}", client.id, databaseName));
  }
}

// The host's commands.

void NetworkSceneTransition::RPC_MainMenuToWorldMap() {
  REMOTE_CALL(RPC_MainMenuToWorldMap);
  Logger::Log("[Client] Receive command to transition main menu to world map");
  _isMapOpen = false;
  if (auto transitions = TransitionsOrWarning()) transitions->ChangeSceneMainMenuToWorldMap();
}

void NetworkSceneTransition::RPC_OpenWorldMapCurtain() {
  REMOTE_CALL(RPC_OpenWorldMapCurtain);
  Logger::Log("[Client] Receive command to open world map curtain");
  // Set before the map is looked up, so that a map that is absent or inactive now can still learn
  // through IsMapOpen that the curtain is open.
  _isMapOpen = true;
  const Ref<WorldMapController> map = WorldMapController::Instance;
  if (!map) Logger::LogWarning("[Client] Fail to open world map: World Map Controller Instance is null");
  if (map && map->IsActiveAndEnabled()) map->NetworkStartWorldMap();
}

void NetworkSceneTransition::RPC_BattleToWorldMap() {
  REMOTE_CALL(RPC_BattleToWorldMap);
  Logger::Log("[Client] Receive command to next game");
  _isMapOpen = false;
  RaiseIfSet(_nextGameTrigger);
}

void NetworkSceneTransition::RPC_SetMapHasGenerated(bool generated) {
  REMOTE_CALL(RPC_SetMapHasGenerated, generated);
  MapHasGenerated = generated;
  Logger::Log(fmt::format("[Client] Receive info map has generated: {}", generated));
}

void NetworkSceneTransition::RPC_OpenVersusTransition() {
  REMOTE_CALL(RPC_OpenVersusTransition);
  Logger::Log("[Client] Receive command open versus view transition");
  if (auto transitions = TransitionsOrWarning()) transitions->NetworkOpenVersusView();
  if (const auto players = GameplayPlayerCharacterManager::InScene()) players->FollowHost();
  const Ref<WorldMapTankBehaviorRPC> relay = WorldMapTankBehaviorRPC::Instance;
  // Every peer runs this command, but only the one with authority over the relay resets its flag.
  if (relay && relay->HasStateAuthority()) relay->ArenaInitiated = false;
}

void NetworkSceneTransition::RPC_MainMenuLaunchTank() {
  REMOTE_CALL(RPC_MainMenuLaunchTank);
  Logger::Log("[Client] Receive command to launch tank");
  RaiseIfSet(_launchTankTrigger);
}

}  // namespace gearlock
