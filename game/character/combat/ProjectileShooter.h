#pragma once
#include "engine/object/LayerMask.h"
#include "game/core/Core.h"

namespace gearlock {

class BasicProjectile;
class IDamageSource;

/// Fires bullets and settles their hits.
class ProjectileShooter : public Component {
  ENGINE_CLASS(ProjectileShooter, Component)

 public:
  void Shoot(int damage, Vector3 targetPosition, Ref<IDamageSource> source, std::optional<Vector3> spawnPosition = {});
  /// The nearest enemy in plain sight and nearly straight ahead; none unless it `isHoming`.
  Ref<SceneObject> GetHomingTarget(const Vector3& spawnPoint, Vector2 direction) const;

 private:
  void Hit(const Ref<BasicProjectile>& shot, Collider& other, int damage, const Ref<IDamageSource>& source) const;

  Ref<BasicProjectile> basicProjectile;
  Ref<SceneObject> onContactParticle;  // a template that ends itself
  LayerMask layerMask;                 // what can be hurt
  float speed = 0, radius = 0, knockback = 0;
  bool onlyAimOnSameHeight = true, isHoming = false;
};

}  // namespace gearlock
