/*
 * Declares the mirror of a flying projectile with two kinds of state: replicated values that cross
 * the network, and references that each peer looks up in its own view.
 */
#pragma once
#include "game/replication/mirrors/ViewMirror.h"

namespace engine {
class SpriteRenderer;
}

namespace gearlock {

class ItemColorView;
class TankProjectileMidAirDamageParticleView;

/// A projectile in flight between the two tanks, until it is destroyed.
class DefaultItemMidAirNetwork : public ViewMirror {
  ENGINE_CLASS(DefaultItemMidAirNetwork, ViewMirror)

 private:
  void CacheComponents(SceneObject& view) override;
  void Sync(SceneObject& view) override;

  // Not looked up by CacheComponents; MirrorSprite uses it together with the replicated sprite
  // name.
  Ref<AtlasPicker> atlasPicker;

  Replicated<Vector3> projectileHostPosition, projectileHostRotation, projectileVisualRotation;
  // Four objects are scaled separately: the root, the picture, the damage display and the
  // picture's parent.
  Replicated<Vector3> projectileHostScale, projectileHostVisualScale, projectileHostDamageVisualScale,
      projectileHostDurabilityScale;
  Replicated<NetworkText<64>> projectileImageName;
  Replicated<Color> projectileImageColor, _outline;
  Replicated<int> _durability;
  Replicated<bool> weaknessActive, damageParticleActive;
  Replicated<float> damageROT;

  Ref<SpriteRenderer> _renderer;
  Ref<ItemColorView> _colorView;
  Ref<TankProjectileMidAirDamageParticleView> _damageView;
  Ref<SceneObject> _weaknessWarning;
};

}  // namespace gearlock
