#pragma once
#include "game/core/observable/IDynamicScriptable.h"
#include "game/data/definitions/TankVariable.h"

namespace gearlock {

class BoolVariable;
class IntVariable;
class StringVariable;

/// One side of a battle: the tank that fights there and the AI chosen for it.
class TankData : public DataAsset, public IDynamicScriptable {
  ENGINE_CLASS(TankData, DataAsset)

 public:
  ASSET(TankData, GetAllyTank, "Variable/TankData/Tank Ally");
  ASSET(TankData, GetEnemyTank, "Variable/TankData/Tank Enemy");
  ASSET(StringVariable, GetCurrentlySelectedTankNameVariable,
        "Variable/TankData/Variable_Mission_Current_Selected_Tank");
  ASSET(BoolVariable, GetTankAllyAimUpVar, "Variable/Tank Battle/AllyTankIsAimUp");

  static Ref<IntVariable> GetTankHealth(bool isEnemy);
  static Ref<IntVariable> GetTankMaxHealth(bool isEnemy);
  static Ref<IntVariable> GetTankArmor(bool isEnemy);
  static Ref<BoolVariable> GetTankIsAimUp(bool isEnemy);
  /// A slot of the caller's own, for showing a tank. The caller destroys it.
  static Ref<TankData> Create(const std::string& tankName);

  Chain<void()> OnTankChanged;

  Ref<gearlock::TankVariable> TankVariable() const { return _tankVariable; }
  Ref<gearlock::TankClass> TankClass() const;
  /// Empty without a tank.
  std::string GetTankID() const;
  Ref<TankAIVar> UsedAI() const { return _usedAI; }
  bool IsAIAlreadySet() const { return static_cast<bool>(_usedAI); }
  /// The section that the chosen AI is meant for.
  int GetSelectedAIIdx() const { return _selectedAIIdx; }

  // Without an AI.
  void SetTank(const std::string& tankName);
  void SetTank(Ref<gearlock::TankVariable> tankVariable);
  // With the AI nearest to a section. False when there is none near it: the tank is then set without one.
  bool SetTank(const std::string& tankName, int AIIndex);
  bool SetTank(Ref<gearlock::TankVariable> tankVariable, int AIIndex);
  void SetAI(Ref<TankAIVar> newAI);
  /// Lets a battle change the AI without touching the authored one.
  void DuplicateCurrentAI();
  /// Tells no listener.
  void Clear() override;

  void RegisterOnTankChanged(Callback<void()> action) { OnTankChanged += std::move(action); }
  void UnregisterOnTankChanged(const Callback<void()>& action) { OnTankChanged -= action; }

 private:
  ASSET(BoolVariable, EnemyAimUpVariable, "Variable/Tank Battle/EnemyTankIsAimUp");

  Ref<gearlock::TankVariable> _tankVariable;
  Ref<TankAIVar> _usedAI;
  Ref<TankAIVar> _workingAI;  // the latest copy, which the next one ends
  int _selectedAIIdx = 0;
};

}  // namespace gearlock
