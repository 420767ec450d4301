#include "game/battle/strip/ProjectileBattleController.h"

#include "game/battle/flight/TankProjectileMidAirView.h"
#include "game/data/registry/GlobalConstant.h"
#include "game/data/registry/TankBattleVariable.h"
#include "game/data/registry/VariableGetter.h"

namespace gearlock {

DESCRIBE(ProjectileBattleController) { OPERATIONS(StopTime, SetAllProjectileToOne); }

void ProjectileBattleController::StopTime(bool isStop) {
  if (const Ref<GlobalConstant> rules = GlobalConstant::instance())
    rules->AllySpeedModifier = rules->EnemySpeedModifier = isStop ? 0 : 1;
}

void ProjectileBattleController::SetAllProjectileToOne() {
  for (const Ref<TankProjectileMidAirView>& projectile : VariableGetter::GetOnAirProjectiles()->projectiles()) {
    const auto nothing = projectile->MakeEffector(0, 0);
    projectile->AddDamageEffector(nothing);
    projectile->AddSpeedEffector(nothing);
    projectile->AddDurability(-9999);
  }
}

}  // namespace gearlock
