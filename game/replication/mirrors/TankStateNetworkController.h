#pragma once
#include "engine/net/NetworkBehaviour.h"
#include "game/core/Core.h"

namespace gearlock {

/// The animation of one of the two battle tanks, as the host tells it to the clients.
/// Unfinished: it sends the side and replaced clips, but not the animator's state yet.
class TankStateNetworkController : public NetworkBehaviour {
  ENGINE_CLASS(TankStateNetworkController, NetworkBehaviour)

 public:
  void Init(bool isAlly_) { isAlly = isAlly_; }
  /// On the clients, a clip of the folder "Animation" takes the place of a state's own.
  void SendOverrideAnimation(const std::string& state, const std::string& animationClip) {
    RpcSetOverrideAnimation(state, animationClip);
  }

 private:
  void RpcSetOverrideAnimation(std::string state, std::string animationClip);

  Replicated<bool> isAlly;
};

}  // namespace gearlock
