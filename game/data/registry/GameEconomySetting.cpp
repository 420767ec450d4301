/*
 * Works out what a won battle pays and derives research prices from it. RefreshInformation
 * estimates the coins that all missions bring in, adds up the default research prices, and spreads
 * the difference over the price increments. The estimate runs through BattleWinCoinReward, so a
 * change to the battle curves also moves the research prices at the next refresh. The results stay
 * in the asset's own fields until then.
 */
#include "game/data/registry/GameEconomySetting.h"

#include "engine/object/Describe.h"
#include "game/battle/effects/BattleEffectVariable.h"
#include "game/data/definitions/MissionSingle.h"
#include "game/data/definitions/ProjectileDatabase.h"
#include "game/data/definitions/RelicDatabase.h"
#include "game/data/registry/VariableGetter.h"
#include "game/gameplay/items/ItemResourceData.h"
#include "game/modifier/ModifierData.h"

namespace gearlock {

DESCRIBE(GameEconomySetting) {
  FIELDS(BattleWinCoinRewardPerSection, BattleWinCoinRewardBonusOnHardPerSection,
         BattleWinCoinRewardBonusOnBossPerSection, MoneyNonFullCut, MostCoinsOfRun, TreasureRequirementIncrement);
  FIELDS(AverageMissionSuccessRate, AverageTankBattlePerSectionId, AverageChangeTakingHardEnemy,
         AveragePlayerSpendingPerMissionLength, MissionsFilePath, NPCDataPath);
  FIELDS(totalMoneyGained, totalResearchDefaultPrice, priceIncrementPerResearch, totalItemCountToResearch);
  OPERATIONS(RefreshInformation);
}

// The hard and boss bonuses add up, and the effect bonus then applies to the whole sum: 30 + 10 +
// 10 coins with a bonus of 0.2 give 50 + 10 = 60.
int GameEconomySetting::BattleWinCoinReward(int sectionIdx, bool isHard, bool isBoss) const {
  int coins = ToInt(BattleWinCoinRewardPerSection.Evaluate(sectionIdx));
  if (isHard) coins += ToInt(BattleWinCoinRewardBonusOnHardPerSection.Evaluate(sectionIdx));
  if (isBoss) coins += ToInt(BattleWinCoinRewardBonusOnBossPerSection.Evaluate(sectionIdx));
  const auto bonus = static_cast<float>(BattleEffectVariable::Get()->GetValueMultipliedBy("Battle Win Coin Bonus"));
  return coins + RoundToInt(coins * bonus);
}

void GameEconomySetting::RefreshInformation() {
  totalMoneyGained = CalculateTotalMoneyGained();
  // Must run before the increments are worked out, because it also sets totalItemCountToResearch.
  totalResearchDefaultPrice = CalculateTotalDefaultProjectileAndMODReseacrchCost();
  // The n-th research costs n - 1 increments.
  const float increments = (totalItemCountToResearch - 1) * 0.5f * totalItemCountToResearch;
  // With 5 items the increments are 0 + 1 + 2 + 3 + 4 = 10, so 10000 coins against 6000 of default
  // prices give 400 each. None or one item gives 0 increments, and the check avoids dividing by
  // it. The result is negative when the default prices exceed the earnings.
  priceIncrementPerResearch = increments > 0 ? ToInt((totalMoneyGained - totalResearchDefaultPrice) / increments) : 0;
}

int GameEconomySetting::CalculateTotalMoneyGained() const {
  float sum = 0;
  for (const Ref<MissionSingle>& mission : AssetStore::LoadFolder<MissionSingle>(MissionsFilePath)) {
    const MissionData& data = *mission->Mission;
    const int sections = data.MissionLength();
    float earned = 0;
    for (int section = 0; section < sections; ++section) earned += AverageCoinsOfSection(section);
    // Spending is looked up by the mission's number of sections, not summed per section.
    const float left = earned - AveragePlayerSpendingPerMissionLength.Evaluate(sections);
    sum += left + MoneyNonFullCut * (left * (1 - AverageMissionSuccessRate)) + data.MoneyReward() + data.MoneyStart();
  }
  return ToInt(sum);
}

// Takes every battle as a plain one, then adds the hard surplus weighted by its chance and one
// boss surplus. With 3 battles, a chance of 0.5 and rewards of 20, 30 and 50, that is 60 + 5 + 30
// = 95.
float GameEconomySetting::AverageCoinsOfSection(int section) const {
  const int plain = BattleWinCoinReward(section, false, false);
  const int hard = BattleWinCoinReward(section, true, false);
  const int boss = BattleWinCoinReward(section, false, true);
  return AverageTankBattlePerSectionId.Evaluate(section) * plain + AverageChangeTakingHardEnemy * (hard - plain) +
         (boss - plain);
}

int GameEconomySetting::CalculateTotalDefaultProjectileAndMODReseacrchCost() {
  int cost = 0;
  // Reset here, so that a second refresh doesn't count the items twice.
  totalItemCountToResearch = 0;
  auto count = [&](const std::string& id, const auto& item) {
    // An id without an item is logged and adds neither to the cost nor to the count.
    if (!item) return LogInfo("cant find " + id + " from database");
    cost += item->ResearchPrice();
    ++totalItemCountToResearch;
  };
  const Ref<ProjectileDatabase> projectiles = VariableGetter::GetProjectileDatabase();
  for (const std::string& id : projectiles->BuyableProjectiles()) count(id, projectiles->Get(id));
  for (const std::string& id : RelicDatabase::instance()->BuyableRelics()) count(id, RelicDatabase::FindModifier(id));
  return cost;
}

}  // namespace gearlock
