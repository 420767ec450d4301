/*
 * Reads and writes the run's money and the stocked money through shared variables, keeping no
 * amount of its own.
 */
#include "game/data/definitions/MoneyRegulator.h"

#include "game/core/observable/Variables.h"
#include "game/data/registry/GameEconomySetting.h"
#include "game/data/registry/VariableGetter.h"

namespace gearlock {

Ref<IntVariable> MoneyRegulator::GetMoneyVariable() { return VariableGetter::GetCurrentMoneyVariable(); }

int MoneyRegulator::Current() const { return GetMoneyVariable()->Value(); }

int MoneyRegulator::GetStockedMoney() const { return GetStockedMoneyVariable()->Value(); }

// Adds in 64 bits so that the sum can't overflow before clamping: 999990 + 50 gives 999999, and 30
// - 50 gives 0.
void MoneyRegulator::AddMoney(int value) { SetMoney(static_cast<int>(Clamp(int64_t{Current()} + value, 0, MaxMoney))); }

void MoneyRegulator::SetMoney(int value) { GetMoneyVariable()->SetValue(std::min(value, MaxMoney)); }

void MoneyRegulator::SetStockMoney(int value) { GetStockedMoneyVariable()->SetValue(value); }

// Only computes the amount and changes no balance. With a factor of 0.25, 200 gives 50.
int MoneyRegulator::GetCutMoney(int money) const {
  return RoundToInt(GameEconomySetting::Get()->MoneyNonFullCut * static_cast<float>(money));
}

}  // namespace gearlock
