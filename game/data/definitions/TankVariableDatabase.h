#pragma once
#include "game/data/definitions/TankVariable.h"

namespace gearlock {

/// Lists the tanks that players can own, and finds any tank by its id.
class TankVariableDatabase : public DataAsset {
  ENGINE_CLASS(TankVariableDatabase, DataAsset)

 public:
  ASSET(TankVariableDatabase, instance, "Variable/Global/Database_Tank");

  /// None for an unknown id.
  Ref<TankVariable> Get(const std::string& id) const;
  Ref<TankVariable> GetDefaultTank() const { return TankVariable::DefaultTank(); }
  const List<Ref<TankVariable>>& AllUnlockableTanks() const { return _allUnlockableTanks; }
  int UnlockableTankCount() const { return _allUnlockableTanks.Count(); }
  List<std::string> GetIDList() const;

  // Aids for authors: tanks are unlockable by their class.
  bool CheckIsValid(Ref<TankVariable> focusedTank) const;
  List<Ref<TankVariable>> RemoveNotUnlockable(List<Ref<TankVariable>> allTank) const;

 private:
  List<Ref<TankClass>> _validUnlockableTank;
  List<Ref<TankVariable>> _allUnlockableTanks;
};

}  // namespace gearlock
