#pragma once
#include "engine/net/Player.h"
#include "game/core/Core.h"

namespace gearlock {

class TankStateNetworkController;

/// On the host, spawns the relays and mirrors of the gameplay scene. One whose template is not set is left out.
class GameplayNetworkingInstantiator : public Component {
  ENGINE_CLASS(GameplayNetworkingInstantiator, Component)

 public:
  static inline GameLocal<Ref<GameplayNetworkingInstantiator>> Instance;

  /// Those that a battle has once.
  void InstantiateScriptRPC();

  // `network_id` is the player who gets the input authority.
  void SpawnPlayerCharacterRPC(int network_id);
  void SpawnProjectileMgrRPC(int network_id);
  void SpawnHealthTankNetworkController(int network_id);
  void SpawnTankStateNetworkController(int network_id);
  void SpawnMachineControllerNetwork(int network_id);
  void SpawnComboViewNetwork(int network_id);
  void SpawnEnemyNetworkMgr(int network_id);
  void SpawnBlueprintItemViewNetwork(int network_id, Ref<SceneObject> ObjListen);

  void SendOverrideAnimation(const std::string& state, const std::string& animationClip, bool isAlly);
  /// No player when the session has none of that id.
  static PlayerRef GetPlayerRef(int playerId);

 private:
  void OnWake() override { Instance = this; }

  Ref<SceneObject> GameplayPlayerCharacterRPCPrefab, ProjectileMgrRPCPrefab, HealthTankNetworkControllerPrefab,
      TankStateNetworkControllerPrefab, BlueprintItemViewNetworkPrefab, MachineControllerNetworkPrefab,
      ComboViewNetworkPrefab, EnemyNetworkMgrPrefab;

  Ref<TankStateNetworkController> TankStateNetworkAlly, TankStateNetworkEnemy;
};

}  // namespace gearlock
