/*
 * Keeps the all-time record of battles, research, the last used tank and the stocked money. The
 * methods that change single values raise OnUpdate, while SetData replaces the whole record
 * without a notice.
 */
#include "game/data/save/SaveGameProgression.h"

#include "game/data/definitions/MoneyRegulator.h"

namespace gearlock {

DESCRIBE(SaveGameProgression) {
  FIELDS(_data);
  OPERATIONS(InitializeData, TriggerUpdate, AddWin, AddLose, AddDefeatedTank, AddResearchedItem,
             SetLastResearchedProjectile, SetLastResearchedRelic, SetUseTank, SetStockedMoney);
}

void SaveGameProgression::AddWin() {
  ++_data.AllTimeWin;
  OnUpdate();
}

void SaveGameProgression::AddLose() {
  ++_data.AllTimeLose;
  OnUpdate();
}

void SaveGameProgression::AddDefeatedTank(const std::string& tankID) {
  ++_data.DefeatedTanks.GetOrAdd(tankID);
  OnUpdate();
}

void SaveGameProgression::AddResearchedItem(int count) {
  _data.ResearchedItemCount += count;
  OnUpdate();
}

void SaveGameProgression::SetLastResearchedProjectile(const std::string& projectileID) {
  _data.LastResearchedProjectile = projectileID;
  OnUpdate();
}

void SaveGameProgression::SetLastResearchedRelic(const std::string& relicID) {
  _data.LastResearchedRelic = relicID;
  OnUpdate();
}

void SaveGameProgression::SetUseTank(const std::string& tankID) {
  // Choosing the same tank again raises no notice, unlike setting the same researched projectile
  // or relic again.
  if (_data.LastUsedTank == tankID) return;
  _data.LastUsedTank = tankID;
  OnUpdate();
}

// A damaged or edited file may hold any number.
void SaveGameProgression::SetData(const std::optional<ProgressionData>& data) {
  constexpr int kMostResearch = 1000;
  _data = data.value_or(ProgressionData());
  _data.StockedMoney = Clamp(_data.StockedMoney, 0, MoneyRegulator::MaxMoney);
  // A stored count of 5000 becomes 1000, and -3 becomes 0.
  _data.ResearchedItemCount = Clamp(_data.ResearchedItemCount, 0, kMostResearch);
}

void SaveGameProgression::SetStockedMoney(int money) {
  money = Clamp(money, 0, MoneyRegulator::MaxMoney);
  // The exchange returns the earlier amount, which is compared with the clamped one. At the
  // maximum, a request for still more therefore raises no notice.
  if (std::exchange(_data.StockedMoney, money) != money) OnUpdate();
}

}  // namespace gearlock
