#pragma once
#include "game/replication/mirrors/ViewMirror.h"

namespace engine {
class SpriteRenderer;
}

namespace gearlock {

class ItemColorView;

struct NetworkAmmoState {
  Vector3 position, rotation, scale;
  NetworkText<64> spriteName;
  Color color;
  Vector3 pictureRotation, pictureScale;  // the tilt of a toss; growing out of the dispenser
  Color outline;
  int durability = 0;

  bool operator==(const NetworkAmmoState&) const = default;
  ENGINE_STRUCT(NetworkAmmoState, position, rotation, scale, spriteName, color, pictureRotation, pictureScale, outline,
                durability)
};

/// A projectile on the tank's belts and floor, until it goes back to its pool.
class AmmoViewNetwork : public ViewMirror {
  ENGINE_CLASS(AmmoViewNetwork, ViewMirror)

 private:
  void CacheComponents(SceneObject& view) override;
  void Sync(SceneObject& view) override;
  bool HasEnded(const SceneObject& listened) const override { return !listened.IsActiveSelf(); }

  Replicated<NetworkAmmoState> State;

  Ref<SpriteRenderer> _renderer;
  Ref<AtlasPicker> _picker;
  Ref<ItemColorView> _colorView;
};

}  // namespace gearlock
