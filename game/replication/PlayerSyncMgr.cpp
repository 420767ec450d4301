#include "game/replication/PlayerSyncMgr.h"

#include "engine/net/Describe.h"

namespace gearlock {

DESCRIBE(PlayerSyncMgr) { REPLICATED(NetworkPosition, NetworkRotation); }

void PlayerSyncMgr::OnUpdate() {
  if (!IsSpawned()) return;
  if (HasStateAuthority()) return Publish();
  const float share = Clamp01(Time::Delta() * 10);
  GetObject().SetPose(Lerp(Position(), *NetworkPosition, share),
                      Slerp(GetObject().Rotation(), *NetworkRotation, share));
}

void PlayerSyncMgr::Publish() {
  if (!HasStateAuthority()) return;
  if (*NetworkPosition != Position()) NetworkPosition = Position();
  if (*NetworkRotation != GetObject().Rotation()) NetworkRotation = GetObject().Rotation();
}

}  // namespace gearlock
