/*
 * Checks the rules that definitions apply to their authored values: choosing an AI, following
 * upgrades, rounding health and money, rating missions and running map actions. Tests either add
 * small JSON assets and load them through the usual accessors, or read a record straight from JSON
 * with Read. Many definitions write into shared variables or raise events, so listeners are
 * registered before the call under test and note what they hear in a local list or text. The last
 * test leaves the fixture and walks the game's authored tanks and missions instead.
 */
#include <set>

#include "engine/data/EngineForm.h"
#include "engine/quest/QuestMessage.h"
#include "game/battle/ai/TankAIVar.h"
#include "game/core/events/TypedEvents.h"
#include "game/data/definitions/BiomeVariable.h"
#include "game/data/definitions/ButtonChoiceVariable.h"
#include "game/data/definitions/EngineDatabase.h"
#include "game/data/definitions/FactionData.h"
#include "game/data/definitions/MapPieceDatabase.h"
#include "game/data/definitions/MissionSingle.h"
#include "game/data/definitions/MoneyRegulator.h"
#include "game/data/definitions/NPCData.h"
#include "game/data/definitions/TankBattleHistory.h"
#include "game/data/definitions/TankClass.h"
#include "game/data/definitions/TankData.h"
#include "game/data/definitions/TankPartCollector.h"
#include "game/data/definitions/TankVariableDatabase.h"
#include "game/data/definitions/WorldEventDatabase.h"
#include "game/data/definitions/WorldMapSectionDatabase.h"
#include "game/data/registry/SaveGameExtension.h"
#include "game/data/registry/StringsVariable.h"
#include "game/data/registry/VariableGetter.h"
#include "game/data/save/SaveGameFlagVariable.h"
#include "game/data/save/SaveGameStringsVariable.h"
#include "game/data/save/SaveGameTankDiscoveryVariable.h"
#include "game/gameplay/items/ItemResourceInstanceData.h"
#include "game/worldmap/model/WorldMapCellModel.h"
#include "game/worldmap/model/WorldMapEndMissionAction.h"
#include "game/worldmap/model/WorldMapEventModel.h"
#include "tests/support/TestGame.h"

namespace gearlock {
namespace {

using Ids = List<std::string>;

class Definitions : public testing::Test {
 protected:
  // The "Game/" prefix is added here and also by LoadData, so both take the short path. References
  // inside the JSON get no such help and have to spell out "Game/...".
  void Add(const std::string& folder, std::string_view json) { game->Assets().AddData("Game/" + folder, json); }
  // Gives the tank Foe with AIs at sections 6 and 2, listed highest first so that order can't
  // stand in for a search. One, Two and Three form an upgrade chain with links in both directions,
  // and the null before the weakness must be skipped.
  void AddTank() {
    game->Assets().AddData("T", R"({ "State": "TankAIState",
      "Early": { "class": "TankAIVar", "OrderedAIState": [{ "aiState": "T/State" }] }, "Late": "TankAIVar",
      "One": { "class": "ItemResourceData", "upgradableInto": "T/Two" },
      "Two": { "class": "ItemResourceData", "upgradableFrom": "T/One", "upgradableInto": "T/Three" },
      "Three": { "class": "ItemResourceData", "upgradableFrom": "T/Two" } })");
    Add("Variable/Global", R"({ "Database_Tank": "TankVariableDatabase" })");
    Add("Variable/Tank",
        R"({ "Foe": { "class": "TankVariable", "Weaknesses": [null, "T/Two"], "TankProjectiles": ["T/One"],
      "AI": [{ "_section": 6, "_AIVariable": "T/Late" }, { "_section": 2, "_AIVariable": "T/Early" }],
      "_parts": [{ "_partID": "a" }, { "_partID": "b" }, { "_partID": "c" }] } })");
  }
  static Ref<ItemResourceData> Projectile(const std::string& id) {
    return AssetStore::Load<ItemResourceData>("T/" + id);
  }
  // Starts from a default record and lays the JSON over it, so fields left out keep their
  // defaults. Unreadable JSON fails the test but still returns the record.
  template <class T>
  static Shared<T> Read(std::string_view json) {
    const auto record = Make<T>();
    EXPECT_TRUE(EngineForm::Overwrite(*record, json)) << json;
    return record;
  }

  TestGame game;
};

TEST_F(Definitions, TheNearestAIWithinFiveSectionsIsChosen) {
  AddTank();
  // The distance is measured to sections 2 and 6. Section 4 is two away from both, so either may
  // come; 11 is exactly five from 6 and still counts, while 12 is six away and gets nothing.
  // INT_MIN is there because subtracting it from 6 doesn't fit in an int.
  const std::pair<int, std::set<int>> cases[] = {{2, {2}}, {5, {6}}, {4, {2, 6}}, {11, {6}}, {12, {}}, {INT_MIN, {}}};
  for (const auto& [section, expected] : cases) {
    std::set<int> chosen;
    // A tie is settled by chance, so one call proves little. With even odds, 30 draws miss one of
    // the two about once in 500 million runs.
    for (int i = 0; i < 30; ++i)
      if (const auto entry = TankVariable::Get("Foe")->GetTankAIClosestToTargetDifficulty(section))
        chosen.insert(entry->Section());
    EXPECT_EQ(chosen, expected) << section;
  }
  EXPECT_EQ(TankVariable::Get("Foe")->GetHighestTankAI(), 6);
}

TEST_F(Definitions, ASlotAnnouncesEveryTankAlsoOneWithoutAI) {
  AddTank();
  TankData& slot = *AssetStore::Create<TankData>();
  int changes = 0;
  slot.RegisterOnTankChanged([&] { ++changes; });
  EXPECT_TRUE(slot.SetTank("Foe", 1));
  const Ref<TankAIVar> authored = slot.UsedAI();
  // The copy goes down to the states: the first entry must point at a new state object, or changes
  // made for this slot would reach the authored AI.
  slot.DuplicateCurrentAI();
  EXPECT_NE(slot.UsedAI()->OrderedAIState[0].aiState, authored->OrderedAIState[0].aiState);

  // Section 20 is 14 away from the nearest AI, so the call reports false, yet the slot keeps the
  // tank. The selected index is then 2, one past the last of Foe's two AIs.
  EXPECT_FALSE(slot.SetTank("Foe", 20));
  EXPECT_EQ(slot.GetTankID(), "Foe");
  EXPECT_FALSE(slot.IsAIAlreadySet());
  EXPECT_EQ(slot.GetSelectedAIIdx(), 2);
  // Joined to the tank folder as a path, this text would lead back to Foe, but it is not a tank id
  // and is refused.
  EXPECT_FALSE(slot.SetTank("../Tank/Foe", 2));
  slot.Clear();
  EXPECT_EQ(changes, 3);
}

TEST_F(Definitions, LostProjectilesComeBackByNameAndDropsKeepTheirRepeats) {
  AddTank();
  Add("Variable/Projectile", R"({ "Database_Projectile": { "class": "ProjectileDatabase",
    "_allProjectiles": [{ "x": "Two", "y": "T/Two" }] } })");
  // Projectiles and names are matched by position. The first slot is filled and keeps One although
  // its name says Two, the second is empty and gets Two back by name, and the third stays null
  // because Gone is not in the database; no fallback steps in here.
  game->Assets().AddData("U", R"({ "A": { "class": "StringsVariable", "Values": ["a", "b"] },
    "B": { "class": "StringsVariable", "Values": ["a"] },
    "Tank": { "class": "TankVariable", "TankProjectiles": ["T/One", null, null], "ProjectileNames": ["Two", "Two", "Gone"],
      "_projectileDrops": ["U/A", "U/B"] } })");
  const auto tank = AssetStore::Load<TankVariable>("U/Tank");
  tank->RecheckProjectiles();
  EXPECT_EQ(tank->TankProjectiles, (List<Ref<ItemResourceData>>{Projectile("One"), Projectile("Two"), nullptr}));
  // The lists are joined in order and the second "a" stays, so a drop named twice is held twice.
  EXPECT_EQ(tank->ProjectileDrops(), (Ids{"a", "b", "a"}));
}

TEST_F(Definitions, EachSidesShotsAreNotedAsWhatTheyHaveBecome) {
  AddTank();
  Add("Variable/Tank Battle", R"({ "TankBattleHistory_AllyProjectileShot": "StringsVariable",
    "TankBattleHistory_EnemyProjectileShot": "StringsVariable" })");
  // These are references to the live lists, taken once, so the checks at the end also show that
  // clearing empties the same lists.
  const Ids &ours = TankBattleHistory::GetAllyProjectileShotHistory()->Values,
            &theirs = TankBattleHistory::GetEnemyProjectileShotHistory()->Values;
  TankBattleHistory& history = *NewObject("History")->Add<TankBattleHistory>();
  const auto shot = Make<ItemResourceInstanceData>(Projectile("One"));
  history.OnEnemyShot(shot);
  // The same instance is fired before and after its upgrade. The enemy entry must remain "One", so
  // the name has to be noted at the moment of the shot.
  shot->ChangeTo(Projectile("Two"));
  for (int i = 0; i < 2; ++i) history.OnAllyShot(shot);
  EXPECT_EQ(ours, (Ids{"Two", "Two"}));
  EXPECT_EQ(theirs, Ids{"One"});
  history.ClearHistory();
  EXPECT_TRUE(ours.IsEmpty() && theirs.IsEmpty());
}

TEST_F(Definitions, WeaknessesFollowUpgradesForwardOnly) {
  AddTank();
  // Foe is weak to Two. Three grew out of Two and inherits the weakness, while One could still
  // become Two but doesn't count yet.
  for (const auto& [id, isWeak] : {std::pair{"One", false}, {"Two", true}, {"Three", true}}) {
    EXPECT_EQ(TankVariable::Get("Foe")->IsWeakToProjectile(Projectile(id)), isWeak) << id;
    EXPECT_FALSE(TankVariable::Get("Foe")->IsResistToProjectile(Projectile(id)));
  }
}

TEST_F(Definitions, EachPartIsCollectedOnceAndTheLastWinsTheTank) {
  AddTank();
  Add("Variable/Gamestate", R"({ "Variable_State_Tank_Discovery": "SaveGameTankDiscoveryVariable" })");
  Add("EventTrigger/SaveGame", R"({ "Trigger_NewTank": "GameEventString" })");
  Ids won, parts;
  LoadData<GameEventString>("EventTrigger/SaveGame/Trigger_NewTank")->RegisterOnRaise([&](std::string id) {
    won.Add(id);
  });
  SaveGameTankDiscoveryVariable& saved = *SaveGameTankDiscoveryVariable::Get();
  // A shot is noted under the first stage of its chain, so Three is recorded as One. Two leads
  // back to the same One and therefore brings nothing new.
  EXPECT_TRUE(saved.NoteTankFiringProjectile("Foe", Projectile("Three")));
  EXPECT_FALSE(saved.NoteTankFiringProjectile("Foe", Projectile("Two")));
  EXPECT_EQ(saved.GetTankDiscoveryData("Foe")->discoveredProjectile, Ids{"One"});
  // An empty tank id gains nothing, and a tank that doesn't exist must not enter the list either.
  EXPECT_FALSE(saved.NoteGainPart("", "a"));
  saved.NoteTankEncountered("Unknown");
  EXPECT_EQ(saved.GetTankList(false), Ids{"Foe"});

  for (int i = 0; i < 4; ++i) {
    // The check runs before the collecting, so at i = 3 all three parts are in and the tank has
    // been won. The fourth call finds no part left and returns an empty text.
    EXPECT_EQ(won.IsEmpty(), i < 3);
    parts.Add(TankPartCollector().CollectPart(TankVariable::Get("Foe")));
  }
  // Sorting keeps the test independent of the order in which the parts are handed out; the empty
  // text comes first.
  parts.Sort();
  EXPECT_EQ(parts, (Ids{"", "a", "b", "c"}));
  EXPECT_EQ(won, Ids{"Foe"});
  EXPECT_EQ(saved.GetTankList(true), Ids{"Foe"});
}

TEST_F(Definitions, HealthAndMoneyRoundHalfToEven) {
  Add("Variable", R"({ "GameEconomySetting": { "class": "GameEconomySetting", "MoneyNonFullCut": 0.5 },
    "Class": { "class": "TankClass", "_initialHealthPerSection": 205, "_bonusHealthOnHardPerSection": 25 } })");
  Add("Variable/Gamestate", R"({ "Variable_State_Money": { "class": "IntVariable", "_value": 30 } })");
  const auto size = LoadData<TankClass>("Variable/Class");
  // Half of 205 is 102.5 and goes to the even 102.
  EXPECT_EQ(size->GetInitialHealth(1, false, false), 102);
  // The base is rounded before the bonus joins it: 102 and half of 25 give 114, whereas halving
  // 230 in one go would give 115. Either flag alone brings the same bonus.
  EXPECT_EQ(size->GetInitialHealth(1, true, false), 114);
  EXPECT_EQ(size->GetInitialHealth(1, false, true), 114);

  MoneyRegulator money;
  // Both cuts land on an exact half: 2.5 goes down to 2 and 3.5 goes up to 4.
  EXPECT_EQ(money.GetCutMoney(5), 2);
  EXPECT_EQ(money.GetCutMoney(7), 4);
  // The additions build on each other from a start of 30. Taking 50 stops at 0 instead of -20, and
  // adding INT_MAX to 12 would overflow an int but has to end at the cap of 999999.
  for (const auto [addition, result] : {std::pair{-50, 0}, {12, 12}, {INT_MAX, 999999}}) {
    money.AddMoney(addition);
    EXPECT_EQ(money.Current(), result);
  }
}

TEST_F(Definitions, LaterSectionsWeighMoreInAMissionsStars) {
  game->Assets().AddData("S", R"({ "2": { "class": "WorldMapPCGSetting", "minimumEnemyEncountered": 2 },
    "4": { "class": "WorldMapPCGSetting", "minimumEnemyEncountered": 4 } })");
  // Each case holds the sections, the stars and the minutes. An addition of 3 for the boss of the
  // last section lifts the stars from 7 to 8 but leaves the 30 minutes alone; the last case has
  // two sections, with 2 and 4 as their least number of enemies.
  const std::tuple<std::string, int, float> cases[] = {{"{}, {}, {}", 7, 30},
                                                       {R"({}, {}, { "_bossAIDifficultyAddition": 3 })", 8, 30},
                                                       {R"({ "_PCGCustomSetting": { "PCGShapeSetting": "S/2" } },
          { "_PCGCustomSetting": { "PCGShapeSetting": "S/4" }, "_bossAIDifficultyAddition": 3 })",
                                                        5, 19.8f}};
  for (const auto& [sections, stars, minutes] : cases) {
    const auto mission = Read<MissionData>(R"({ "Biomes": [)" + sections + "] }");
    EXPECT_EQ(mission->Difficulty(), stars);
    EXPECT_FLOAT_EQ(mission->ExpectedMinutePlayTime(), minutes);
    EXPECT_FALSE(mission->GetIntroData(mission->MissionLength()));
  }
}

TEST_F(Definitions, ASectionsBiomeIsSetDrawnOrThatOfItsMap) {
  Add("Variable/Gamestate", R"({ "Variable_State_Unlocked_Biomes": "SaveGameStringsVariable" })");
  Add("Variable/Global",
      R"({ "Database_Map_Piece": { "class": "MapPieceDatabase", "_biomes": [{ "BiomeID": "a" }, { "BiomeID": "b" }, { "BiomeID": "c" }] } })");
  Add("Variable/World",
      R"({ "Bay": { "class": "WorldmapSectionSingle", "data": { "_mapName": "bay", "_biome": "sea" } },
    "Database_WorldMap_Section": { "class": "WorldMapSectionDatabase", "_datas": ["Game/Variable/World/Bay"] } })");
  // The four sections cover the ways to a biome: nothing is unlocked yet, so the first falls back
  // to forest; the second is set; the third takes "sea" from the map bay; the fourth names a
  // missing map and falls back too.
  const auto mission = Read<MissionData>(R"({ "Biomes": [{}, { "_type": "Set", "_biomeType": { "Value": "ice" } },
    { "_type": "By Map", "_selectedMap": "bay" }, { "_type": "By Map", "_selectedMap": "gone" }] })");
  EXPECT_EQ(mission->BiomeTypes(), (Ids{"forest", "ice", "sea", "forest"}));

  SaveGameExtension::GetUnlockedBiomes()->SetBothViews({"a", "c", "unlisted"});
  // The biome drawn earlier is kept, so unlocking more doesn't change a section that has already
  // been asked.
  EXPECT_EQ(mission->Biomes[0]->BiomeType(), "forest");
  std::set<std::string> drawn;
  for (int i = 0; i < 30; ++i) {
    // Without clearing the cache the loop would see "forest" 30 times. Only biomes both unlocked
    // and in the database are drawn: "b" is locked, and "unlisted" has no entry.
    mission->Biomes[0]->ClearCache();
    drawn.insert(mission->Biomes[0]->BiomeType());
  }
  EXPECT_EQ(drawn, (std::set<std::string>{"a", "c"}));
}

TEST_F(Definitions, AHolderAnnouncesEveryMissionAndTellsTheQuestsItsEnd) {
  game->Assets().AddData("Missions", R"({ "Lesson": { "class": "Quest", "id": "lesson" },
    "TutorialMission": { "class": "MissionSingle", "Mission": { "_quest": "Missions/Lesson" } } })");
  MissionSingle& holder = *AssetStore::Create<MissionSingle>();
  Ids heard;
  // Both listeners write into one list, so the last check covers the order between mission changes
  // and quest messages as well as their content.
  holder.OnMissionChanged += [&](Shared<MissionData> mission) { heard.Add(mission->MissionID()); };
  QuestMessage::Listeners() += [&](const QuestMessage& news) { heard.Add(news.message); };
  // The holder is handed the mission it already has and must still announce it. Without a quest,
  // that mission's id reads "NO_ID".
  holder.SetMissionData(holder.Mission);
  EXPECT_FALSE(holder.IsOnTutorialMission());
  holder.SetMissionFailed();
  holder.SetAsTutorialMission();
  EXPECT_TRUE(holder.IsOnTutorialMission());
  holder.SetMissionSuccess();
  EXPECT_EQ(heard, (Ids{"NO_ID", "Journey:Lose", "lesson", "Journey:Win"}));
}

TEST_F(Definitions, AFactionAndItsEffectsWaitForTheirRules) {
  Add("Variable/Gamestate", R"({ "Variable_State_Flags": "SaveGameFlagVariable" })");
  // FormatPattern puts the same requirement in both places marked {0}, so the unlock rule and the
  // milestone depend on the one flag "met".
  game->Assets().AddData(
      "F", FormatPattern(R"({ "Flag": "GameplayEventGetFlag", "Open": "FactionData",
    "Rule": { "class": "ScriptableRules", "_requirements": {0} },
    "Shut": { "class": "FactionData", "_unlockRule": "F/Rule", "Milestones": [{ "ListRequirements": [{ "requirements": {0} }] }] } })",
                         R"([{ "ValueGetter": "F/Flag", "AdditionalGetterInfo": "met", "Min": 1, "Max": 1 }])"));
  const auto faction = AssetStore::Load<FactionData>("F/Shut");
  // The same faction object is asked before and after the flag is set, so an answer kept from the
  // first round would fail the second. Open has no rule and is unlocked in both.
  for (const bool isMet : {false, true}) {
    SaveGameExtension::GetGameFlags()->SetFlag("met", isMet);
    EXPECT_EQ(faction->Unlocked(), isMet);
    EXPECT_EQ(faction->Milestones[0].IsFactionPowerEffectValid(), isMet);
    EXPECT_TRUE(AssetStore::Load<FactionData>("F/Open")->Unlocked());
  }
}

TEST_F(Definitions, MapActionsRunOneAfterAnother) {
  Add("E", R"({ "Signal": "GameEvent" })");
  std::string story;
  LoadData<GameEvent>("E/Signal")->RegisterOnRaise([&] { story += "signal "; });
  const auto mission = Read<MissionData>(R"({ "_missionItem": { "_endMissionActions": [
    { "_actionType": "raiseSignal", "_eventRaised": "Game/E/Signal" }, { "_actionType": "waitTime", "_timeDuration": 1 },
    { "_actionType": "raiseSignal", "_eventRaised": "Game/E/Signal" }] } })");
  // An item without actions has nothing to wait for and calls back at once, which is why "nothing"
  // comes first in the story.
  MissionItem().EnterArrivePhase({}, [&] { story += "nothing "; });
  mission->MissionItem().EnterArrivePhase({}, [&] { story += "done"; });
  // The first signal is raised on entering, and the one-second wait holds back the rest. At 0.9
  // seconds nothing more has happened; at 1.1 the second signal and the callback follow in the
  // same step.
  game.StepSeconds(0.9f);
  EXPECT_EQ(story, "nothing signal ");
  game.StepSeconds(0.2f);
  EXPECT_EQ(story, "nothing signal signal done");
}

TEST_F(Definitions, AMechanicHasNoShopAndOnlyValidDialoguesAreHeld) {
  Add("Variable/Gamestate", R"({ "Variable_State_Flags": "SaveGameFlagVariable" })");
  // The one-time service suppresses the shop although SellProjectiles is filled. Secret depends on
  // a flag that this test never sets.
  Add("Variable/NPC", R"({ "Flag": "GameplayEventGetFlag", "Shell": "ItemResourceData",
    "Fixer": { "class": "NPCData", "_isOneTimeService": true, "_hasHealService": true, "SellProjectiles": ["Game/Variable/NPC/Shell"],
      "OpeningDialogues": [{ "cutsceneName": "Hello" }, { "cutsceneName": "Secret", "ListRequirements": [{ "requirements": [
        { "ValueGetter": "Game/Variable/NPC/Flag", "AdditionalGetterInfo": "met", "Min": 1, "Max": 1 }] }] }] } })");
  // Both cutscenes exist, so Secret can only be refused for its unmet requirement and not for a
  // missing asset.
  game->Assets().AddData("Cutscenes", R"({ "Hello": "CutsceneData", "Secret": "CutsceneData" })");
  const Ref<NPCData> npc = NPCData::Get("Fixer");
  EXPECT_TRUE(npc->HasHealService());
  EXPECT_FALSE(npc->HasSellProjectilesService());
  EXPECT_EQ(npc->Name(), "!notFound");
  EXPECT_EQ(npc->GetAllValidOpeningDialogueID(), Ids{"Hello"});
  EXPECT_TRUE(npc->GetRandomOpeningDialogue());
  EXPECT_FALSE(npc->SetRandomOpeningDialogue("Secret"));
  EXPECT_FALSE(npc->GetRandomClosingDialogue());
}

TEST_F(Definitions, ThePopUpOpensWithItsQuestionInPlace) {
  Add("Variable/Global", R"({ "Pop_Up_Variable": "ButtonChoiceVariable" })");
  Add("EventTrigger/UI", R"({ "Trigger_Request_Popup_Open": "GameEvent" })");
  Ids cancels;
  // The choices are read while the event is being raised, so the pop-up's data must be in place
  // before that. Raising first would show the previous question.
  LoadData<GameEvent>("EventTrigger/UI/Trigger_Request_Popup_Open")->RegisterOnRaise([&] {
    cancels.Add(ButtonChoiceVariable::Get()->GetCancelChoice().value_or(ChoiceData()).Text);
  });
  // The index says which choice cancels, counted from zero: 1 is "No", while 2 and -1 lie outside
  // the two choices and leave no cancel choice, which shows as an empty text.
  for (const int index : {1, 2, -1})
    ButtonChoiceVariable::Get()->ShowConfirmation("Quit?", {{nullptr, "Yes"}, {nullptr, "No"}}, index);
  EXPECT_EQ(cancels, (Ids{"No", "", ""}));
}

TEST_F(Definitions, MonstersJoinByLevelAndAreDrawnByWeight) {
  BiomeVariable& biome = *AssetStore::Create<BiomeVariable>();
  // A biome without monsters has to answer with nothing rather than draw from an empty list.
  EXPECT_FALSE(biome.GetRandomMonsterSpawnData());
  EXPECT_TRUE(biome.GetMonsterSpawnDatas(2).IsEmpty());
  biome.BiomeMonsterData = {{"a", 1, 1, 5}, {"b", 1, 0, 20}, {"c", 1, 3, 10}};
  // Monsters join in list order: a alone at -1, b as well at 1 and c too by 5. Within a result,
  // the higher last number comes first: b with 20, c with 10, a with 5.
  for (const auto& [level, expected] : {std::pair{-1, "a"}, {1, "ba"}, {5, "bca"}}) {
    std::string ids;
    for (const BiomeMonsterSpawnData& monster : biome.GetMonsterSpawnDatas(level)) ids += monster.MonsterId();
    EXPECT_EQ(ids, expected);
  }
  std::map<std::string, int> draws;
  // The third number is the weight: 1, 0 and 3. So c should take three quarters of 1000 draws and
  // b none. The spread for c is about 14 draws, which makes a miss by more than 50 rare.
  for (int i = 0; i < 1000; ++i) ++draws[biome.GetRandomMonsterSpawnData()->MonsterId()];
  EXPECT_EQ(draws["b"], 0);
  EXPECT_NEAR(draws["c"], 750, 50);
}

TEST_F(Definitions, ACellsEventNameDecidesItsModel) {
  Add("Variable/World", R"({ "Database_WorldEvent": { "class": "WorldEventDatabase",
    "_allEvents": ["npc", "hard", "random", "coin", "mid"], "_npcEventName": "npc", "_enemyHardEventName": "hard",
    "_randomName": "random", "_coinName": "coin", "_actionMidIntersectionName": "mid" } })");
  const auto build = [](const Ids& names) { return WorldEventDatabase::InstantiateEventModel({names, 2, 1}, {3, 4}); };
  // The number is the event's place in _allEvents. "random" becomes the NPC event and so reports 0
  // and not its own 2; a name outside the list gives the query trigger with -1.
  const std::tuple<std::string, const std::type_info*, int> cases[] = {
      {"hard", &typeid(WorldMapEnemyEventModel), 1},
      {"random", &typeid(WorldMapNPCEventModel), 0},
      {"coin", &typeid(WorldMapCoinEventModel), 3},
      {"other", &typeid(WorldMapQueryTriggerModel), -1}};
  for (const auto& [name, kind, index] : cases) {
    const Shared<WorldMapEventModel> model = build({name});
    // typeid tells the real class only for a polymorphic object, not for the Shared that holds it,
    // hence the reference.
    const WorldMapEventModel& event = *model;
    EXPECT_EQ(typeid(event), *kind) << name;
    EXPECT_EQ(event.EventState(), index) << name;
  }
  // The 2 and the 1 passed by build come back as the additions to difficulty and reward.
  EXPECT_EQ(build({"hard"}).As<WorldMapEnemyEventModel>()->DifficultyAddition(), 2);
  EXPECT_EQ(build({"hard"}).As<WorldMapEnemyEventModel>()->RewardValueAddition(), 1);
  EXPECT_EQ(build({"mid"}).As<WorldMapActionModel>()->ActionType(), WorldMapActionType::sectionEnding);
  EXPECT_FALSE(build({}));
}

TEST_F(Definitions, ACopiedSectionHasCellsOfItsOwn) {
  Add("Variable/World",
      R"({ "Database_WorldMap_Section": "WorldMapSectionDatabase", "WorldMapHexesData": "WorldMapCellVariable" })");
  const auto section = WorldMapSectionDatabase::Get()->Add("bay", "sea");
  // Copying the section has to copy its cells too. If the two shared them, emptying the copy's
  // first cell would also turn the original's road empty. The start mark isn't part of the type
  // and survives the change.
  const auto copy = Make<WorldMapSectionData>(*section);
  copy->Grids()[0]->SetType(WorldMapECellType::Empty);
  EXPECT_EQ(copy->Biome(), "sea");
  EXPECT_TRUE(copy->Grids()[0]->IsStartPoint);
  EXPECT_EQ(section->Grids()[0]->GridType, WorldMapECellType::Road);
}

// Ids are plain texts, which the check of the content can't follow.
TEST(AuthoredDefinitions, NameOnlyWhatExistsAndTravelToPeers) {
  TestGame game(WithContent());
  for (const Ref<TankVariable>& tank : TankVariableDatabase::instance()->AllUnlockableTanks()) {
    SCOPED_TRACE(tank->GetID());
    EXPECT_TRUE(tank->LoadPrefab());
    EXPECT_FALSE(tank->PlayerStartingProjectiles.IsEmpty());
    for (const TankPart& part : tank->GetParts())
      EXPECT_EQ(part.GetPartName(tank->GetName()).find("not found"), std::string::npos);
    for (const std::string& biome : tank->ValidBiome()) EXPECT_TRUE(BiomeVariable::GetBiome(biome));
  }
  const auto missions = AssetStore::LoadFolder<MissionSingle>("Missions");
  // Without this stop, an empty folder would let the loop below run zero times and the test pass.
  ASSERT_GT(missions.Count(), 1);
  for (const Ref<MissionSingle>& holder : missions) {
    SCOPED_TRACE(holder->Name());
    MissionData received;
    // The mission is written to text and read into a new record, as when it is sent to a peer. The
    // checks after this mostly read the received one, so a field lost on the way fails here.
    ASSERT_TRUE(EngineForm::Overwrite(received, EngineForm::Write(*holder->Mission)));
    EXPECT_EQ(received.Quest(), holder->Mission->Quest());
    EXPECT_EQ(holder->IsOnTutorialMission(), holder->Name() == "TutorialMission");
    if (holder->IsOnTutorialMission()) EXPECT_FALSE(received.IsValid()) << "a draft would offer it";
    EXPECT_NE(received.MissionTitle(), received.Quest()->title);
    EXPECT_NE(received.Hero()->Name(), "!notFound");
    EXPECT_NE(received.FactionAffiliation()->GetName(), "!notFound");
    // A mission that can't be repeated, or whose name has this prefix, carries a stamp made from
    // its hero's id. The others must have an empty stamp.
    const bool isStory = !received.IsRepeatable || holder->Name().starts_with("Mission_Mainspring");
    EXPECT_EQ(received.StampID(), isStory ? "ui-mission_stamp-" + received.Hero()->ID() : "");
    for (const Shared<MissionBiome>& section : received.Biomes) {
      EXPECT_TRUE(BiomeVariable::GetBiome(section->BiomeType()));
      // A section needs an existing boss only if it overrides the boss at all.
      EXPECT_TRUE(!section->IsOverrideBoss() || TankVariable::Get(section->OverrideBoss().Value));
    }
    for (const TreasureReward& reward : received.ForceUnlockReward()) {
      // These pointers start without a value, so both lookups must set them even when they find
      // nothing, because they are compared with null below.
      const BiomeData* biome;
      const MapPieceData* piece;
      const EngineData* motor;
      const EnginePartData* part;
      MapPieceDatabase::Get()->GetMapPieceData(reward.Name(), biome, piece);
      EngineDatabase::Get()->GetEnginePieceData(reward.Name(), motor, part);
      // The name has to be found in the database of the reward's own type and in no other: a map
      // piece must not also be an engine part, and a reward of another type may be in neither.
      EXPECT_EQ(piece != nullptr, reward.Type() == ETrasureType::MapPiece) << reward.Name();
      EXPECT_EQ(part != nullptr, reward.Type() == ETrasureType::EnginePiece) << reward.Name();
    }
  }
}

}  // namespace
}  // namespace gearlock
