/*
 * Adds up the prices of the relic ids kept in a shared menu variable and drops the latest ones
 * while they cost more than the stocked money.
 */
#include "game/mainmenu/tanks/RelicBasket.h"

#include "game/data/definitions/MoneyRegulator.h"
#include "game/data/definitions/RelicDatabase.h"
#include "game/data/registry/MainMenuEventExtension.h"
#include "game/modifier/ModifierData.h"

namespace gearlock {

StringsVariable& RelicBasket::Ids() { return *MainMenuEventExtension::GetRelicBasket(); }

int RelicBasket::Count() { return Ids().Values.Count(); }

int RelicBasket::TotalPrice() {
  int total = 0;
  for (const std::string& id : Ids().Values)
    if (const Ref<ModifierData> relic = RelicDatabase::FindModifier(id)) total += relic->StartingMissionPrice();
  return total;
}

int RelicBasket::MoneyLeft() { return MoneyRegulator().GetStockedMoney() - TotalPrice(); }

// With 100 in stock and picks of 50, 40 and 30, the sum of 120 is too much, so the 30 goes and 90
// stays.
void RelicBasket::TrimToBudget() {
  while (Count() > 0 && MoneyLeft() < 0) Ids().Remove(std::string(Ids().Values.Last()));
}

}  // namespace gearlock
