#include "game/replication/mirrors/MirroredLook.h"

#include "game/replication/ProjectileMgrRPC.h"

namespace gearlock {

DESCRIBE(MirroredPart) {}
DESCRIBE(MirroredLook) { FIELDS(_template); }

/// Before it starts: a rock may hit in the frame after it was thrown.
void MirroredLook::OnWake() {
  if (const Ref<ProjectileMgrRPC> relay = ProjectileMgrRPC::OnHost())
    relay->SpawnVFXNetwork(&GetObject(), _template, false);
}

void MirroredLook::CheckContent(ContentFaults& faults) const {
  if (!AssetStore::Load<SceneObject>(_template)) faults.Add("there is no template \"" + _template + "\"");
}

}  // namespace gearlock
