#include "game/replication/PortalNetwork.h"

#include "engine/net/Describe.h"
#include "game/tank/portals/Portal.h"

namespace gearlock {

DESCRIBE(PortalNetwork) {
  FIELDS(Portal_);
  REQUIRED(Portal_);
  REMOTE(RPCSetBrokenVisual, Anyone, Everyone);
  REMOTE(RPCSetWarningBroke, Anyone, Everyone);
  REMOTE(RPCShowTransport, Anyone, Everyone);
}

void PortalNetwork::RPCSetBrokenVisual(bool enabledFixer) {
  REMOTE_CALL(RPCSetBrokenVisual, enabledFixer);
  Portal_->SetBrokenVisual(enabledFixer, true);
}

void PortalNetwork::RPCSetWarningBroke(bool enabledFixer) {
  REMOTE_CALL(RPCSetWarningBroke, enabledFixer);
  Portal_->SetWarningBroke(enabledFixer, true);
}

void PortalNetwork::RPCShowTransport() {
  REMOTE_CALL(RPCShowTransport);
  Portal_->ShowTransport();
}

}  // namespace gearlock
