#pragma once
#include "engine/net/NetworkBehaviour.h"
#include "game/core/Core.h"

namespace gearlock {

/// Gives the clients the modifiers of the host's run.
class ModifierRelay : public NetworkBehaviour {
  ENGINE_CLASS(ModifierRelay, NetworkBehaviour)

 public:
  void RPC_SendModifier(std::string itemID);
  void RPC_RemoveModifier(std::string itemID);
  /// A faction's power begins or ends, here and on the clients. Needs no session.
  static void SetLevelModifier(const std::string& id, bool holds);
  void RPC_SetLevelModifier(std::string id, bool holds);
};

}  // namespace gearlock
