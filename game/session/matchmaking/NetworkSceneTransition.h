#pragma once
#include "engine/net/NetworkBehaviour.h"
#include "game/core/Core.h"

namespace gearlock {

class GameEvent;
class PrefabDatabase;

/// The host leads every client through the scene changes of a run, and waits for their reports on the world map.
class NetworkSceneTransition : public NetworkBehaviour {
  ENGINE_CLASS(NetworkSceneTransition, NetworkBehaviour)

 public:
  static constexpr float WAIT_TIMEOUT = 45;  // scaled seconds

  /// Set while it is spawned.
  static inline GameLocal<Ref<NetworkSceneTransition>> Instance;

  Replicated<bool> MapHasGenerated;

  /// Host: goes ahead; the clients follow once they hold the map's data.
  void StartToWorldMap();
  /// Host: `onFinished` runs when every client has built the map, or has had its time.
  void StartOpenWorldMapCurtain(Callback<void()> onFinished);
  /// The host has opened the curtain of the map that is shown or on its way.
  bool IsMapOpen() const { return _isMapOpen; }

  // A client's reports. They count for whoever sent them, whatever `player` says.
  void RPC_ClientNotifyDBReady(PlayerRef player, std::string databaseName);
  void RPC_ClientNotifyWorldInstantiated(PlayerRef player, bool instantiated, std::string databaseName);

  // The host's commands.
  void RPC_MainMenuToWorldMap();
  void RPC_OpenWorldMapCurtain();
  void RPC_BattleToWorldMap();
  void RPC_SetMapHasGenerated(bool generated);
  void RPC_OpenVersusTransition();
  void RPC_MainMenuLaunchTank();

 private:
  /// The names of the databases that each client has reported.
  using Reports = Map<PlayerRef, List<std::string>>;

  void OnSpawned() override;
  void OnDespawned() override;

  void Reset();
  Routine WaitForMapData();
  Routine WaitForBuiltMaps(Callback<void()> onFinished);
  Routine WaitForClients(const Reports* reports, Routine before);
  bool IsAllPlayerReady(const Reports& reports) const;
  bool IsMapDatabase(const std::string& name) const;

  List<Ref<PrefabDatabase>> _mapPrefabDatabases;
  Ref<GameEvent> _nextGameTrigger;
  Ref<GameEvent> _launchTankTrigger;

  Reports _playerReadyWorldMapData;
  Reports _playerWorldMapInstantiateFinished;
  Routine _dataWait;
  bool _isMapOpen = false;
};

}  // namespace gearlock
