/*
 * Creates the network objects of a battle on the host and starts those that need to know what they
 * follow. InstantiateScriptRPC runs the one-off spawns with the host's own id, which each spawn
 * turns back into a player. Blueprint item mirrors are not in that batch and come one per call.
 * The two tank controllers are kept, because later animation overrides are sent through one or the
 * other.
 */
#include "game/replication/GameplayNetworkingInstantiator.h"

#include "game/replication/SpawnForHost.h"
#include "game/replication/mirrors/ComboViewNetwork.h"
#include "game/replication/mirrors/TankStateNetworkController.h"
#include "game/session/Role.h"

namespace gearlock {

DESCRIBE(GameplayNetworkingInstantiator) {
  FIELDS(GameplayPlayerCharacterRPCPrefab, ProjectileMgrRPCPrefab, HealthTankNetworkControllerPrefab,
         TankStateNetworkControllerPrefab, BlueprintItemViewNetworkPrefab, MachineControllerNetworkPrefab,
         ComboViewNetworkPrefab, EnemyNetworkMgrPrefab);
  OPERATIONS(SendOverrideAnimation);
}

void GameplayNetworkingInstantiator::InstantiateScriptRPC() {
  if (!Role::IsHost()) return;
  // The host becomes the input authority of the whole batch.
  const int network_id = Role::LocalPlayer().id;
  SpawnPlayerCharacterRPC(network_id);
  SpawnProjectileMgrRPC(network_id);
  SpawnHealthTankNetworkController(network_id);
  SpawnTankStateNetworkController(network_id);
  SpawnMachineControllerNetwork(network_id);
  SpawnComboViewNetwork(network_id);
  SpawnEnemyNetworkMgr(network_id);
}

void GameplayNetworkingInstantiator::SpawnPlayerCharacterRPC(int network_id) {
  SpawnForHost(GameplayPlayerCharacterRPCPrefab, GetPlayerRef(network_id));
}

void GameplayNetworkingInstantiator::SpawnProjectileMgrRPC(int network_id) {
  SpawnForHost(ProjectileMgrRPCPrefab, GetPlayerRef(network_id));
}

void GameplayNetworkingInstantiator::SpawnHealthTankNetworkController(int network_id) {
  SpawnForHost(HealthTankNetworkControllerPrefab, GetPlayerRef(network_id));
}

void GameplayNetworkingInstantiator::SpawnTankStateNetworkController(int network_id) {
  // One template serves both tanks: the first pass makes the ally's controller, the second the
  // enemy's.
  for (const bool isAlly : {true, false}) {
    const auto mirror =
        SpawnForHost<TankStateNetworkController>(TankStateNetworkControllerPrefab, GetPlayerRef(network_id));
    // A failed spawn skips Init but still sets its slot, to none, so an earlier controller is not
    // kept there.
    if (mirror) mirror->Init(isAlly);
    (isAlly ? TankStateNetworkAlly : TankStateNetworkEnemy) = mirror;
  }
}

void GameplayNetworkingInstantiator::SpawnMachineControllerNetwork(int network_id) {
  SpawnForHost(MachineControllerNetworkPrefab, GetPlayerRef(network_id));
}

void GameplayNetworkingInstantiator::SpawnComboViewNetwork(int network_id) {
  if (const auto combo = SpawnForHost<ComboViewNetwork>(ComboViewNetworkPrefab, GetPlayerRef(network_id)))
    combo->Init();
}

void GameplayNetworkingInstantiator::SpawnEnemyNetworkMgr(int network_id) {
  SpawnForHost(EnemyNetworkMgrPrefab, GetPlayerRef(network_id));
}

void GameplayNetworkingInstantiator::SpawnBlueprintItemViewNetwork(int network_id, Ref<SceneObject> ObjListen) {
  if (const auto mirror = SpawnForHost<ViewMirror>(BlueprintItemViewNetworkPrefab, GetPlayerRef(network_id)))
    mirror->InitForHost(ObjListen);
}

void GameplayNetworkingInstantiator::SendOverrideAnimation(const std::string& state, const std::string& animationClip,
                                                           bool isAlly) {
  // Without a controller for that side, as before the spawn or on a peer that never spawned one,
  // the call does nothing.
  if (const auto mirror = isAlly ? TankStateNetworkAlly : TankStateNetworkEnemy)
    mirror->SendOverrideAnimation(state, animationClip);
}

PlayerRef GameplayNetworkingInstantiator::GetPlayerRef(int playerId) { return Matchmaker::FindPlayer(playerId); }

}  // namespace gearlock
