/*
 * Asks the battle view for new projectiles and places the split effect beside those it gets. Both
 * actions accept a null answer and then show nothing.
 */
#include "game/battle/flight/actions/SpawningActions.h"

#include "game/battle/flight/FlightEffects.h"
#include "game/battle/flight/TankProjectileMidAirView.h"
#include "game/battle/strip/TankUIBattleView.h"

namespace gearlock {

DESCRIBE(TPASpawnProjectile) {
  FIELDS(splitSpecialEffect, spawnedProjectile, spawnOnSameLane, spawnPosition);
  REQUIRED(spawnedProjectile);
}
DESCRIBE(TPASplitTwo) { FIELDS(splitSpecialEffect); }

void TPASpawnProjectile::Act(Ref<TankProjectileMidAirView> projectile) {
  const auto spawned =
      TankUIBattleView::instance->SpawnItem(projectile, spawnedProjectile, spawnOnSameLane, spawnPosition);
  if (spawned) FlightEffects::Beside(splitSpecialEffect, spawned->GetObject());
}

void TPASplitTwo::Act(Ref<TankProjectileMidAirView> projectile) {
  // Both halves are counted below, which stops a second split.
  if (projectile->splitCount > 0) return;
  const auto twin = TankUIBattleView::instance->DuplicateItem(projectile, false);
  // Leaving before the count goes up lets the projectile try again later.
  if (!twin) return;
  FlightEffects::ShowClients(FlightEffects::Beside(splitSpecialEffect, twin->GetObject()), splitSpecialEffect);
  const List<std::string>& sprites = projectile->data->currentData->ExtraMidAirSpriteName;
  for (const Ref<TankProjectileMidAirView>& half : {projectile, twin}) {
    // Both halves take the first extra sprite, so they look alike.
    if (!sprites.IsEmpty()) half->SetSprite(sprites.First());
    ++half->splitCount;
  }
}

}  // namespace gearlock
