#pragma once
#include "engine/net/NetworkBehaviour.h"
#include "game/core/Core.h"

namespace gearlock {

/// Has the clients see the cutscenes that the host plays.
class CutsceneRelay : public NetworkBehaviour {
  ENGINE_CLASS(CutsceneRelay, NetworkBehaviour)

 public:
  void RPC_SendCutscene(std::string cutsceneID);
  void RPC_HandleStuckCutscene(std::string cutsceneID);
  void RPC_SendWorldNPCCutscene(std::string index_opening, std::string index_closing, Vector3 pos);
  void RPC_StopCutscene();
  /// The shot that the running cutscene has given, for the clients to see it too.
  void RPC_SendFoundProjectile(std::string projectileID);
};

}  // namespace gearlock
