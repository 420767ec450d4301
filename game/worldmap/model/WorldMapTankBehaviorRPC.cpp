#include "game/worldmap/model/WorldMapTankBehaviorRPC.h"

#include "engine/net/Describe.h"
#include "game/core/util/Singleton.h"
#include "game/session/Role.h"
#include "game/session/matchmaking/Matchmaker.h"

namespace gearlock {

DESCRIBE(WorldMapTankBehaviorRPC) { REPLICATED(ArenaInitiated); }

void WorldMapTankBehaviorRPC::OnWake() {
  if (!ClaimInstance(Instance, this)) return;
  SceneManager::KeepAcrossLoads(GetObject());
  if (Role::IsConnected()) Matchmaker::Instance->Runner()->Ended += {this, &Self::OnShutdown};
}

void WorldMapTankBehaviorRPC::OnShutdown(Ref<NetworkRunner>, SessionEnd reason) {
  if (IsSpawned()) ArenaInitiated = false;
  Instance = nullptr;
  Destroy(Ref<Component>(this));
  Logger::Log("Destroying WorldMapTankBehaviorRPC because shutdown: " + std::string(NameOf(reason)));
}

}  // namespace gearlock
