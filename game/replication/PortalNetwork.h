#pragma once
#include "engine/net/NetworkBehaviour.h"
#include "game/core/Core.h"

namespace gearlock {

class Portal;

/// Tells every peer when its portal is warned, breaks or is whole again. Any peer's hero may be the one to break it.
class PortalNetwork : public NetworkBehaviour {
  ENGINE_CLASS(PortalNetwork, NetworkBehaviour)

 public:
  void RPCSetBrokenVisual(bool enabledFixer);
  void RPCSetWarningBroke(bool enabledFixer);
  /// Something has just gone in here and come out of the pair.
  void RPCShowTransport();

 private:
  Ref<Portal> Portal_;
};

}  // namespace gearlock
