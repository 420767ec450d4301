#include "game/replication/GameplayNetworkingInstantiator.h"

#include "game/replication/SpawnForHost.h"
#include "game/replication/mirrors/ComboViewNetwork.h"
#include "game/replication/mirrors/TankStateNetworkController.h"

namespace gearlock {

DESCRIBE(GameplayNetworkingInstantiator) {
  FIELDS(GameplayPlayerCharacterRPCPrefab, ProjectileMgrRPCPrefab, HealthTankNetworkControllerPrefab,
         TankStateNetworkControllerPrefab, BlueprintItemViewNetworkPrefab, MachineControllerNetworkPrefab,
         ComboViewNetworkPrefab, EnemyNetworkMgrPrefab);
  OPERATIONS(SendOverrideAnimation);
}

void GameplayNetworkingInstantiator::InstantiateScriptRPC() {
  if (!Matchmaker::IsHost()) return;
  const PlayerRef host = Matchmaker::Instance->Runner()->LocalPlayer();
  SpawnForHost(GameplayPlayerCharacterRPCPrefab, host);
  SpawnForHost(ProjectileMgrRPCPrefab, host);
  SpawnForHost(HealthTankNetworkControllerPrefab, host);
  TankStateNetworkAlly = SpawnTankStateNetworkController(host, true);
  TankStateNetworkEnemy = SpawnTankStateNetworkController(host, false);
  SpawnForHost(MachineControllerNetworkPrefab, host);
  if (const auto combo = SpawnForHost<ComboViewNetwork>(ComboViewNetworkPrefab, host)) combo->Init();
  SpawnForHost(EnemyNetworkMgrPrefab, host);
}

Ref<TankStateNetworkController> GameplayNetworkingInstantiator::SpawnTankStateNetworkController(PlayerRef host,
                                                                                                bool isAlly) {
  const auto mirror = SpawnForHost<TankStateNetworkController>(TankStateNetworkControllerPrefab, host);
  if (mirror) mirror->Init(isAlly);
  return mirror;
}

void GameplayNetworkingInstantiator::SpawnBlueprintItemViewNetwork(int network_id, Ref<SceneObject> ObjListen) {
  if (const auto mirror = SpawnForHost<ViewMirror>(BlueprintItemViewNetworkPrefab, GetPlayerRef(network_id)))
    mirror->InitForHost(ObjListen);
}

void GameplayNetworkingInstantiator::SendOverrideAnimation(const std::string& state, const std::string& animationClip,
                                                           bool isAlly) {
  if (const auto mirror = isAlly ? TankStateNetworkAlly : TankStateNetworkEnemy)
    mirror->SendOverrideAnimation(state, animationClip);
}

PlayerRef GameplayNetworkingInstantiator::GetPlayerRef(int playerId) {
  const PlayerRef player{playerId};
  return Matchmaker::IsConnected() && Matchmaker::Instance->Runner()->IsActive(player) ? player : PlayerRef();
}

}  // namespace gearlock
