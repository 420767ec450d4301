#pragma once
#include "game/core/ui/BaseView.h"

namespace gearlock {

class AtlasPicker;
class ItemResourceInstanceData;

/// An enemy projectile as it is seen from the players' floor, falling towards a cell. It does no damage itself.
class TankProjectileMeteorView : public BaseView {
  ENGINE_CLASS(TankProjectileMeteorView, BaseView)

 public:
  /// At an offset of 1 it is far away, at 0 on its target.
  static Vector3 GetPosition(Vector3 target, float offset);

  void Init(const ItemResourceInstanceData& data, Vector3 target);
  void UpdatePosition(float offset) { SetPosition(GetPosition(targetPosition, offset)); }
  void Explode();
  /// Goes without an explosion.
  void Clear();

  Chain<void(Ref<TankProjectileMeteorView>)> OnMeteorDestroyed;

 private:
  Ref<AtlasPicker> atlasPicker;
  Ref<SceneObject> explosionEffect;

  Vector3 targetPosition;
};

}  // namespace gearlock
