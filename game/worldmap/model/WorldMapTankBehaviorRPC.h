#pragma once
#include "engine/net/NetworkBehaviour.h"
#include "engine/net/Session.h"
#include "game/core/Core.h"

namespace gearlock {

/// Repeats the host's world map on the clients. One for each session.
/// Unfinished: it relays neither the tank's moves nor map events yet.
class WorldMapTankBehaviorRPC : public NetworkBehaviour {
  ENGINE_CLASS(WorldMapTankBehaviorRPC, NetworkBehaviour)

 public:
  static inline GameLocal<Ref<WorldMapTankBehaviorRPC>> Instance;

  void RPC_SendCutscene(std::string cutsceneId);
  void RPC_StopCutscene();
  void RPC_HandleStuckCutscene(std::string cutsceneId);

  Replicated<bool> ArenaInitiated;  // the host has chosen the arena of the coming battle
  void RPC_SendModifier(std::string id);
  void RPC_RemoveModifier(std::string id);
  void RPC_SetGameFinishedReward(int totalReward, int bonus);

 private:
  void OnWake() override;
  void OnShutdown(Ref<NetworkRunner> runner, SessionEnd reason);
};

}  // namespace gearlock
