/*
 * These tests check what a finished mission pays and how the player is shown it, from treasure,
 * faction bars and bill to summary, gain cards, notices and achievements. The base fixture plants
 * a small mission with a chest, runs a game and collects the names of raised events. Most scene
 * tests load templates, raise triggers or call a controller, step the game on, then compare label
 * texts, event counts or the save. A derived fixture adds the start of the achievement scene;
 * preparing the save before or after that start decides whether a test checks catching up or live
 * progress.
 */
#include <gtest/gtest.h>

#include "engine/ui/Canvas.h"
#include "engine/ui/Label.h"
#include "game/core/events/TypedEvents.h"
#include "game/core/pool/GlobalPool.h"
#include "game/data/definitions/MissionSingle.h"
#include "game/data/definitions/MoneyRegulator.h"
#include "game/data/definitions/ProjectileDatabase.h"
#include "game/data/definitions/RelicDatabase.h"
#include "game/data/definitions/TankVariable.h"
#include "game/data/definitions/TankVariableDatabase.h"
#include "game/data/definitions/UnlockableRewardDatabase.h"
#include "game/data/registry/CutsceneExtension.h"
#include "game/data/registry/ProjectileExtension.h"
#include "game/data/registry/QueuePopUpExtension.h"
#include "game/data/registry/SaveGameExtension.h"
#include "game/data/registry/VariableGetter.h"
#include "game/data/save/SaveGameFactionPowerVariable.h"
#include "game/data/save/SaveGameFlagVariable.h"
#include "game/data/save/SaveGameProgression.h"
#include "game/data/save/SaveGameShopVariable.h"
#include "game/data/save/SaveGameStringIntegersVariable.h"
#include "game/data/save/SaveGameStringsVariable.h"
#include "game/data/save/SaveGameTankDiscoveryVariable.h"
#include "game/data/save/SaveModules.h"
#include "game/gameplay/items/ItemResourceData.h"
#include "game/presentation/text/GameTextManager.h"
#include "game/rewards/achievements/AchievementController.h"
#include "game/rewards/faction/UIFactionController.h"
#include "game/rewards/gains/GainInfoController.h"
#include "game/rewards/gains/GainInfoView.h"
#include "game/rewards/gains/QueuePopUpItemView.h"
#include "game/rewards/result/UIEndgameController.h"
#include "game/rewards/treasure/UIFailReportCardView.h"
#include "game/rewards/treasure/UITreasureController.h"
#include "game/story/cutscene/CutscenePlayer.h"
#include "game/worldmap/view/EnemyIntroController.h"
#include "tests/support/Heard.h"
#include "tests/support/Seat.h"
#include "tests/support/TestGame.h"
#include "tests/support/Texts.h"

namespace gearlock {
namespace {

// The planted mission pays 200 coins and has a chest of three rewards with equal odds, one forced
// unlock, one buyable shot, and faction changes of +20 and -15. The expected numbers in the tests
// below come from this data, so a change here has to be carried through to them.
struct RewardsTest : testing::Test {
  RewardsTest() {
    AssetStore::Current().AddData("Test", R"({
      "Chest": { "class": "UnlockableRewardDatabase", "_rewardList": [ { "_name": "Glacier", "_odd": 1 },
        { "_type": "MapPattern", "_name": "Mill", "_odd": 1 }, { "_name": "BlazeBomb", "_odd": 1 } ] },
      "Mission": { "class": "MissionSingle", "Mission": { "_moneyReward": 200, "Treasure": "Test/Chest",
        "_forceUnlockReward": [ { "_type": "NPC", "_name": "Farthing" } ], "_unlockBuyable": [ { "_name": "ThunderCoil" } ],
        "_updatedFlagsOnCompleted": [ { "x": "Red_Milestone_1", "y": true } ],
        "factionRewards": [ { "faction": "Game/Variable/Factions/Faction_Red", "powerGained": 20 },
                            { "faction": "Game/Variable/Factions/Faction_Blue", "powerGained": -15 } ] } } })");
    // The data must be planted before this load can find it. The mission's own chest path,
    // Test/Chest, points into the same planted asset.
    VariableGetter::GetCurrentMission()->SetMissionData(AssetStore::Load<MissionSingle>("Test/Mission")->Mission);
    SitDown();
    // These are the coins carried in the run. With the mission's 200 they make the 1000 that the
    // bank must hold at the end of the first test.
    MoneyRegulator().SetMoney(800);
  }
  std::string Text(std::string_view object, std::string_view path) {
    return game.Get<SceneObject>(object).FindChild(path)->Find<Label>()->GetText();
  }
  // Adds the names heard since the last call to those kept before, so a count covers the whole
  // test so far and not just the latest steps. Splitting at the name gives one piece more than
  // there are matches: two matches make three pieces. The match is on part of the text, so a
  // prefix counts all channels that begin with it.
  int Count(const std::string& channel) {
    _names += " " + heard.Take();
    return static_cast<int>(Split(_names, channel).size()) - 1;
  }

  // Members are built in the order of declaration and before the constructor's body, so the game
  // exists before the listener and before any data is planted. They are destroyed in reverse,
  // which lets the listener go first.
  TestGame game{WithContent()};
  Heard heard;
  std::string _names;
};

// Two copies of the treasure template are in the scene and both triggers are raised twice. The
// bank must still grow by one payment, 800 + 200 = 1000, and the chest must still give two
// rewards.
TEST_F(RewardsTest, AMissionEndsWithBankChestAndBarsAndPaysOnce) {
  game.Load(
      R"([ { "template": "Treasure/Treasure" }, { "template": "Treasure/Treasure" }, { "template": "Faction/Factions" } ])");
  // The save already holds the values after the mission. The bars work back from them to find
  // where to start: 30 - 20 = 10 for red and 0 + 15 = 15 for blue.
  SaveGameFactionPowerVariable::Get()->Values = {{"Faction_Red", 30}, {"Faction_Blue", 0}};
  for (int report = 0; report < 2; ++report) VariableGetter::GetMarkMissionFinishedTrigger()->Raise(true);
  for (int report = 0; report < 2; ++report) VariableGetter::GetWorldEndTrigger()->Raise();
  EXPECT_EQ(Text("Stock", "Amount"), "0");
  game.StepSeconds(5);
  EXPECT_EQ(Text("Run", "Amount"), "0");
  EXPECT_EQ(Text("Stock", "Amount"), "1000");
  // Steps until the treasure sequence reports its end, with 1200 frames as the limit so that a
  // sequence that hangs fails the test instead of blocking it.
  for (int frame = 0; frame < 1200 && Count("Trigger_Treasure_Finished") == 0; ++frame) game.Step();

  EXPECT_EQ(Text("Faction_Red", "Power"), "10");
  EXPECT_EQ(Text("Faction_Blue", "Power"), "15");
  game.StepSeconds(1.6f);
  // By now the bars are moving, and the label shows the current power followed by the change still
  // to come.
  EXPECT_NE(Text("Faction_Red", "Power").find(" +"), std::string::npos);
  const std::string losing = Text("Faction_Blue", "Power");  // such as "4 -4"
  ASSERT_NE(losing.find(" -"), std::string::npos);
  // Blue ends at zero, so the power shown and the loss still to come must cancel out at any moment
  // of the animation. For "4 -4" the first stoi stops at the space and gives 4, the second skips
  // the space and gives -4.
  EXPECT_EQ(std::stoi(losing) + std::stoi(losing.substr(losing.find(' '))), 0);
  game.StepSeconds(12);
  EXPECT_EQ(Text("Faction_Red", "Power"), "30");
  EXPECT_EQ(Count("Trigger_FactionBar_Milestone_Get"), 1);
  EXPECT_EQ(Count("Trigger_Faction_Finished"), 1);

  // A late report of a loss must neither pay again nor take back what the win has paid, so the
  // bank stays at 1000.
  VariableGetter::GetMarkMissionFinishedTrigger()->Raise(false);  // giving up on the way home
  EXPECT_EQ(MoneyRegulator().GetStockedMoney(), 1000);
  EXPECT_TRUE(SaveGameExtension::GetUnlockedNPCs()->IsUnlockedInThisPlaythrough("Farthing"));
  EXPECT_EQ(SaveGameShopVariable::Get()->Values.Count(), 1);
  const auto shots = SaveGameExtension::GetUnlockedProjectiles();
  // The draw may give two shots, or one shot and the map pattern. Adding both lists makes the
  // check hold for either outcome.
  EXPECT_EQ(shots->UnlockedData.Count() + SaveGameExtension::GetUnlockedMapPattern()->UnlockedData.Count(), 2);
  EXPECT_TRUE(shots->PlaythroughData.IsEmpty());
}

// The mission with faction changes must not report the end as soon as the view opens, whereas one
// with empty data must do so within Open itself, as no frame is stepped in between.
TEST_F(RewardsTest, TheFactionsOnlyShowWhenTheMissionChangesTheirPower) {
  game.Load(R"([ { "template": "Faction/Factions" } ])");
  UIFactionController& factions = game.Get<UIFactionController>("Factions");
  factions.Open();
  EXPECT_EQ(Count("Trigger_Faction_Finished"), 0);
  factions.Close();
  VariableGetter::GetCurrentMission()->SetMissionData(Make<MissionData>());
  factions.Open();
  EXPECT_EQ(Count("Trigger_Faction_Finished"), 1);
}

// Compares the fixed rewards of the first mission's chest with the drop lists of three tanks. A
// name in both would make the chest hand out a shot that could already be picked up during the
// mission.
TEST_F(RewardsTest, TheFirstChestHoldsNoShotThatItsMissionHasOffered) {
  const Shared<MissionData> first = AssetStore::Load<MissionSingle>("Missions/Mission_ForestPatrol")->Mission;
  for (const char* tank : {"Hive", "Rust Bucket", "Thornback"})
    for (const FixedReward& reward : first->Treasure->FixedRewardList())
      EXPECT_FALSE(TankVariable::Get(tank)->ProjectileDrops().Contains(reward.Name())) << tank << reward.Name();
}

// The second request is made while the first is still pending, so its callback has to wait its
// turn. The first list also holds a hero and an unknown shot, which must be passed over without
// holding up the map piece, the biome or the callback.
TEST_F(RewardsTest, RewardsShowInTurnAndThoseWithoutADisplayStopNothing) {
  game.Load(R"([ { "template": "Treasure/Treasure" } ])");
  std::string order;
  UITreasureController::Instance->ShowQuestReward({{"Somebody", ETrasureType::Hero},
                                                   {"desert_Oasis", ETrasureType::MapPiece},
                                                   {"desert", ETrasureType::Biome},
                                                   {"No such shot", ETrasureType::Projectile}},
                                                  false, [&] { order += "map "; });
  UITreasureController::Instance->ShowQuestReward({{"Diesel_Piston", ETrasureType::EnginePiece}}, false,
                                                  [&] { order += "engine"; });
  // Long enough for the whole first request but too short for the second, so a queue that ran both
  // at once would already show "engine" here.
  game.StepSeconds(5.7f);
  EXPECT_EQ(order, "map ");
  EXPECT_EQ(Count("Trigger_MapPiece_Scene_Start"), 1);
  EXPECT_EQ(Count("Trigger_MapComplete_End"), 1);
  game.StepSeconds(4);
  EXPECT_EQ(order, "map engine");
}

TEST_F(RewardsTest, EachLandmarkOfTheChestHasANameAndAPicture) {
  int count = 0;
  for (const UnlockableReward& reward : UnlockableRewardDatabase::GetGlobalTreasure()->RewardList()) {
    if (reward.Type() != ETrasureType::MapPattern) continue;
    ++count;
    EXPECT_TRUE(GameTextManager::HasText("landmark-" + reward.Name())) << reward.Name();
    EXPECT_TRUE(AssetStore::Current().Index().Find("Hexes/" + reward.Name())) << reward.Name();
  }
  // Without this the test would also pass if the chest held no landmark at all and the loop
  // checked nothing.
  EXPECT_GT(count, 0);
}

// The second cost line makes up the difference between a fixed 100 and the coins lost. A loss of
// 750 gives -100 and -650, a loss of 100 leaves 0, and a loss of 0 needs +100, which turns the fee
// into a bonus. The colour tag appears where that line is not a deduction.
TEST_F(RewardsTest, TheBillComesToWhatIsLost) {
  game.Load(R"([ { "template": "Theme/Screen", "children": [ { "template": "Treasure/Bill" } ] } ])");
  const struct {
    int lost;
    const char *item, *costs, *total;
  } cases[] = {{750, "Convenience Fee", "-100\n-650", "-750"},
               {100, "Convenience Fee", "-100\n<color=#050505>0</color>", "-100"},
               {0, "Pity Bonus", "-100\n<color=#050505>100</color>", "0"}};
  for (const auto& bill : cases) {
    game.Get<UIFailReportCardView>("Bill").Init(bill.lost);
    EXPECT_TRUE(Text("Bill", "Items").ends_with(bill.item));
    EXPECT_EQ(Text("Bill", "Costs"), bill.costs);
    EXPECT_EQ(Text("Bill", "Total cost"), bill.total);
  }
}

TEST_F(RewardsTest, TheSummaryNamesTheChestAndTheFactions) {
  // The finish event has to exist as an asset before the scene loads, because the controller's
  // data refers to it by path.
  AssetStore::Current().AddData("Test/End", R"({ "SummaryOver": "GameEvent" })");
  game.Load(R"([ { "name": "Summary", "children": [ { "template": "Theme/Text", "name": "Lines" } ], "components": {
    "UIEndgameView": { "_reward": "Lines" },
    "UIEndgameController": { "_view": ".", "_endgameFinishEvent": "Test/End/SummaryOver" } } } ])");
  game.StepSeconds(4.5f);
  const std::string lines = Text("Summary", "Lines");
  // Every line ends in a line break, so three breaks mean three lines: one for the chest and one
  // for each faction the mission changes.
  EXPECT_EQ(std::ranges::count(lines, '\n'), 3);
  EXPECT_NE(lines.find(" +20\n"), std::string::npos);
  EXPECT_TRUE(lines.ends_with(" -15\n"));
  EXPECT_EQ(Count("SummaryOver"), 0);
  game.StepSeconds(1);
  EXPECT_EQ(Count("SummaryOver"), 1);
}

// The middle name belongs to no known shot and must be skipped, so the second card is IceSpike.
TEST_F(RewardsTest, GainsAreConfirmedOneByOneAndNotInTheirFirstSecond) {
  game.Load(R"([ { "name": "Gains", "components": { "GainInfoController": {} } } ])");
  int finished = 0;
  game.Get<GainInfoController>("Gains").ShowProjectilePopUp({"Glacier", "No such shot", "IceSpike"},
                                                            [&] { ++finished; });
  // Return goes down 30 frames after the start and is held for 60 more. A press that began too
  // early must not confirm later just because the key is still down, so Glacier is still on the
  // card afterwards.
  game.Play("wait 30\nhold Return\nwait 60\nrelease Return\nwait 2");
  EXPECT_EQ(Text("Card", "Name"), ProjectileExtension::GetProjectile("Glacier")->GetName());
  game.Play("press Return", 70);
  EXPECT_EQ(Text("Card", "Name"), ProjectileExtension::GetProjectile("IceSpike")->GetName());
  // Return is pressed twice more, but the callback must run once.
  game.Play("press Return\nwait 70\npress Return", 2);
  EXPECT_EQ(finished, 1);
}

// Nine requests meet eight slots in each round. The ninth is not kept for later, since nothing is
// shown once the eight have gone. The second round reaches eight again only if the first has
// returned its slots.
TEST_F(RewardsTest, NoticesFillEightSlotsAndGiveThemBack) {
  game.Load(R"([ { "template": "Pools/GlobalPool" }, { "template": "UI/QueuePopUp/Notices" } ])");
  game.Step();
  const auto shown = [] { return SceneManager::FindAll<QueuePopUpUpgradeView>().Count(); };
  QueuePopUpExtension::GetPopUpUpgradeEvent()->Raise(ProjectileExtension::GetProjectile("IceSpike"));
  EXPECT_EQ(shown(), 0);
  for (int round = 0; round < 2; ++round) {
    for (int i = 0; i < 9; ++i)
      QueuePopUpExtension::GetPopUpUpgradeEvent()->Raise(ProjectileExtension::GetProjectile("Glacier"));
    game.StepSeconds(2.3f);
    EXPECT_EQ(shown(), 8);
    game.StepSeconds(0.4f);
    EXPECT_EQ(shown(), 0);
  }
}

struct AchievementTest : RewardsTest {
  // Loads the achievement scene and raises the loading event, then steps three frames so the
  // controller can take in the save. What a test unlocks before this call counts as already
  // reached, what it unlocks afterwards as new progress.
  void Start() {
    game.Load(R"([ { "template": "Result/Rewards" } ])");
    LoadData<GameEvent>("EventTrigger/Trigger_Loading_Initiated")->Raise();
    game.Step(3);
  }
  static int Saved(const std::string& id) { return SaveGameExtension::GetAchievementSave()->GetUnlockValue(id); }
};

TEST_F(AchievementTest, FollowMissionsTutorialsAndTanks) {
  Start();
  SaveGameExtension::GetCompletedTutorial()->Unlock("Tutorial_Opening_CutsceneComplete", false);
  SaveGameExtension::GetCompletedMission()->Unlock("MQ-ForestPatrol", true);
  SaveGameExtension::GetCompletedMission()->Unlock("MQ-LongSurvey", true);
  SceneManager::FindFirst<AchievementController>()->OnMissionFinished(true);
  SaveGameTankDiscoveryVariable::Get()->NoteGainTank("Thornback", true);
  game.Step(2);
  for (const char* id : {"Apprentice", "OpenRoad", "OneHandCrew", "Prickly"}) EXPECT_EQ(Saved(id), 1) << id;
  for (const char* id : {"NoToll", "FullHouse"}) EXPECT_EQ(Saved(id), 0) << id;
  // Four achievements are reached at once but share a single update event, while each has its own
  // pop-up request.
  EXPECT_EQ(Count("Trigger_Achievement_Updated"), 1);
  EXPECT_EQ(Count("PopUp_Text_Request_"), 4);
}

TEST_F(AchievementTest, ACrewOfTwoIsNeitherAloneNorFull) {
  // The second player has to join before the start. The test then expects neither the achievement
  // for playing alone nor the one for a full crew.
  VariableGetter::GetActivePlayerDataSet()->Add(VariableGetter::GetPlayerData(2));
  Start();
  SceneManager::FindFirst<AchievementController>()->OnMissionFinished(true);
  game.Step(2);
  EXPECT_EQ(Saved("OneHandCrew") + Saved("FullHouse"), 0);
}

TEST_F(AchievementTest, WhatTheSavedGameHasReachedAlreadyIsAnnouncedOnce) {
  SaveGameExtension::GetCompletedMission()->Unlock("MQ-ForestPatrol", true);
  SaveGameTankDiscoveryVariable::Get()->NoteGainTank("Thornback", true);
  SaveGameExtension::GetGameFlags()->SetFlag("Ending_Blue", true);
  Start();
  // The menu is entered twice, yet the three achievements found in the save must be announced once
  // each.
  for (int visit = 0; visit < 2; ++visit) LoadData<GameEvent>("EventTrigger/Main Menu/Trigger_MainMenu_Enter")->Raise();
  game.Step(2);
  EXPECT_EQ(Saved("OpenRoad") + Saved("Prickly") + Saved("BlueKey"), 3);
  EXPECT_EQ(Count("PopUp_Text_Request_"), 3);
}

TEST_F(AchievementTest, ASavedPercentageIsNotTakenForACount) {
  SaveGameTankDiscoveryVariable::Get()->NoteGainTank("Thornback", false);
  // Integer division, as one discovered tank is saved as a share of all. With 12 unlockable tanks
  // it would be 100 / 12 = 8, and reading that 8 as a number of tanks would give a wrong progress.
  // HereAndThere below is the opposite case, a plain count that must stay 2.
  const int percent = 100 / TankVariableDatabase::instance()->UnlockableTankCount();
  SaveGameExtension::GetAchievementSave()->Set("FullGarage", percent, true);
  SaveGameExtension::GetAchievementSave()->Set("HereAndThere", 2, true);
  Start();
  EXPECT_EQ(AssetStore::Load<AchievementData>("Achievements/FullGarage")->Current(), percent);
  EXPECT_EQ(AssetStore::Load<AchievementData>("Achievements/HereAndThere")->Current(), 2);
}

// Buys and unlocks all that any mission offers. Each offer must be in the database's list of
// buyable relics or shots, and the research achievement must then stand at exactly 100 percent, so
// content that no mission offers must not hold it back.
TEST_F(AchievementTest, ResearchingAllThatTheMissionsOfferIsAllOfIt) {
  for (const Ref<MissionSingle>& mission : AssetStore::LoadFolder<MissionSingle>("Missions"))
    for (const TreasureReward& offer : mission->Mission->UnlockBuyable()) {
      SaveGameShopVariable::Get()->UnlockShopItem(offer);
      const bool isRelic = offer.Type() == ETrasureType::Relic;
      (isRelic ? SaveGameExtension::GetUnlockedRelics() : SaveGameExtension::GetUnlockedProjectiles())
          ->Unlock(offer.Name(), true);
      EXPECT_TRUE((isRelic ? RelicDatabase::instance()->BuyableRelics()
                           : VariableGetter::GetProjectileDatabase()->BuyableProjectiles())
                      .Contains(offer.Name()))
          << offer.Name();
    }
  Start();
  SceneManager::FindFirst<AchievementController>()->ForceResearch();
  EXPECT_EQ(AssetStore::Load<AchievementData>("Achievements/HalfwayWise")->Current(), 100);
}

}  // namespace
}  // namespace gearlock
