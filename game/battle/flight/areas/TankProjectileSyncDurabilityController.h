#pragma once
#include "game/core/Core.h"

namespace gearlock {

class TankProjectileCollision;
class TankProjectileMidAirView;

/// Makes its projectile a member of a group that shares durability. The founder, or source, keeps the list.
class TankProjectileSyncDurabilityController : public Component {
  ENGINE_CLASS(TankProjectileSyncDurabilityController, Component)

 public:
  using Projectile = Ref<TankProjectileMidAirView>;

  void Initialize(Projectile tankProjectile, Ref<TankProjectileCollision> tpc, bool isFounder);
  bool IsInGroup() const { return isSource || !connectedSource.IsEmpty(); }
  // On a source.
  void ConnectToProjectile(Projectile joining);
  void RemoveProjectile(Projectile leaving);

  /// The whole group, its source first.
  List<Projectile> GetConnectedProjectiles() const;
  int GetTotalConnectedProjectileCount() const { return GetConnectedProjectiles().Count(); }
  int GetTotalCurrentDurability() const;
  int GetTotalInitialDurability() const;
  /// Wears the strongest members down first. When all are at their last point, the one that was hit goes first.
  void OnGetDamaged(int damageReceived);

 private:
  void OnDisabled() override;
  int SpendLastPoints(const List<Projectile>& members, int damage) const;

  bool isSource = false;
  List<Ref<TankProjectileSyncDurabilityController>> connectedSource;
  List<Projectile> connectedProjectile;
  Projectile projectile;
  Ref<TankProjectileCollision> syncDurabilityCollision;
};

}  // namespace gearlock
