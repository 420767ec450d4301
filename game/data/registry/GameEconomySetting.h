#pragma once
#include "engine/math/Curve.h"
#include "game/core/AssetPath.h"

namespace gearlock {

/// What battles pay, and the research prices that follow from it.
class GameEconomySetting : public DataAsset {
  ENGINE_CLASS(GameEconomySetting, DataAsset)

 public:
  ASSET(GameEconomySetting, Get, "Variable/GameEconomySetting");

  Curve BattleWinCoinRewardPerSection;
  Curve BattleWinCoinRewardBonusOnHardPerSection;
  Curve BattleWinCoinRewardBonusOnBossPerSection;
  float MoneyNonFullCut = 0.1f;
  int MostCoinsOfRun = 3000;  // in a guest's eyes: hosts may cheat. Several times what the best crews bring home

  // What we assume of players when we work out prices.
  float AverageMissionSuccessRate = 0;
  Curve AverageTankBattlePerSectionId;
  float AverageChangeTakingHardEnemy = 0;
  Curve AveragePlayerSpendingPerMissionLength;
  std::string MissionsFilePath;

  // No rule depends on these at present.
  std::string NPCDataPath;
  int TreasureRequirementIncrement = 0;

  // Results of RefreshInformation.
  int totalMoneyGained = 0;
  int totalResearchDefaultPrice = 0;
  int priceIncrementPerResearch = 0;  // what each finished research adds to the price of the next
  int totalItemCountToResearch = 0;

  int BattleWinCoinReward(int sectionIdx, bool isHard, bool isBoss) const;

  /// Chooses the increment so that researching everything takes just the coins of all missions.
  void RefreshInformation();
  int CalculateTotalMoneyGained() const;
  /// Also counts the items.
  int CalculateTotalDefaultProjectileAndMODReseacrchCost();

 private:
  float AverageCoinsOfSection(int section) const;
};

}  // namespace gearlock
