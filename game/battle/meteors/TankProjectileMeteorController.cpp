#include "game/battle/meteors/TankProjectileMeteorController.h"

#include "game/battle/flight/FlightEffects.h"
#include "game/battle/flight/TankProjectileMidAirView.h"
#include "game/battle/meteors/TankProjectileMeteorView.h"
#include "game/data/registry/TankProjectileMidAirSet.h"
#include "game/gameplay/grid/ItemGridPositionManager.h"

namespace gearlock {

DESCRIBE(TankProjectileMeteorController) {
  FIELDS(meteorPrefab, tpMidAirEnemySet, minDistance);
  REQUIRED(meteorPrefab, tpMidAirEnemySet);
  OPERATIONS(ClearAllProjectile);
}

void TankProjectileMeteorController::OnUpdate() {
  if (!tpMidAirEnemySet) return;
  for (const Ref<TankProjectileMidAirView>& projectile : tpMidAirEnemySet->projectiles)
    if (projectile && !projectile->IsDead() && projectile->xOffsetPosition <= minDistance) TryAddMeteor(projectile);

  managedProjectile.RemoveWhere([](const MeteorPairData& pair) { return !pair.meteor; });
  for (const auto& [projectile, meteor] : managedProjectile) {
    if (!projectile || projectile->IsDead())
      meteor->Explode();
    else
      meteor->UpdatePosition(Clamp01(projectile->xOffsetPosition / minDistance));
  }
}

void TankProjectileMeteorController::TryAddMeteor(const Ref<TankProjectileMidAirView>& projectile) {
  if (managedProjectile.Any([&](const MeteorPairData& pair) { return pair.midair == projectile; })) return;
  Vector3 tile;
  if (!ItemGridPositionManager::GetRandomEmptyTilePosition(tile, {.allowOnGrabable = true})) return;

  const auto meteor =
      Copy(meteorPrefab, {.parent = &GetObject(), .position = TankProjectileMeteorView::GetPosition(tile, 1)});
  meteor->Init(*projectile->data, tile);
  managedProjectile.Add({projectile, meteor});
  FlightEffects::ShowClientsAsAura(&meteor->GetObject());
}

void TankProjectileMeteorController::ClearAllProjectile() {
  for (const MeteorPairData& pair : std::exchange(managedProjectile, {}))
    if (pair.meteor) pair.meteor->Clear();
}

}  // namespace gearlock
