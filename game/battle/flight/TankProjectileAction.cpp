/*
 * Runs a list of actions on one projectile, in order.
 */
#include "game/battle/flight/TankProjectileAction.h"

namespace gearlock {

DESCRIBE(TankProjectileAction) {}

void TankProjectileAction::ActAll(List<Ref<TankProjectileAction>> actions,
                                  const Ref<TankProjectileMidAirView>& projectile) {
  // The projectile is tested before each action, since an earlier one may have destroyed it.
  for (const Ref<TankProjectileAction>& action : actions)
    if (action && projectile) action->Act(projectile);
}

}  // namespace gearlock
