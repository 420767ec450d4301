/*
 * Fires one projectile from the enemy tank. SetProjectiles picks it from the tank's bank by index,
 * upgrades and reverts then move it along its chain, and StartAction applies the shot's own
 * changes to a local reference, so firing never alters the stored choice.
 */
#include "game/battle/ai/actions/TankAIActionShoot.h"

#include "game/battle/ai/TankAIPatternController.h"
#include "game/battle/effects/BattleEffectVariable.h"
#include "game/data/registry/VariableGetter.h"
#include "game/gameplay/items/ItemResourceData.h"

namespace gearlock {

DESCRIBE(TankAIActionShoot) { FIELDS(projectileIndex, isFiringTop, isFiringRandom, isFiringUpgradeVersion); }

void TankAIActionShoot::StartAction(TankAIPatternController& controller) {
  Ref<ItemResourceData> projectile = GetProjectile();
  if (!projectile) return;
  if (isFiringUpgradeVersion) projectile = projectile->GetMostAdvanceForm();
  // One step down, and from the bottom round to the most advanced form: in a chain A, B, C, a B is
  // fired as A and an A as C.
  if (BattleEffectVariable::Get()->GetBoolValue("Downgrade Rotate Enemy Projectile"))
    projectile = projectile->upgradableFrom ? projectile->upgradableFrom : projectile->GetMostAdvanceForm();
  const bool isTop = isFiringRandom ? Random::Current().Range(0, 100) < 50 : isFiringTop;
  // The inequality inverts the side while the state is flipped: top becomes bottom and bottom
  // becomes top.
  controller.Model().Shoot(projectile, isTop != controller.IsCurrentlyStateFlipping());
}

Ref<TankAIAction> TankAIActionShoot::Copy() {
  const Ref<TankAIActionShoot> copy = AssetStore::Copy(Ref(this));
  // ProjectilesShot isn't among the described fields, so it is handed over explicitly.
  copy->ProjectilesShot = ProjectilesShot;
  return copy;
}

void TankAIActionShoot::SetProjectiles(const List<Ref<ItemResourceData>>& newProjectileBank) {
  const bool isInBank = projectileIndex >= 0 && projectileIndex < newProjectileBank.Count();
  ProjectilesShot = isInBank ? newProjectileBank[projectileIndex] : VariableGetter::GetTankAIDefaultProjectile();
}

Ref<ItemResourceData> TankAIActionShoot::GetProjectile() const {
  return ProjectilesShot ? ProjectilesShot : VariableGetter::GetTankAIDefaultProjectile();
}

float TankAIActionShoot::GetProjectileValue(bool isTryMaxValue) const {
  return isTryMaxValue ? GetProjectile()->GetProjectileMaxPossibleValue() : GetProjectile()->GetProjectileValue();
}

bool TankAIActionShoot::TryUpgradeProjectile() {
  if (!ProjectilesShot || !ProjectilesShot->upgradableInto) return false;
  ProjectilesShot = ProjectilesShot->upgradableInto;
  return true;
}

bool TankAIActionShoot::RevertUpgrade() {
  if (!ProjectilesShot || !ProjectilesShot->upgradableFrom) return false;
  ProjectilesShot = ProjectilesShot->upgradableFrom;
  return true;
}

}  // namespace gearlock
