#include "game/replication/PlayerSyncMgr.h"

#include "engine/net/Describe.h"
#include "game/session/spawn/ParentNetworkedObject.h"

namespace gearlock {

DESCRIBE(PlayerSyncMgr) { REPLICATED(NetworkPosition, NetworkRotation); }

void PlayerSyncMgr::OnUpdate() {
  if (!IsSpawned()) return;
  if (HasStateAuthority()) {
    if (std::exchange(_isTickFrame, false)) Publish();  // no other frame's values leave by themselves
    return;
  }
  // The host hears of a client's steps late: its word would drag the item out of the hands.
  if (IsCarried()) return GetObject().SetLocalPosition({});
  const float share = Clamp01(Time::Delta() * 10);
  GetObject().SetPose(Lerp(Position(), *NetworkPosition, share),
                      Slerp(GetObject().Rotation(), *NetworkRotation, share));
}

bool PlayerSyncMgr::IsCarried() const {
  const Ref<SceneObject> parent = GetObject().Parent();
  const Ref<ParentNetworkedObject> carrier = parent ? parent->Find<ParentNetworkedObject>() : nullptr;
  return carrier && carrier->IsCarrying();
}

void PlayerSyncMgr::Publish() {
  if (!HasStateAuthority()) return;
  if (*NetworkPosition != Position()) NetworkPosition = Position();
  if (*NetworkRotation != GetObject().Rotation()) NetworkRotation = GetObject().Rotation();
}

}  // namespace gearlock
