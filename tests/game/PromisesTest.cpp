// What the game holds is of use only if its content leads a player there.
#include <set>

#include "game/battle/status/BattleStateVariable.h"
#include "game/core/events/TypedEvents.h"
#include "game/core/observable/Variables.h"
#include "game/data/definitions/FactionData.h"
#include "game/data/definitions/MissionSingle.h"
#include "game/data/definitions/NPCData.h"
#include "game/data/definitions/ProjectileDatabase.h"
#include "game/data/definitions/TankData.h"
#include "game/data/definitions/TankVariableDatabase.h"
#include "game/data/definitions/UnlockableRewardDatabase.h"
#include "game/data/registry/CutsceneExtension.h"
#include "game/data/registry/FactionExtension.h"
#include "game/data/registry/SaveGameExtension.h"
#include "game/data/registry/StringsVariable.h"
#include "game/data/registry/TutorialExtension.h"
#include "game/data/registry/VariableGetter.h"
#include "game/data/save/SaveGameStringIntegersVariable.h"
#include "game/data/save/SaveGameStringsVariable.h"
#include "game/data/save/SaveGameTankDiscoveryVariable.h"
#include "game/mainmenu/expedition/ExpeditionModels.h"
#include "game/mainmenu/missions/GameQuestGiver.h"
#include "game/mainmenu/missions/QuestExtension.h"
#include "game/mainmenu/title/MainMenuController.h"
#include "game/modifier/ModifierData.h"
#include "game/rewards/treasure/UITreasureView.h"
#include "game/story/cutscene/CutscenePlayer.h"
#include "game/worldmap/generation/WorldMapGenerator.h"
#include "game/worldmap/model/WorldMapCellModel.h"
#include "game/worldmap/model/WorldMapCellVariable.h"
#include "game/worldmap/model/WorldMapEventModel.h"
#include "game/worldmap/model/WorldMapModel.h"
#include "tests/support/Detours.h"

namespace gearlock {
namespace {

using Names = std::set<std::string>;

List<std::string> Ids(const std::string& path) { return LoadData<StringsVariable>("Variable/" + path)->Values; }

/// What a player has, or is offered for research, after every mission and chest.
Names Obtainable(ETrasureType type, const std::string& starting) {
  Names names;
  // The second argument is the end of an asset's name: "Relics" reads
  // Variable/Startstate/Variable_Starting_Relics. Being a set, the result takes names that come
  // from several sources only once.
  for (const std::string& id : Ids("Startstate/Variable_Starting_" + starting)) names.insert(id);
  const auto take = [&](const auto& rewards) {
    for (const TreasureReward& reward : rewards)
      if (reward.Type() == type) names.insert(reward.Name());
  };
  take(UnlockableRewardDatabase::GetGlobalTreasure()->RewardList());
  for (const Ref<MissionSingle>& mission : AssetStore::LoadFolder<MissionSingle>("Missions")) {
    // A mission contributes in two ways: what it unlocks by itself, and what it puts up for
    // research.
    take(mission->Mission->ForceUnlockReward());
    take(mission->Mission->UnlockBuyable());
  }
  return names;
}

// The preset has to be planted before the loading scene starts, so that the game comes up with
// that progress. Callers can rely on the title being reached.
void ComeHome(TestGame& game, const std::string& preset) {
  PlantPreset(preset);
  SceneManager::Load("LoadingScene");
  game.Play("await text Play on this device", 40);
}

TEST(Promises, EveryRelicAndMachineCanBeUnlockedAndThenDrops) {
  TestGame game{WithContent()};
  const Names obtainable = Obtainable(ETrasureType::Relic, "Relics");
  const auto all = AssetStore::LoadFolder<ModifierData>("Game/Variable/Modifiers/Type");
  // An empty or misplaced folder would let the loop below pass without checking a thing.
  ASSERT_GT(all.Count(), 60);
  for (const Ref<ModifierData>& modifier : all) {
    const bool isMachine = modifier->Type() == ModifierType::Machine;
    // Curses and the modifier with ID 24 are left out on purpose. Whatever is neither a machine
    // nor such a relic is skipped, so a new kind of modifier is not covered until it is added
    // here.
    const bool isRelic = modifier->Type() == ModifierType::Mod && !modifier->IsCurse && modifier->ID() != "24";
    if (!isMachine && !isRelic) continue;
    EXPECT_TRUE(obtainable.contains(modifier->ID())) << modifier->ID();
    // To be unlocked is not enough: the modifier must also be in the list for its kind, which is
    // one pool for machines and another for relics.
    EXPECT_TRUE(Ids(isMachine ? "Modifiers/Pools/Machines" : "AllData/Variable_All_Relics").Contains(modifier->ID()))
        << modifier->ID();
  }
}

// Drafts leave out what is unlocked.
TEST(Promises, EveryShotThatPlayersFindForGoodHasAMerchantWhoStocksIt) {
  TestGame game{WithContent()};
  Names ids = Obtainable(ETrasureType::Projectile, "Projectiles");
  // Quests are a further source that Obtainable does not know, so their projectiles are added by
  // hand.
  for (const Ref<Quest>& quest : AssetStore::LoadFolder<Quest>("Quest"))
    for (const TreasureReward& reward : QuestExtension::GetReward(quest))
      if (reward.Type() == ETrasureType::Projectile) ids.insert(reward.Name());
  for (const std::string& id : ids) {
    const auto stocksIt = [&](const std::string& name) {
      return NPCData::Get(name)->HasSellProjectilesService() &&
             NPCData::Get(name)->IsSellProjectile(VariableGetter::GetProjectileDatabase()->Get(id));
    };
    // Only merchants whom a player can obtain are asked. One who stocks the shot but can never be
    // unlocked does not help.
    EXPECT_TRUE(std::ranges::any_of(Obtainable(ETrasureType::NPC, "NPCs"), stocksIt)) << id;
  }
}

TEST(Promises, AFinalesRoadsHoldEveryTankStrangerAndPower) {
  TestGame game{WithContent()};
  ComeHome(game, "After mission 6");
  game.Load(R"([ { "name": "Map", "components": {
    "WorldMapGenerator": { "_mapProceduralGenerator": "." }, "WorldMapPCGenerator": {} } } ])");
  SaveGameExtension::GetUnlockedMapPattern()->SetBothViews({});  // trees take most of the time
  VariableGetter::GetCurrentMission()->SetMissionData(
      AssetStore::Load<MissionSingle>("Missions/Mission_MainspringRed")->Mission);
  WorldMapGenerator& generator = game.Get<WorldMapGenerator>("Map");
  WorldMapModel map;
  // The model learns of a section only through this event, so it must be connected before the
  // first map is made. Otherwise the loop that waits for the final section would have nothing to
  // go by.
  generator.OnSectionCreated += [&] { map.AddGeneratedSection(); };

  // Strangers, tanks and faction powers share one set of names, from which everything met on a
  // road is struck. The default tank is left out, as it is not expected among the enemies.
  Names missing = Obtainable(ETrasureType::NPC, "NPCs");
  for (const std::string& tank : TankVariableDatabase::instance()->GetIDList())
    if (tank != TankVariable::DefaultTankID) missing.insert(tank);
  for (const Ref<FactionData>& faction : FactionExtension::GetAllFactionData())
    for (const FactionPowerMilestone& milestone : faction->Milestones) missing.insert(milestone.FactionEffect());
  ASSERT_GE(missing.size(), 24u);

  // One road cannot be expected to hold everything, so up to 20 are made, and the search ends as
  // soon as nothing is missing. A name that stays out of all of them fails the test.
  for (int run = 0; run < 20 && !missing.empty(); ++run) {
    map.Init();
    for (generator.NewMap(); !map.IsFinalSection();) generator.NewSection();
    for (const Shared<WorldMapCellModel>& cell : map.Cells().WorldHexes()) {
      if (const auto visit = cell->CellEvent.As<WorldMapNPCEventModel>()) missing.erase(visit->NPCId());
      // An enemy can strike two names at once, its tank and the power it carries. Erasing a name
      // that is already gone does nothing.
      if (const auto enemy = cell->CellEvent.As<WorldMapEnemyEventModel>()) {
        missing.erase(enemy->EnemyId());
        missing.erase(enemy->LevelModifier());
      }
    }
  }
  // Comparing with an empty set, rather than asking whether it is empty, makes a failure print the
  // names that were not found.
  EXPECT_EQ(missing, Names());
}

TEST(Promises, FourWhoRepeatAMissionAreAFullHouse) {
  const auto prepare = [] {
    PlantPreset("All unlocked");
    // The mission is exchanged when the new game is triggered, and marked as completed in the same
    // step. That is what makes this run a repetition.
    GameEventRelayer::OnRelay() += [](const std::string& channel) {
      if (channel != "Trigger_MainMenu_NewGame") return;
      const Shared<MissionData> mission = AssetStore::Load<MissionSingle>("Missions/Mission_ScrapRun")->Mission;
      VariableGetter::GetCurrentMission()->SetMissionData(mission);
      SaveGameExtension::GetCompletedMission()->Unlock(mission->MissionID(), true);
    };
  };
  const auto untilSettingOff = [](Playthrough& run) {
    return !run.Session().On(0, [] { return SceneManager::IsLoaded("WorldMapScene"); });
  };
  Playthrough run({.players = 4, .prepare = prepare, .goesOn = untilSettingOff});
  ASSERT_EQ(run.Play(), "");
  run.Session().On(0, [] {
    const auto earned = [] { return SaveGameExtension::GetAchievementSave()->GetUnlockValue("FullHouse"); };
    // The check before the trigger shows that neither the preset nor the way through the menu has
    // earned the achievement; it has to come from the finished mission.
    EXPECT_EQ(earned(), 0);
    VariableGetter::GetMarkMissionFinishedTrigger()->Raise(true);
    EXPECT_EQ(earned(), 1);
  });
}

TEST(Promises, TheLessonsAreNoHarderAfterAFinale) {
  const auto enemyHealth = [](bool isAfterFinale) {
    TestGame game{WithContent()};
    TutorialExtension::IsEnableTutorialVariable()->SetValue(true);
    ComeHome(game, "After mission 6");
    // These are the traces a finale would leave: a late section, its biome and a strong encounter.
    // The lesson has to replace them, which the check for "forest" below confirms for the biome.
    if (isAfterFinale) {
      VariableGetter::GetCurrentSectionID()->SetValue(4);
      VariableGetter::GetCurrentBiomeID()->SetValue("snow");
      BattleStateVariable::Get()->SetEncounterEnemy(1, true, 1, 1, true);
    }
    SceneManager::FindFirst<MainMenuController>()->ReplayTutorial();
    for (int press = 0; press < 20 && !SceneManager::IsLoaded("GameplayScene"); ++press) game.Play("press Return", 30);
    game.StepSeconds(1);
    EXPECT_EQ(TutorialExtension::GetPlayingTutorial(), "Tutorial_Opening_1");
    EXPECT_EQ(VariableGetter::GetCurrentBiomeID()->Value(), "forest");
    return TankData::GetTankMaxHealth(true)->Value();
  };
  // Each call builds a game of its own, so neither measurement can affect the other and their
  // order does not matter.
  EXPECT_EQ(enemyHealth(true), enemyHealth(false));
}

TEST(Promises, AQuestsRewardIsShownWhenItsGiverHasSpoken) {
  TestGame game{WithContent()};
  ComeHome(game, "After mission 6");
  SceneManager::FindFirst<MainMenuController>()->HideFrontMenu();
  Copy(AssetStore::Load<SceneObject>("Treasure/Treasure"));
  TankData::GetAllyTank()->SetTank("Thornback");
  const Ref<GameQuestGiver> fuse = NewObject("Fuse")->Add<GameQuestGiver>();
  fuse->SetUp("Fuse");
  std::string told;
  // The same scene is seen over many presses, so a note is added only if the text does not already
  // end with it.
  const auto note = [&](const std::string& what) {
    if (!told.ends_with(what)) told += what;
  };
  for (int visit = 0; visit < 2; ++visit) {
    bool hasEnded = false;
    fuse->StartDialogueWithPlayer([&] { hasEnded = true; });
    for (int press = 0; press < 60 && !hasEnded; ++press) {
      game.Play("press Return", 20);
      // The reward is looked for before the cutscene. Were it shown while the giver still speaks,
      // another "ShowMe_Done" would follow it in the text and the comparison at the end would
      // fail.
      if (SceneManager::FindFirst<UITreasureView>()) note(" reward");
      if (CutsceneExtension::IsCutscenePlaying()) note(" " + CutscenePlayer::instance->CutscenePlayed);
    }
    ASSERT_TRUE(hasEnded);
  }
  EXPECT_EQ(told, " ShowMe ShowMe_Done reward");
  EXPECT_TRUE(SaveGameExtension::GetUnlockedProjectiles()->IsUnlocked("Wisp"));
}

TEST(Promises, NoScoutIsPaidWhenEveryTankIsOwned) {
  // The player with tanks still to find is the counterpart: the same payment of 30 must be
  // accepted there, so that a refusal in the other case is due to the full collection.
  for (const bool ownsAll : {false, true}) {
    TestGame game{WithContent()};
    ComeHome(game, ownsAll ? "All unlocked" : "After mission 6");
    SaveGameTankDiscoveryVariable::Get()->NoteTankEncountered("Hive");
    EXPECT_EQ(ExpeditionTransferModel().TransferMoney(30), !ownsAll);
  }
}

}  // namespace
}  // namespace gearlock
