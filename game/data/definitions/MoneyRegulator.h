#pragma once
#include "game/core/AssetPath.h"
#include "game/core/ui/BaseModel.h"

namespace gearlock {

class IntVariable;

/// The money of the run, and the money stocked between runs.
class MoneyRegulator : public IBaseModel {
 public:
  static constexpr int MaxMoney = 999999;

  static Ref<IntVariable> GetMoneyVariable();
  ASSET(IntVariable, GetStockedMoneyVariable, "Variable/Gamestate/Variable_State_StockedMoney");

  Ref<IntVariable> MoneyVariable() const { return GetMoneyVariable(); }
  int Current() const;
  int GetCoinMoney() const { return Current(); }
  int GetStockedMoney() const;
  /// Stays within 0 and the maximum.
  void AddMoney(int value);
  void SetMoney(int value);
  void SetStockMoney(int value);
  /// What players keep of it after a run that was no full success.
  int GetCutMoney(int money) const;
};

}  // namespace gearlock
