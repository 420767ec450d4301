#pragma once
#include "game/replication/mirrors/ViewMirror.h"

namespace gearlock {

class TankDamageNumber;

/// One of the pooled numbers over a tank, through all its uses.
class TankDamageNumberNetwork : public ViewMirror {
  ENGINE_CLASS(TankDamageNumberNetwork, ViewMirror)

 private:
  void CacheComponents(SceneObject& view) override;
  void Sync(SceneObject& view) override;

  Ref<SceneObject> _canvas;  // what a client hides between two uses

  Replicated<Vector3> HostPosition, HostRotation, HostScale, HostImageRotation, HostImageScale;
  Replicated<NetworkText<64>> DamageString;
  Replicated<Color> TextColor;
  Replicated<bool> ObjActive, ObjActiveNormal, ObjActiveWeak, ObjActiveSuper, ObjActiveBurn;
  Ref<TankDamageNumber> clientTankDamageNumber;
};

}  // namespace gearlock
