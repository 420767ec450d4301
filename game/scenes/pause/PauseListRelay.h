#pragma once
#include "engine/net/NetworkBehaviour.h"
#include "game/core/Core.h"

namespace gearlock {

/// The host's lists of what the crew owns. The category is "projectile" or "mod".
class PauseListRelay : public NetworkBehaviour {
  ENGINE_CLASS(PauseListRelay, NetworkBehaviour)

 public:
  void RPC_SendListItemObj(std::string iconName, std::string category, bool clear);
  void RPC_SendListRemoveItemObj(std::string iconName, std::string category);
};

}  // namespace gearlock
