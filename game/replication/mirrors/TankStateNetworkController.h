#pragma once
#include "engine/net/NetworkBehaviour.h"
#include "game/core/Core.h"

namespace gearlock {

class TankView;

/// Makes one of the two battle tanks move on the clients as it does on the host. Each copy binds itself to the view
/// "TankContainer" of its side as soon as there is one.
class TankStateNetworkController : public NetworkBehaviour {
  ENGINE_CLASS(TankStateNetworkController, NetworkBehaviour)

 public:
  struct NetworkTankAnimatorState {
    float Blend = 0;
    bool Destroyed = false, Dying = false, FrontCannonStandby = false, BackCannonStandby = false;
    bool Walk = false, AimUp = false, ChargeWalk = false, OverrideIdle = false;
    ENGINE_STRUCT(NetworkTankAnimatorState, Blend, Destroyed, Dying, FrontCannonStandby, BackCannonStandby, Walk, AimUp,
                  ChargeWalk, OverrideIdle)
    bool operator==(const NetworkTankAnimatorState&) const = default;
  };

  void Init(bool isAlly_);
  /// On the clients, a clip of the folder "Animation" takes the place of a state's own.
  void SendOverrideAnimation(const std::string& state, const std::string& animationClip) {
    RpcSetOverrideAnimation(state, animationClip);
  }

 private:
  void OnLateUpdate() override;
  Ref<TankView> Target();
  void Sample(TankView& view);
  void Show(TankView& view);
  void RpcSetTriggerAnim(std::string triggerName);
  void RpcSetOverrideAnimation(std::string state, std::string animationClip);

  Replicated<bool> isAlly, isSideKnown, isTargetActive;
  Replicated<Vector3> HostPosition, HostRotation, HostScale;
  Replicated<NetworkText<64>> CurrentAnimation;
  Replicated<NetworkTankAnimatorState> State;

  Ref<TankView> TankView_Target;
  std::string _followedAnimation;
};

}  // namespace gearlock
