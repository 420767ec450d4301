#include "game/battle/ai/actions/TankAIActionShoot.h"

#include "game/battle/ai/TankAIPatternController.h"
#include "game/battle/effects/BattleEffectVariable.h"
#include "game/data/registry/VariableGetter.h"
#include "game/gameplay/items/ItemResourceData.h"

namespace gearlock {

DESCRIBE(TankAIActionShoot) { FIELDS(projectileIndex, isFiringTop, isFiringRandom, isFiringUpgradeVersion); }

void TankAIActionShoot::Prepare(TankAIPatternController& controller) {
  _isAimingTop = ChooseLane(controller);
  if (const Ref<ItemResourceData> shot = NextShot()) controller.Model().Load(shot, *_isAimingTop);
}

void TankAIActionShoot::StartAction(TankAIPatternController& controller) {
  const std::optional<bool> aim = std::exchange(_isAimingTop, {});
  if (const Ref<ItemResourceData> shot = NextShot())
    controller.Model().Shoot(shot, aim ? *aim : ChooseLane(controller));
}

bool TankAIActionShoot::ChooseLane(TankAIPatternController& controller) const {
  const bool isTop = isFiringRandom ? Random::Current().Range(0, 100) < 50 : isFiringTop;
  return isTop != controller.IsCurrentlyStateFlipping();
}

Ref<ItemResourceData> TankAIActionShoot::NextShot() const {
  Ref<ItemResourceData> shot = GetProjectile();
  if (shot && isFiringUpgradeVersion) shot = shot->GetMostAdvanceForm();
  if (!shot || !BattleEffectVariable::Get()->GetBoolValue("Downgrade Rotate Enemy Projectile")) return shot;
  return shot->upgradableFrom ? shot->upgradableFrom : shot->GetMostAdvanceForm();
}

Ref<TankAIAction> TankAIActionShoot::Copy() {
  const Ref<TankAIActionShoot> copy = AssetStore::Copy(Ref(this));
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
