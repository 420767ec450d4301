#pragma once
#include "game/replication/mirrors/ViewMirror.h"

namespace gearlock {

/// The pose of the networked object that it sits on. Clients hide the object while the host's component is disabled.
/// The host despawns one that was left unturned at the root of the scene: nobody has placed it.
class ManualPosSyncNetwork : public ViewMirror {
  ENGINE_CLASS(ManualPosSyncNetwork, ViewMirror)

 private:
  void OnSpawned() override;
  void OnStart() override;
  void OnEnabled() override { ShareEnabled(true); }
  void OnDisabled() override { ShareEnabled(false); }
  void Sync(SceneObject& view) override;
  void ShareEnabled(bool isEnabled);

  Replicated<Vector3> HostPosition, HostScale, HostRot;
  Replicated<bool> isEnable = true;
};

}  // namespace gearlock
