#include "game/battle/effects/BattleEffectVariable.h"
#include "game/data/definitions/DifficultyScaleController.h"
#include "game/data/definitions/DifficultyScaleSettingVariable.h"
#include "game/data/definitions/DifficultySettingExtension.h"
#include "game/data/definitions/DifficultyVariable.h"
#include "game/data/registry/GameEconomySetting.h"
#include "game/data/registry/GlobalConstant.h"
#include "game/data/registry/PlayerDataSet.h"
#include "game/data/registry/ProjectileAssetManager.h"
#include "game/data/registry/VariableGetter.h"
#include "game/data/save/SaveGameSettingVariable.h"
#include "tests/support/TestGame.h"

namespace gearlock {

namespace {

/// A game that two players have joined.
struct TuningTest : testing::Test {
  TuningTest() {
    Add("Game/Variable/Player", R"({ "One": "PlayerDataVariable", "Two": "PlayerDataVariable",
      "ActivePlayerDataSet": { "class": "PlayerDataSet", "items": ["Game/Variable/Player/One", "Game/Variable/Player/Two"] } })");
    Add("Game/Variable/Tank Battle", R"({ "Variable_Active_Battle_Effect": "BattleEffectVariable" })");
    Add("", R"({ "GlobalConstant": { "class": "GlobalConstant",
      "ProjectileTierDatas": [ { "DiscardCost": 5, "ResearchPrice": 30 }, { "DiscardCost": 12 }, { "DiscardCost": 8 } ],
      "ModifierTiersData": [ { "DiscardCost": -3, "ResearchPrice": 40 } ] } })");
  }
  static void Add(std::string_view folder, std::string_view json) { AssetStore::Current().AddData(folder, json); }

  TestGame game;
};

TEST_F(TuningTest, TheEnemyLimitIsRoundedHalfToEven) {
  for (const auto& [forTwo, limit] : {std::pair(2.5f, 2), {3.5f, 4}, {2.6f, 3}}) {
    GlobalConstant::instance()->enemyMaximumSpawnedPerPlayer = Curve::Linear(1, 0, 2, forTwo);
    EXPECT_EQ(GlobalConstant::instance()->enemyMaximumSpawned(), limit) << forTwo;
  }
}

TEST_F(TuningTest, DiscardingCostsWhatTheDearestTierAsks) {
  EXPECT_EQ(GlobalConstant::instance()->DiscardPrice(), 12);
  EXPECT_EQ(GlobalConstant::instance()->RemoveCursePrice(), 0);
}

TEST_F(TuningTest, CoinsAreCutOffPartByPartAndTheBonusIsRoundedHalfToEven) {
  Add("Game/Variable",
      R"({ "GameEconomySetting": { "class": "GameEconomySetting", "BattleWinCoinRewardPerSection": [[0, 3.9], [1, 10.9]],
    "BattleWinCoinRewardBonusOnHardPerSection": 1.9, "BattleWinCoinRewardBonusOnBossPerSection": 2.9 } })");
  const struct {
    int section;
    bool isHard, isBoss;
    double bonus;
    int coins;
  } cases[] = {{0, false, false, 0, 3}, {0, true, false, 0, 4},      {0, true, true, 0, 6},
               {0, false, true, 1, 10}, {1, false, false, 0.25, 12}, {1, false, false, 0.75, 18}};
  for (const auto& row : cases) {
    BattleEffectVariable::Get()->Clear();
    if (row.bonus != 0) BattleEffectVariable::Get()->AddEffect("test", "Battle Win Coin Bonus", row.bonus);
    EXPECT_EQ(GameEconomySetting::Get()->BattleWinCoinReward(row.section, row.isHard, row.isBoss), row.coins);
  }
}

struct ResearchPriceTest : TuningTest {
  ResearchPriceTest() {
    Add("Game/Variable", R"({ "GameEconomySetting": { "class": "GameEconomySetting", "MissionsFilePath": "Missions",
      "BattleWinCoinRewardPerSection": [[0, 10], [1, 20]], "BattleWinCoinRewardBonusOnHardPerSection": 8,
      "BattleWinCoinRewardBonusOnBossPerSection": 30, "AverageTankBattlePerSectionId": 3, "AverageChangeTakingHardEnemy": 0.5,
      "AveragePlayerSpendingPerMissionLength": [[0, 0], [2, 58]], "AverageMissionSuccessRate": 0.5, "MoneyNonFullCut": 0.25 } })");
    Add("Missions",
        R"({ "Long": { "class": "MissionSingle", "Mission": { "Biomes": [{}, {}], "_moneyReward": 50, "_startMoney": 20 } },
      "Short": { "class": "MissionSingle", "Mission": { "_moneyReward": 9 } } })");
    Add("Game/Variable/Projectile",
        R"({ "Shell": "ItemResourceData", "Database_Projectile": { "class": "ProjectileDatabase",
      "_allProjectiles": [ { "x": "Shell", "y": "Game/Variable/Projectile/Shell" } ], "_buyableProjectiles": ["Shell", "Gone"] } })");
    Add("Game/Variable/Modifiers/Type", R"({ "1": "ModifierData", "2": "ModifierData", "24": "ModifierData" })");
  }
};

TEST_F(ResearchPriceTest, TheIncrementsAddUpToTheSpareCoins) {
  Add("Game/Variable/Global",
      R"({ "Database_Relic": { "class": "RelicDatabase", "_allBuyableMods": ["1", "2", "Gone"] } })");
  const auto economy = GameEconomySetting::Get();
  economy->RefreshInformation();
  // The two sections pay 64 and 94, of which 58 are spent.
  EXPECT_EQ(economy->totalMoneyGained, 100 + 12 + 50 + 20 + 9);
  EXPECT_EQ(economy->totalItemCountToResearch, 3);
  EXPECT_EQ(economy->totalResearchDefaultPrice, 30 + 40 + 40);
  EXPECT_EQ(economy->priceIncrementPerResearch, (191 - 110) / (0 + 1 + 2));
}

TEST_F(ResearchPriceTest, ASingleItemHasNoIncrement) {
  Add("Game/Variable/Global", R"({ "Database_Relic": "RelicDatabase" })");
  GameEconomySetting::Get()->RefreshInformation();
  EXPECT_EQ(GameEconomySetting::Get()->priceIncrementPerResearch, 0);
}

TEST(ProjectileAssetManagerTest, ListsSpritesByTheirOwnNames) {
  TestGame game(WithContent());
  AssetStore::Current().AddData(
      "", R"({ "TestAtlas": { "class": "SpriteAtlas", "sprites": ["Theme/Check", "Theme/Arrow"] } })");
  EXPECT_EQ(ProjectileAssetManager::GetAllSpriteNameFromAtlas(AssetStore::Load<SpriteAtlas>("TestAtlas")),
            (List<std::string>{"Check", "Arrow"}));
}

struct BattleDifficultyTest : TuningTest {
  BattleDifficultyTest() {
    Add("Game/Variable/Difficulty", R"({ "Variable_Difficulty_Data": "DifficultyVariable",
      "Variable_DifficultyScaleSetting_Default": { "class": "DifficultyScaleSettingVariable",
        "_startBattleDifficulty": 2, "_incrementBossConstant": 1, "_averageBattlePerSection": 3, "_difficultyAdditionPerStar": 0.5,
        "_additionalStartBattleDifficulty": [[1, 0], [3, 2]], "_incrementDifficultyPerBattle": [[1, 0], [3, 1]],
        "_incrementDifficultyPerSection": [[1, 0], [3, 2]],
        "_monsterMultiplier": 2, "_tankAiMultiplier": 0.5, "_levelMultiplier": 4, "_conveyorBreakMultiplier": 1 },
      "Variable_DifficultyDistributionSetting_Default": { "class": "DifficultyDistributionSettingVariable",
        "_monsterDistirbutionPerPlayer": [[1, 0], [3, 100]], "_tankAIDistributionPerPlayer": 30,
        "_levelDistributionPerPlayer": 16, "_conveyorBreakDelayPerPlayer": 7 },
      "Off": "DifficultyScaleSettingVariable" })");
    Add("Game/Variable/Gamestate",
        R"({ "Variable_State_Current_Mission": { "class": "MissionSingle", "Mission": { "_increaseDifficultyValue": 2 } } })");
    game.Load(R"([ { "name": "Run", "components": { "DifficultyScaleController": {} } } ])");
    difficulty = VariableGetter::GetDifficultyData();
  }
  std::string State() const {
    return fmt::format("{} in {}..{}, boss {}", difficulty->CurrentBattleDifficulty,
                       difficulty->SectionDifficultyRange.x, difficulty->SectionDifficultyRange.y,
                       difficulty->SectionBossMinDifficulty);
  }

  Ref<DifficultyVariable> difficulty;
};

TEST_F(BattleDifficultyTest, ItGrowsWithWinsAndSectionsAndStartsAnewWithARun) {
  auto& run = game.Get<DifficultyScaleController>("Run");
  difficulty->GameStart();
  EXPECT_EQ(State(), "3 in 3..4.5, boss 5.5");
  run.BattleWin();
  EXPECT_EQ(State(), "3.5 in 3..4.5, boss 5.5");
  run.SectionDone();
  EXPECT_EQ(State(), "4.5 in 4.5..6, boss 7");
  run.GameStart();
  EXPECT_EQ(State(), "4 in 3..4.5, boss 5.5") << "the mission's two stars leave the span alone";
}

TEST_F(BattleDifficultyTest, ItIsSharedOutByTheSettingInUse) {
  difficulty->ForceBattleDifficulty(10);
  difficulty->SetDifficultyScaleSetting(LoadData<DifficultyScaleSettingVariable>("Variable/Difficulty/Off"));
  EXPECT_EQ(difficulty->MonsterDifficultyValue(), 0);

  difficulty->SetDifficultyScaleSetting(nullptr);
  EXPECT_FLOAT_EQ(difficulty->MonsterDifficultyValue(), 2.5f);
  EXPECT_FLOAT_EQ(difficulty->TankAiDifficultyValue(), 6);
  EXPECT_FLOAT_EQ(difficulty->LevelDifficultyValue(), 0.4f);
  EXPECT_FLOAT_EQ(difficulty->ConveyorBreakDifficultyValue(), 0.7f);
}

TEST_F(BattleDifficultyTest, ItIsPredictedForBossesAndHardEnemies) {
  const auto scale = VariableGetter::GetDefaultDifficultyScaleSetting();
  EXPECT_FLOAT_EQ(scale->GetDifficultyPrediction(2, 2, false, false), 9);
  EXPECT_FLOAT_EQ(scale->GetDifficultyPrediction(2, 2, false, true), 11.5f);
  EXPECT_FLOAT_EQ(scale->GetDifficultyPrediction(2, 2, true, true), 16.8f);
  EXPECT_FLOAT_EQ(scale->GetDifficultyPrediction(2, 1, false, false), 2);
}

TEST_F(TuningTest, TheChosenDifficultyFollowsTheSavedSettings) {
  Add("DifficultySettingData",
      R"({ "Easy": { "class": "DifficultySettingData", "DifficultyValue": 1 }, "Normal": "DifficultySettingData" })");
  Add("Game/Variable/Gamestate", R"({ "Variable_State_Setting": "SaveGameSettingVariable" })");
  EXPECT_TRUE(DifficultySettingExtension::TrySetCurrentDifficultyValue(1));
  EXPECT_FALSE(DifficultySettingExtension::TrySetCurrentDifficultyValue(2));
  EXPECT_EQ(DifficultySettingExtension::CurrentSetting()->Name(), "Easy");

  SaveGameSettingVariable::Get()->Data().DifficultyType = 7;
  EXPECT_EQ(DifficultySettingExtension::CurrentSetting()->Name(), "Normal");
}

TEST_F(TuningTest, ADifficultyThatWouldStopThingsDoesNotLoad) {
  Add("DifficultySettingData",
      R"({ "Frozen": { "class": "DifficultySettingData", "BulletMovementSpeedMultiplier": 0 } })");
  game.ExpectError("at least 0.01");
  EXPECT_TRUE(DifficultySettingExtension::PossibleSettings().IsEmpty());
}

}  // namespace

}  // namespace gearlock
