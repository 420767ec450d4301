#pragma once
#include "game/core/Core.h"

namespace engine {
class LineRenderer;
}  // namespace engine

namespace gearlock {

class GameEvent;
class ItemResourceData;

/// The laser on the tank's body. Every peer draws its beam; the host's does the harm.
class ModifierOnTankEssenceLaser : public Component {
  ENGINE_CLASS(ModifierOnTankEssenceLaser, Component)

 public:
  /// The damage comes on top of the projectile's own.
  void ShootLaser(int damage);

 private:
  Routine Fade();

  Vector2 laserAngle;  // a direction
  Ref<SceneObject> shootTransform;
  Ref<LineRenderer> line;
  Color laserColor = Color::White();
  Ref<SceneObject> laserParticle;
  Ref<GameEvent> _onShot;
  Ref<ItemResourceData> laserItemResource;

  Routine _fade;
};

}  // namespace gearlock
