/*
 * Resolves tank ids and filters tanks by class. Get tries the unlockable list first and then loads
 * by path, so tanks that cannot be owned are found too.
 */
#include "game/data/definitions/TankVariableDatabase.h"

#include "game/data/definitions/TankClass.h"

namespace gearlock {

DESCRIBE(TankVariableDatabase) { FIELDS(_validUnlockableTank, _allUnlockableTanks); }

Ref<TankVariable> TankVariableDatabase::Get(const std::string& id) const {
  for (const Ref<TankVariable>& tank : _allUnlockableTanks)
    if (tank && tank->GetID() == id) return tank;
  // The id doubles as the asset's file name here.
  return LoadData<TankVariable>("Variable/Tank/" + id);
}

List<std::string> TankVariableDatabase::GetIDList() const {
  List<std::string> ids;
  for (const Ref<TankVariable>& tank : _allUnlockableTanks) ids.Add(tank->GetID());
  return ids;
}

bool TankVariableDatabase::CheckIsValid(Ref<TankVariable> focusedTank) const {
  return _validUnlockableTank.Contains(focusedTank->TankClass());
}

// The list arrives by value, so the caller's own list keeps its entries.
List<Ref<TankVariable>> TankVariableDatabase::RemoveNotUnlockable(List<Ref<TankVariable>> allTank) const {
  allTank.RemoveWhere([&](const Ref<TankVariable>& tank) { return !CheckIsValid(tank); });
  return allTank;
}

}  // namespace gearlock
