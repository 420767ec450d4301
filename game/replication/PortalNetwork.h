#pragma once
#include "engine/net/Allowance.h"
#include "engine/net/NetworkBehaviour.h"
#include "game/core/Core.h"

namespace gearlock {

class Portal;

/// Lets every peer see that the host's portal is warned, broken or whole again, and that something went through. Any
/// peer's hero may be the one that goes.
class PortalNetwork : public NetworkBehaviour {
  ENGINE_CLASS(PortalNetwork, NetworkBehaviour)

 public:
  /// Something has just gone in here and come out of the pair.
  void RPCShowTransport();

 private:
  void OnLateUpdate() override;

  Ref<Portal> Portal_;
  engine::Allowance _transports{8, 16};  // more than a crew can jump and throw
  Replicated<bool> _isWarned, _isBroken;
};

}  // namespace gearlock
