#pragma once
#include "game/core/ui/BaseModel.h"

namespace gearlock {

class IntVariable;
class RectVariable;
class TankProjectileMidAirView;

/// The strip between the two tanks: its area, and the projectiles that its view has made.
class UITankProjectileModel : public IBaseModel {
  ENGINE_CLASS(UITankProjectileModel, IBaseModel)

 public:
  using Projectile = Ref<TankProjectileMidAirView>;

  Ref<RectVariable> ProjectileArea() const { return _projectileArea; }
  /// Those that still exist, in order of their launch.
  List<Projectile> MidAirItems() const;
  // These keep the list of everything in the air as well.
  void AddNewProjectile(Projectile projectile);
  void RemoveProjectile(Projectile projectile);
  void AddNewProjectileEvent(Callback<void(Projectile)> listener) { OnNewProjectile += std::move(listener); }

  /// The biome's id.
  std::string GetCurrentBackground() const;
  bool IsAllyWin() const;
  bool IsEnemyWin() const;

  Chain<void(Projectile)> OnNewProjectile, OnRemoveProjectile;

 private:
  Ref<RectVariable> _projectileArea;  // in the view's own units
  Ref<IntVariable> _allyHealth, _enemyHealth;

  List<Projectile> _midAirItems;
};

}  // namespace gearlock
