#pragma once
#include "engine/net/NetworkBehaviour.h"
#include "engine/net/PlayerAllowances.h"
#include "game/core/Core.h"

namespace gearlock {

/// Has the clients' faction buildings look like the host's. A client asks, and the host answers all. A building is
/// named by its position.
class FactionBuildingRelay : public NetworkBehaviour {
  ENGINE_CLASS(FactionBuildingRelay, NetworkBehaviour)

 public:
  void RPC_GetTankBuilding(Vector3 pos);
  void RPC_SetTankBuilding(Vector3 pos, std::string tankName);
  void RPC_GetMissionBuilding(Vector3 pos);
  void RPC_SetMissionBuilding(Vector3 pos, std::string objname);
  void RPC_SetMissionBuildingPassItem(Vector3 pos, Vector3 initialPosition, Vector3 targetPosition, float duration);
  void RPC_WorldMissionSpawnPassedObj(Vector3 initialPos, Vector3 targetPos, std::string itemName, float duration);
  void RPC_FactionBuildingAnimation(Vector3 pos);
  void RPC_SetFactionBuildingAnimation(Vector3 pos, std::string animationName, std::string onCompleteAnimation);
  void RPC_SetFactionBuildingAnimationLoop(Vector3 pos, std::string animationName);

 private:
  bool MayAsk(PlayerRef client) { return _questions.Take(client, 1, Time::NowExact()); }

  engine::PlayerAllowances _questions{5, 60};  // each costs the host a search of the whole map
};

}  // namespace gearlock
