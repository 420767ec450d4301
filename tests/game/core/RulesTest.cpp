#include <set>

#include "engine/quest/QuestJournal.h"
#include "game/core/events/TypedEvents.h"
#include "game/core/observable/Variables.h"
#include "game/core/rules/GameplayEventAction.h"
#include "game/core/rules/GameplayEventController.h"
#include "game/core/util/HashCode.h"
#include "game/core/util/Pairs.h"
#include "game/data/registry/QuestJournalVariable.h"
#include "game/data/registry/SaveGameExtension.h"
#include "game/data/registry/StringsVariable.h"
#include "game/data/save/SaveGameFactionPowerVariable.h"
#include "game/data/save/SaveGameFlagVariable.h"
#include "game/data/save/SaveGameProgression.h"
#include "game/data/save/SaveGameStringsVariable.h"
#include "tests/support/Heard.h"
#include "tests/support/TestGame.h"

namespace gearlock {
namespace {

/// Yields its argument as a number.
class EchoGetter : public GameplayEventValueGetter {
  ENGINE_CLASS(EchoGetter, GameplayEventValueGetter)

 public:
  int timesAsked = 0;

 private:
  double Measure() override { return ++timesAsked, std::stod(TemporaryValue()); }
};
DESCRIBE(EchoGetter) {}

void AddData(std::string_view folder, std::string_view json) { AssetStore::Current().AddData(folder, json); }

TEST(Rules, PassWhenAllRequirementsOfOneGroupDo) {
  TestGame game;
  const Ref<EchoGetter> echo = AssetStore::Create<EchoGetter>();
  const auto in01 = [&](const char* value, bool isNot = false) {
    return GameplayEventRequirements{echo, value, 0, 1, isNot};
  };
  const GameplayEventRequirements yes = in01("0.5"), no = in01("1.01"), withoutGetter{.Min = 1, .Max = 1};
  const struct {
    const char* what;
    List<RequirementGroup> rule;
    bool passes;
    int timesAsked;
  } cases[] = {
      {"no groups", {}, true, 0},
      {"an empty group", {{no}, RequirementGroup()}, true, 1},
      {"no getter", {{withoutGetter}}, true, 0},
      {"both bounds", {{in01("0"), in01("1")}}, true, 2},
      {"below", {{in01("-0.01")}}, false, 1},
      {"the first failure ends a group", {{yes, no, yes}}, false, 2},
      {"the first pass ends the rule", {{no}, {yes}, {no}}, true, 2},
      {"negated inside", {{in01("1", true)}}, false, 1},
      {"negated outside", {{in01("2", true)}}, true, 1},
      {"not a number", {{in01("nan")}}, false, 1},
      {"not a number, negated", {{in01("nan", true)}}, true, 1},
  };
  for (const auto& c : cases) {
    echo->timesAsked = 0;
    EXPECT_EQ(GameplayEvent::IsMatch(c.rule), c.passes) << c.what;
    EXPECT_EQ(echo->timesAsked, c.timesAsked) << c.what;
  }
}

TEST(Rules, ChooseWhichEventFiresAtStart) {
  TestGame game;
  AddData("", R"({ "Echo": "EchoGetter", "Passed": "GameEvent", "Failed": "GameEvent",
    "Yes": { "class": "ScriptableRules", "_requirements": [ { "ValueGetter": "Echo", "AdditionalGetterInfo": "0" } ] },
    "No": { "class": "ScriptableRules", "_requirements": [ { "ValueGetter": "Echo", "AdditionalGetterInfo": "1" } ] } })");
  AssetStore::Current().AddTemplate("Gate", R"({ "components": { "ActionByRules": {
    "_onStartSuccess": [ { "to": "asset:Passed", "call": "Raise" } ], "_onStartFailed": [ { "to": "asset:Failed", "call": "Raise" } ] } } })");
  Heard heard;
  game.Load(R"([ { "template": "Gate", "components": { "ActionByRules": { "_onStartRule": "No" } } },
    { "template": "Gate" }, { "template": "Gate", "components": { "ActionByRules": { "_onStartRule": "Yes" } } } ])");
  game.Step();
  EXPECT_EQ(heard.Take(), "Failed Passed");
}

struct GameplayEventsTest : testing::Test {
  GameplayEventsTest() {
    AddData("Game/Variable/Gamestate", R"({ "Variable_State_ExecutedEvent": "StringsVariable" })");
    AddData("Game/Variable/GameplayEvent", R"({ "Variable_GameplayEvent_LastResult": "GameplayQueryResult" })");
    AddData("Game/EventTrigger",
            R"({ "Trigger_GameplayEvent_Match": "GameEvent", "Trigger_Cutscene_Play": "GameEventString",
      "Trigger_GameplayEvent_SetModifier": "GameEventString", "Trigger_GameplayEvent_RemoveModifier": "GameEventString" })");
    AddData("Game/EventTrigger/UI/Merchant", R"({ "Trigger_Merchant_Open": "GameEventMerchant" })");
    AddData("Game/EventTrigger/WorldMap Event", R"({ "Trigger_World_Event_Base_Executed": "GameEvent" })");
    AddData("", R"({ "Echo": "EchoGetter",
      "Never": { "class": "GameplayEvent", "Priority": 9, "ListRequirements": [ [ { "ValueGetter": "Echo", "AdditionalGetterInfo": "1" } ] ] },
      "Low": { "class": "GameplayEvent", "Priority": 2, "Replayability": "Repeatable" },
      "A": { "class": "GameplayEvent", "Priority": 5 },
      "B": { "class": "GameplayEvent", "Priority": 5, "Replayability": "One_Time_Only" },
      "Bless": { "class": "GameplayEventActionSetModifier", "_modifierName": "Luck", "_active": true },
      "Cure": { "class": "GameplayEventActionSetModifier", "_modifierName": "Rust" },
      "Story": { "class": "GameplayEventCutscene", "Actions": ["Bless", "Cure"], "CutscenePlayed": "Intro" },
      "Shop": { "class": "GameplayEventMerchant", "NPC_ID": "Tinker" },
      "AnyOfThree": { "class": "GameplayEventActionRandomCutscene", "cutsceneName": ["a", "b", "c"],
        "cutsceneCommandTrigger": "Game/EventTrigger/Trigger_Cutscene_Play" },
      "Twins": { "class": "GameplayEventActionRandomCutscene", "cutsceneName": ["x", "x"],
        "cutsceneCommandTrigger": "Game/EventTrigger/Trigger_Cutscene_Play" } })");
  }
  GameplayEventController& Offer(const std::string& events) {
    AddData("", R"({ "Table": { "class": "VariableGameplayEvents", "_gameEvents": )" + events + "} }");
    game.Load(R"([ { "name": "Events", "components": { "GameplayEventController": { "_originalEventDatabase": "Table" },
      "GameEventListener": { "gameEvent": "Game/EventTrigger/Trigger_GameplayEvent_Match",
        "response": [ { "to": ".:GameplayEventController", "call": "Matching" } ] } } } ])");
    return game.Get<GameplayEventController>("Events");
  }
  /// The name of the event that ran.
  std::string Ask() {
    GameplayQuery().Match();
    const Ref<GameplayQueryResult> result = game.Get<GameplayEventController>("Events").GetLatestResult();
    return result->IsMatched ? result->GameplayEvent->Name() : "none";
  }
  static Ref<GameEventString> Channel(const std::string& name) {
    return LoadData<GameEventString>("EventTrigger/Trigger_" + name);
  }

  TestGame game;
};

TEST_F(GameplayEventsTest, TheHighestPriorityRunsFirstAndOnlyRepeatableEventsComeAgain) {
  GameplayEventController& controller = Offer(R"(["Low", "A", "Never", "B"])");
  std::set<std::string> openings;
  for (int run = 0; run < 20; ++run) {
    const std::string first = Ask(), second = first == "A" ? "B" : "A";
    openings.insert(first);
    EXPECT_EQ(Ask(), second);
    EXPECT_EQ(Ask(), "Low");
    EXPECT_EQ(Ask(), "Low");
    ASSERT_EQ(controller.GetExecutedEvents()->Values, (List<std::string>{first, second, "Low", "Low"}));
    controller.ClearExecutedEvent();
  }
  EXPECT_EQ(openings, (std::set<std::string>{"A", "B"}));
}

TEST_F(GameplayEventsTest, ActionsRunInOrderBeforeTheCutsceneAndAQueryWithoutAMatchClearsTheResult) {
  GameplayEventController& controller = Offer(R"(["Story", "Never"])");
  std::string done;
  for (const std::string name : {"GameplayEvent_SetModifier", "GameplayEvent_RemoveModifier", "Cutscene_Play"})
    Channel(name)->RegisterOnRaise([&done, name](const std::string& what) { done += name + ":" + what + " "; });
  EXPECT_EQ(Ask(), "Story");
  EXPECT_EQ(Ask(), "none");
  EXPECT_EQ(done, "GameplayEvent_SetModifier:Luck GameplayEvent_RemoveModifier:Rust Cutscene_Play:Intro ");
  EXPECT_EQ(controller.GetLatestResult()->Priority, -1);
}

TEST_F(GameplayEventsTest, AMerchantEndsTheMapEventWhenTheShopCloses) {
  Offer(R"(["Shop"])");
  std::string merchant;
  Callback<void()> close;
  LoadData<GameEventMerchant>("EventTrigger/UI/Merchant/Trigger_Merchant_Open")
      ->RegisterOnRaise([&](std::string id, Callback<void()> onClose) { merchant = id, close = onClose; });
  Ask();
  EXPECT_EQ(merchant, "Tinker");
  Heard heard;
  close();
  EXPECT_EQ(heard.Take(), "Trigger_World_Event_Base_Executed");
}

TEST_F(GameplayEventsTest, RandomCutscenesAllPlayBeforeAnyRepeats) {
  std::multiset<std::string> played;
  Channel("Cutscene_Play")->RegisterOnRaise([&](const std::string& name) { played.insert(name); });
  for (int round = 0; round < 5; ++round, played.clear()) {
    for (int i = 0; i < 3; ++i) AssetStore::Load<GameplayEventAction>("AnyOfThree")->Execute("Test");
    EXPECT_EQ(played, (std::multiset<std::string>{"a", "b", "c"}));
  }
  for (int i = 0; i < 3; ++i) AssetStore::Load<GameplayEventAction>("Twins")->Execute("Test");
  EXPECT_EQ(played.count("x"), 3u);
}

/// A run under way, for the getters to look at.
void AddRunState(TestGame& game) {
  AddData(
      "",
      R"({ "On": { "class": "BoolVariable", "_value": true }, "Word": { "class": "StringVariable", "_value": "gear" },
    "Thirty": { "class": "IntVariable", "_value": 30 }, "Max": { "class": "IntVariable", "_value": 120 },
    "Before": { "class": "IntVariable", "_value": -1 }, "Wren": "NPCData", "Shell": "ItemResourceData",
    "Luck": "ModifierData", "Favour": "ModifierData", "Nobody": "ActiveHeroData", "Player": "PlayerDataVariable",
    "Players": { "class": "PlayerDataSet", "items": ["Player"] },
    "Quest": { "class": "Quest", "id": "MQ-1", "giverId": "Wren", "state": "Successful" },
    "GlobalConstant": { "class": "GlobalConstant", "worldState": ["Night"] } })");
  AddData("Game/Variable/Gamestate", R"({
    "Variable_State_Progression": "SaveGameProgression",
    "Variable_State_PlaytroughWinCount": { "class": "IntVariable", "_value": 2 },
    "Variable_State_CurrentWorldMapTile": { "class": "IntVariable", "_value": 2 },
    "Variable_State_WorldEventState": { "class": "IntVariable", "_value": 1 },
    "Variable_State_ExecutedEvent": { "class": "StringsVariable", "Values": ["Story"] },
    "Variable_State_Current_Mission": { "class": "MissionSingle", "Mission": { "_quest": "Quest" } },
    "Variable_State_FactionPower": { "class": "SaveGameFactionPowerVariable", "_milestones": [10, 30] },
    "Variable_State_Unlocked_Shop": { "class": "SaveGameShopVariable", "Values": [ {}, {} ] },
    "Variable_State_Flags": "SaveGameFlagVariable", "Variable_State_PlayerJournal": "QuestJournalVariable",
    "Variable_State_Unlocked_Heroes": "SaveGameStringsVariable", "Variable_State_Unlocked_NPCs": "SaveGameStringsVariable",
    "Variable_State_Unlocked_Biomes": "SaveGameStringsVariable", "Variable_State_Unlocked_Relics": "SaveGameStringsVariable",
    "Variable_State_Completed_Missions": "SaveGameStringsVariable", "Variable_State_Completed_Tutorial": "SaveGameStringsVariable" })");
  AddData("Game/Variable/Tank Battle", R"({
    "Gameplay_Current_Buff_Ally": { "class": "StringsVariable", "Values": ["Debuff_Burn"] },
    "TankBattleHistory_AllyProjectileShot": { "class": "StringsVariable", "Values": ["Shell"] },
    "TankBattleHistory_EnemyProjectileShot": { "class": "StringsVariable", "Values": ["Shell", "Shell"] } })");
  AddData("Game/Variable/Modifiers", R"({
    "Variable_Modifiers_Ally_Active": { "class": "VariableModifiers", "modifiers": ["Luck"] },
    "Variable_Modifiers_Active_Faction": { "class": "VariableModifiers", "modifiers": ["Favour"] } })");
  AddData("Game/Variable/Hero", R"({ "Ally Hero": { "class": "ActiveHeroData", "ActiveHeroVariable": "Wren" } })");
  AddData("Game/Variable/NPC", R"({ "Wren": "NPCData" })");
  AddData("Game/Variable/Projectile",
          R"({ "Variable_Current_Projectile": { "class": "ItemResDataBankVar", "_value": ["Shell"] } })");
  AddData("Game/Variable/World",
          R"({ "Database_WorldEvent": { "class": "WorldEventDatabase", "_allEvents": ["Coin", "Enemy"] } })");

  SaveGameProgression::Get()->Data().AllTimeLose = 3;
  SaveGameProgression::Get()->Data().AllTimeWin = 7;
  SaveGameProgression::Get()->AddDefeatedTank("Brute");
  SaveGameExtension::GetGameFlags()->Values = {{"Set", 1}, {"Half", 0.5}};
  SaveGameFactionPowerVariable::Get()->Values = {{"Red", 5}, {"Blue", 20}, {"Green", 20}};
  SaveGameExtension::GetUnlockedHeroes()->Unlock("Wren", true);
  SaveGameExtension::GetUnlockedHeroes()->Unlock("Later", false);
  SaveGameExtension::GetUnlockedNPCs()->Unlock("Tinker", true);
  SaveGameExtension::GetUnlockedBiomes()->Unlock("forest", true);
  SaveGameExtension::GetUnlockedRelics()->Unlock("Luck", true);
  SaveGameExtension::GetCompletedMission()->Unlock("MQ-0", false);
  SaveGameExtension::GetCompletedTutorial()->Unlock("Walk", false);
  game.Load(R"([ { "name": "Journal", "components": { "QuestJournal": { "_staticQuests": ["Quest"] } } } ])");
  QuestJournalVariable::Get()->SetValue(&game.Get<QuestJournal>("Journal"));
}

TEST(ValueGetters, ReadTheStateOfTheGame) {
  TestGame game;
  AddRunState(game);
  const auto hash = HashCode::GetDoubleHashCode;
  // clang-format off
  const struct { std::string getter, fields, argument; double value; } cases[] = {
      {"GetBool", R"("_boolVariable": "On")", "", 1},
      {"GetBool", "", "", 0},
      {"GetInt", R"("_intVariable": "Thirty")", "", 30},
      {"GetInt", "", "", 0},
      {"GetString", R"("_stringVariable": "Word")", "", hash("gear")},
      {"GetString", "", "", 0},
      {"GetStringsCount", "", "Game/Variable/Gamestate/Variable_State_ExecutedEvent", 1},
      {"GetStringsCount", "", "Nowhere", -1},
      {"GetSaveStringCount", R"("_targetSaveData": "Game/Variable/Gamestate/Variable_State_Unlocked_Heroes")", "", 2},
      {"GetAllTimeLose", "", "", 3},
      {"GetAllTimeWin", "", "", 7},
      {"GetAllTimeWin", R"("_allTimeWinVariable": "Thirty")", "", 30},
      {"GetPlaytroughWin", "", "", 2},
      {"GetFlag", "", "Set", 1},
      {"GetFlag", "", "Half", 0},
      {"GetMissionCompleted", "", "MQ-0", 1},
      {"GetMissionCompleted", "", "Walk", 0},
      {"GetTutorialCompleted", "", "Walk", 1},
      {"GetResearchItemCount", "", "", 2},
      {"GetFactionPower", "", "Blue", 20},
      {"GetFactionPower", "", "Pink", 0},
      {"GetFactionPower", R"("IsMilestoneIndex": true)", "Blue", 0.5},
      {"GetLeadingFactionID", "", "Blue", 1},
      {"GetLeadingFactionID", "", "Green", 0},
      {"GetIsHeroUnlocked", R"("_heroName": "Wren")", "", 1},
      {"GetIsHeroUnlocked", R"("_heroName": "Later")", "", 0},
      {"GetIsNPCUnlocked", R"("_npcName": "Tinker")", "", 1},
      {"GetIsBiomeUnlocked", R"("_biomeName": "forest")", "", 1},
      {"GetIsRelicUnlocked", R"("_modifierName": "Luck")", "", 1},
      {"GetNumberOfActivePlayer", R"("ActivePlayerSet": "Players")", "", 1},
      {"GetCurrentHero", "", "", hash("Wren")},
      {"GetCurrentHero", R"("_currentHero": "Nobody")", "", 0},
      {"GetCurrentMission", "", "MQ-1", 1},
      {"GetCurrentMission", "", "MQ-0", 0},
      {"GetCurrentMissionGiverID", "", "Wren", 1},
      {"GetCurrentMissionGiverID", "", "Moss", 0},
      {"GetQuestStatus", "", "MQ-1", 2},
      {"GetQuestStatus", "", "MQ-0", -1},
      {"GetHaveDefeatedEnemy", R"("TankName": "Brute")", "", 1},
      {"GetHaveDefeatedEnemy", R"("TankName": "Imp")", "Brute", 0},
      {"GetIsEventAlreadyHappenned", "", "Story", 1},
      {"GetIsEventAlreadyHappenned", "", "Shop", 0},
      {"GetIsHaveProjectile", "", "Shell", 1},
      {"GetIsHaveProjectile", "", "Bomb", 0},
      {"GetIsModifierActive", "", "Luck", 1},
      {"GetIsModifierActive", "", "Favour", 1},
      {"GetIsModifierActive", "", "Rust", 0},
      {"GetCurrentWorldTile", R"("TileType": "Enemy")", "", 1},
      {"GetCurrentWorldTile", R"("TileType": "Road")", "", 0},
      {"GetWorldState", "", "Night", 1},
      {"GetWorldState", "", "Day", 0},
      {"IsInWorldEvent", "", "", 1},
      {"IsInWorldEvent", R"("_worldState": "Before")", "", 0},
      {"IsGetWorldEventState", "", "", hash("Enemy")},
      {"IsGetWorldEventState", R"("_worldState": "Before")", "", 0},
      {"AllyContainDebuff", "", "Burn", 1},
      {"AllyContainDebuff", "", "burn", 0},
      {"GetIsTankHealthPercentage", R"("CurrentTankHealthVariable": "Thirty", "MaxTankHealthVariable": "Max")", "", 25},
      {"GetTankBattleProjectileShotCount", R"("isEnemy": true)", "", 2},
      {"GetTankBattleProjectileShotCount", R"("isEnemy": true, "isAlly": true)", "", 3},
  };
  // clang-format on
  for (const auto& c : cases) {
    const std::string name = fmt::format("Getter {}", &c - cases);
    AddData("", fmt::format(R"({{ "{}": {{ "class": "GameplayEvent{}"{}{} }} }})", name, c.getter,
                            c.fields.empty() ? "" : ", ", c.fields));
    const auto getter = AssetStore::Load<GameplayEventValueGetter>(name);
    getter->SetTemporaryValue(c.argument);
    EXPECT_EQ(getter->GetValue().y, c.value) << c.getter << " " << c.fields << " " << c.argument;
  }
}

}  // namespace
}  // namespace gearlock
