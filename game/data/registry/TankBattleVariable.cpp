/*
 * Hands out the projectile list by reference, after dropping the references that have become
 * empty, so each call may shorten it.
 */
#include "game/data/registry/TankBattleVariable.h"

#include "engine/object/Describe.h"

namespace gearlock {

DESCRIBE(TankBattleVariable) {}

List<Ref<TankProjectileMidAirView>>& TankBattleVariable::projectiles() {
  _projectiles.RemoveWhere([](const Ref<TankProjectileMidAirView>& projectile) { return !projectile; });
  return _projectiles;
}

}  // namespace gearlock
