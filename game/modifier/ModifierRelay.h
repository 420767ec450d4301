#pragma once
#include "engine/net/NetworkBehaviour.h"
#include "game/core/Core.h"

namespace gearlock {

/// Gives the clients the modifiers of the host's run.
class ModifierRelay : public NetworkBehaviour {
  ENGINE_CLASS(ModifierRelay, NetworkBehaviour)

 public:
  // Here and on the clients. They need no session.
  static void Add(const std::string& id);
  static void Remove(const std::string& id);
  /// A faction's power begins or ends.
  static void SetLevelModifier(const std::string& id, bool holds);

  void RPC_SendModifier(std::string itemID);
  void RPC_RemoveModifier(std::string itemID);
  void RPC_SetLevelModifier(std::string id, bool holds);
};

}  // namespace gearlock
