#pragma once
#include "game/core/Core.h"

namespace engine {
class LineRenderer;
}

namespace gearlock {

class TankProjectileAreaOfEffect;
class TankProjectileMidAirView;

/// An area around a flying projectile, on a child of it. It notices who enters and leaves, until the projectile dies.
class TankProjectileAoEController : public Component {
  ENGINE_CLASS(TankProjectileAoEController, Component)

 public:
  using Projectile = Ref<TankProjectileMidAirView>;

  void Initialize(Projectile newParentProjectile, Ref<TankProjectileAreaOfEffect> newAoE);
  bool IsEqual(Ref<TankProjectileAreaOfEffect> area) const { return currentAoE == area; }
  bool IsInsideAoE(const Projectile& projectile) const;
  void CheckInside() const;

  Chain<void(Projectile)> runtimeOnProjectileEnter, runtimeOnProjectileExit;

 private:
  void OnUpdate() override;
  void OnDisabled() override { ReleaseAll(); }
  // Only where content gives the area's object a trigger. These keep no account of who is inside.
  void OnTriggerEntered2D(Collider2D& other) override;
  void OnTriggerLeft2D(Collider2D& other) override;
  Projectile AffectedBy(const Collider2D& collider) const;

  void OnProjectileEnter(Projectile projectile);
  void OnProjectileExit(Projectile projectile);
  void OnParentProjectileDie();
  void ReleaseAll();
  void ClearDestroyedProjectile();
  void UpdateConnectionEffect();

  Ref<TankProjectileAreaOfEffect> currentAoE;
  Projectile parentProjectile;
  List<Projectile> projectileInArea;  // in order of entry
  List<Ref<LineRenderer>> lineRenderers;
};

}  // namespace gearlock
