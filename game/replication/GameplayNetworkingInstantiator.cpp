#include "game/replication/GameplayNetworkingInstantiator.h"

#include "engine/net/NetworkRunner.h"
#include "game/session/matchmaking/Matchmaker.h"

namespace gearlock {

DESCRIBE(GameplayNetworkingInstantiator) { FIELDS(GameplayPlayerCharacterRPCPrefab); }

void GameplayNetworkingInstantiator::InstantiateScriptRPC() {
  NetworkRunner& runner = *Matchmaker::Instance->Runner();
  runner.Spawn(GameplayPlayerCharacterRPCPrefab, {}, {}, runner.LocalPlayer());
}

}  // namespace gearlock
