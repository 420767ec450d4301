// Drafts, chests and talks, on the real campaign.
#include <set>

#include "engine/quest/QuestMessage.h"
#include "game/core/events/TypedEvents.h"
#include "game/core/rules/GameplayEvent.h"
#include "game/data/definitions/ButtonChoiceVariable.h"
#include "game/data/definitions/MissionSingle.h"
#include "game/data/definitions/MoneyRegulator.h"
#include "game/data/definitions/TankData.h"
#include "game/data/definitions/UnlockableRewardDatabase.h"
#include "game/data/registry/ModifierExtension.h"
#include "game/data/registry/SaveGameExtension.h"
#include "game/data/registry/VariableGetter.h"
#include "game/data/save/SaveGameFactionPowerVariable.h"
#include "game/data/save/SaveGameStringsVariable.h"
#include "game/mainmenu/missions/GameQuestGiver.h"
#include "game/mainmenu/missions/GameQuestJournal.h"
#include "game/mainmenu/missions/QuestPicker.h"
#include "game/mainmenu/treasure/TreasureDrafting.h"
#include "game/modifier/ModifierData.h"
#include "game/modifier/VariableModifiers.h"
#include "game/worldmap/options/WorldFactionEffectController.h"
#include "tests/support/TestGame.h"

namespace gearlock {
namespace {

using Names = std::set<std::string>;

struct MissionsTest : testing::Test {
  MissionsTest() {
    game.Load(R"([
      { "components": { "GameInitiator": { "_orderedFunction": ["Game/Initiator/Initiator_Save"] } },
        "children": [ { "template": "Save/SaveController", "children": [ { "template": "Save/Journal" } ] } ] },
      { "name": "Giver", "components": { "GameQuestGiver": {} } } ])");
    game.Step(3);
  }

  static Names Draft() {
    Names names;
    for (const auto& mission : QuestPicker::GetRandomMission(3)) names.insert(mission->Name().substr(8));
    return names;
  }
  static void Win(const std::string& id) {
    const Shared<MissionData> mission = AssetStore::Load<MissionSingle>("Missions/Mission_" + id)->Mission;
    VariableGetter::GetCurrentMission()->SetMissionData(mission);
    LoadData<GameEvent>("EventTrigger/Win Lose/Trigger_Run_Won")->Raise();
    for (const TreasureReward& reward : mission->ForceUnlockReward()) TreasureDrafting::ForceUnlockReward(reward);
  }
  void TalkTo(const std::string& npc) {
    GameQuestGiver& giver = game.Get<GameQuestGiver>("Giver");
    giver.SetUp(npc);
    giver.StartDialogueWithPlayer([this] { ++finishedTalks; });
    game.Step(10);
  }
  QuestState StateOf(const char* id) { return game.Get<GameQuestJournal>("Journal").FindQuest(id)->State(); }

  TestGame game{WithContent()};
  int finishedTalks = 0;
};

TEST_F(MissionsTest, EachWinOpensTheNextUpToTheFinales) {
  EXPECT_EQ(Draft(), Names{"ForestPatrol"});
  const std::pair<const char*, Names> steps[] = {
      {"ForestPatrol", {"LongSurvey", "ScrapRun"}},
      {"LongSurvey", {"ColdForge", "SeedVault", "ScrapRun"}},
      {"ColdForge", {"SeedVault", "ScrapRun"}},
      {"SeedVault", {"DukesToll", "ScrapRun"}},
      {"DukesToll", {"Whiteout", "ScrapRun"}},
      {"Whiteout", {"MainspringRed", "MainspringBlue", "MainspringGreen", "ScrapRun"}},
  };
  for (const auto& [won, offered] : steps) {
    Win(won);
    EXPECT_EQ(Draft(), offered) << won;
    EXPECT_EQ(QuestPicker::GetRandomMission(3).Last()->Name(), "Mission_ScrapRun") << "the story comes first";
  }
  SaveGameExtension::GetUnlockedEngines()->SetBothViews({"Engine_Steam", "Engine_Diesel"});
  EXPECT_EQ(Draft(), Names{"ScrapRun"}) << "four sections need three engines";
}

TEST_F(MissionsTest, WithoutPriorityAMissionIsNotOfferedToAFactionAtItsLimit) {
  Win("ForestPatrol");
  AssetStore::Load<MissionSingle>("Missions/Mission_ScrapRun")->Mission->Priority = 0;
  EXPECT_EQ(Draft(), (Names{"LongSurvey", "ScrapRun"}));
  for (const char* faction : {"Faction_Red", "Faction_Blue"})
    SaveGameFactionPowerVariable::Get()->SetFactionPower(faction, 100);
  EXPECT_EQ(Draft(), Names{"LongSurvey"});
}

TEST_F(MissionsTest, TheStoryOpensEachFactionPowerAtItsMilestone) {
  const Ref<SaveGameFactionPowerVariable> powers = SaveGameFactionPowerVariable::Get();
  for (const char* won : {"ForestPatrol", "LongSurvey", "SeedVault", "ColdForge", "DukesToll", "Whiteout"}) {
    Win(won);
    for (const char* faction : {"Faction_Red", "Faction_Blue", "Faction_Green"})
      for (const auto& [threshold, isOpen] : powers->GetMilestoneData(faction))
        EXPECT_EQ(isOpen, powers->GetFactionPower(faction) >= threshold) << won << ", " << faction << " " << threshold;
  }
  EXPECT_EQ(WorldFactionEffectController::GetAllPossibleLevelModifier().Count(), 9);
}

TEST_F(MissionsTest, AChestGivesWhatIsDueFirstAndNamesTheBiomeThatItCompletes) {
  AssetStore::Current().AddData("Test", R"({ "Chest": { "class": "UnlockableRewardDatabase",
    "_fixedRewardList": [ { "_type": "MapPiece", "_name": "desert_Dunes" },
                          { "_type": "MapPiece", "_name": "desert_Oasis", "_guaranteedOn": 1 } ],
    "_rewardList": [ { "_type": "MapPiece", "_name": "desert_Oasis", "_odd": 99 }, { "_type": "Gem", "_name": "Ruby", "_odd": 99 },
                     { "_type": "Hero", "_name": "Newcomer", "_odd": 1 } ] } })");
  TreasureDrafting chest(AssetStore::Load<UnlockableRewardDatabase>("Test/Chest"));
  using enum ETrasureType;
  EXPECT_EQ(chest.GetReward(1, true), (List<TreasureReward>{{"desert_Dunes", MapPiece}}));
  EXPECT_FALSE(chest.IsEmpty());
  EXPECT_EQ(chest.GetReward(3, true),
            (List<TreasureReward>{{"desert_Oasis", MapPiece}, {"Newcomer", Hero}, {"desert", Biome}}));
  EXPECT_TRUE(chest.IsEmpty()) << "no mission promises it any more";
  EXPECT_TRUE(chest.GetReward(3, true).IsEmpty());
}

TEST_F(MissionsTest, TheBountyIsPaidAtTheTalkAfterTheSecondKill) {
  Callback<void()> goOn;
  AssetStore::Load<GameEventQuest>("Quest/Trigger_Quest_Success")->RegisterOnRaise([&](QuestEventData event) {
    goOn = event.Action;
  });
  TankData::GetEnemyTank()->SetTank("Rust Bucket");
  for (int kills = 0; kills < 2; ++kills) {
    TalkTo("Tinker");
    EXPECT_EQ(StateOf("SQ-Bounty"), QuestState::Active);
    VariableGetter::GetEventTrigger("Gameplay/Trigger_Gameplay_EnemyTank_Destroyed")->Raise();
  }
  TalkTo("Tinker");
  EXPECT_EQ(StateOf("SQ-Bounty"), QuestState::Successful);
  EXPECT_EQ(finishedTalks, 2) << "it waits for the reward screen";
  goOn();
  game.Step(2);
  EXPECT_EQ(finishedTalks, 3);
}

TEST_F(MissionsTest, TheLoanIsAskedOnlyOfACrewThatCanPay) {
  const int debt = AssetStore::Load<Quest>("Quest/SQ-Loan")->FindCounter("Coins")->maximum;
  MoneyRegulator money;
  money.SetMoney(debt - 1);
  TalkTo("Farthing");
  TalkTo("Farthing");
  EXPECT_EQ(finishedTalks, 2);
  EXPECT_EQ(game.Get<GameQuestJournal>("Journal").Tasks().First().counts, "") << "it is paid at one go";
  money.SetMoney(debt);
  TalkTo("Farthing");
  ButtonChoiceVariable::Get()->Choices[1].Action();
  EXPECT_EQ(money.Current(), 0);
  EXPECT_EQ(StateOf("SQ-Loan"), QuestState::Successful);
}

TEST_F(MissionsTest, OnlyTheTankThatFuseAsksForWillDo) {
  TalkTo("Fuse");
  for (const auto& [tank, state] :
       {std::pair{"Rust Bucket", QuestState::Active}, {"Thornback", QuestState::Successful}}) {
    TankData::GetAllyTank()->SetTank(tank);
    TalkTo("Fuse");
    EXPECT_EQ(StateOf("SQ-ShowMe"), state) << tank;
  }
}

TEST_F(MissionsTest, TheDebtorBringsNoGiftThatIsAboardAlready) {
  const auto isMet = [] {
    return LoadData<GameplayEvent>("Variable/GameplayEvent/Event_Farthing")->Matching().IsMatched;
  };
  MoneyRegulator().SetMoney(60);
  TalkTo("Farthing");
  TalkTo("Farthing");
  EXPECT_FALSE(isMet());
  ButtonChoiceVariable::Get()->Choices[1].Action();
  EXPECT_TRUE(isMet());
  VariableGetter::GetAllyActiveModifier()->Add(ModifierExtension::GetModifier("Coupon"));
  EXPECT_FALSE(isMet());
}

TEST_F(MissionsTest, ATalkWithoutAJournalStillEnds) {
  DestroyNow(SceneManager::FindByName("Journal"));
  TalkTo("Tinker");
  EXPECT_EQ(finishedTalks, 1);
}

}  // namespace
}  // namespace gearlock
