/*
 * Carries the portal's two flags from the authority through replicated fields to the portals of
 * the other peers, and relays each passage as a remote call.
 */
#include "game/replication/PortalNetwork.h"

#include "engine/net/Describe.h"
#include "game/gameplay/grab/HeroReach.h"
#include "game/tank/portals/Portal.h"

namespace gearlock {

DESCRIBE(PortalNetwork) {
  FIELDS(Portal_);
  REQUIRED(Portal_);
  REPLICATED(_isWarned, _isBroken);
  REMOTE(RPCShowTransport, Anyone, Everyone);
}

void PortalNetwork::OnLateUpdate() {
  if (!IsSpawned()) return;
  if (!HasStateAuthority()) {
    Portal_->SetWarningBroke(_isWarned);
    Portal_->SetBrokenVisual(_isBroken);
    return;
  }
  if (*_isWarned != Portal_->IsWarned()) _isWarned = Portal_->IsWarned();
  if (*_isBroken != Portal_->IsBroken()) _isBroken = Portal_->IsBroken();
}

void PortalNetwork::RPCShowTransport() {
  REMOTE_CALL(RPCShowTransport);
  const Ref<Portal> exit = Portal_->pairPortal();
  // Both ends of the passage are given for the reach check; without a pair, this portal's own
  // position stands in for the exit.
  if (!MayReach(RemoteSender(), {Position(), exit ? exit->Position() : Position()})) return;
  const double now = Time::NowExact();
  // Counted after the reach check, so a call refused there uses up nothing.
  if (_transports.Left(now) < 1) return;
  _transports.Take(1, now);
  Portal_->ShowTransport();
  Portal_->WearOut();
}

}  // namespace gearlock
