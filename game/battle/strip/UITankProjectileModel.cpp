/*
 * Keeps this strip's own list of projectiles in step with the shared list of those in the air, and
 * tells listeners of each change. It also answers who has won from the two health variables.
 */
#include "game/battle/strip/UITankProjectileModel.h"

#include "game/core/observable/Variables.h"
#include "game/data/registry/TankBattleVariable.h"
#include "game/data/registry/VariableGetter.h"

namespace gearlock {

DESCRIBE(UITankProjectileModel) {
  FIELDS(_projectileArea, _allyHealth, _enemyHealth);
  REQUIRED(_allyHealth, _enemyHealth);
}

// Filters a copy, so a caller can remove projectiles while it walks the result.
List<Ref<TankProjectileMidAirView>> UITankProjectileModel::MidAirItems() const {
  List<Projectile> items = _midAirItems;
  items.RemoveWhere([](const Projectile& item) { return !item; });
  return items;
}

void UITankProjectileModel::AddNewProjectile(Projectile projectile) {
  VariableGetter::GetOnAirProjectiles()->projectiles().Add(projectile);
  _midAirItems = MidAirItems();  // those that reach a tank go without a word
  _midAirItems.Add(projectile);
  // Raised last, so that listeners already find the projectile in both lists.
  OnNewProjectile(projectile);
}

void UITankProjectileModel::RemoveProjectile(Projectile projectile) {
  VariableGetter::GetOnAirProjectiles()->projectiles().Remove(projectile);
  _midAirItems.Remove(projectile);
  OnRemoveProjectile(projectile);
}

std::string UITankProjectileModel::GetCurrentBackground() const { return VariableGetter::GetCurrentBiomeID()->Value(); }
// Health below 1 counts as lost; both sides can be so at once.
bool UITankProjectileModel::IsAllyWin() const { return _enemyHealth->Value() < 1; }
bool UITankProjectileModel::IsEnemyWin() const { return _allyHealth->Value() < 1; }

}  // namespace gearlock
