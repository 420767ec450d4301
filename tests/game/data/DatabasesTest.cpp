/*
 * Checks the lookups and small state machines built on authored data. A test writes its assets as
 * JSON into the asset store through Add, in the folder where the accessor under test looks, and
 * then asks that accessor for them, so the data has to be added before the first lookup. The
 * derived fixtures build on this: one adds two state machines and starts copies of them, the other
 * asks whether a tutorial is due. Most expectations concern the edges, such as unknown ids, empty
 * entries and missing targets.
 */
#include "game/battle/ai/TankAIState.h"
#include "game/core/events/TypedEvents.h"
#include "game/core/observable/Variables.h"
#include "game/data/definitions/FSMData.h"
#include "game/data/definitions/PatternDatabase.h"
#include "game/data/definitions/ProjectileDatabase.h"
#include "game/data/definitions/StateDatabase.h"
#include "game/data/definitions/TankData.h"
#include "game/data/definitions/TankVariable.h"
#include "game/data/definitions/TutorialData.h"
#include "game/data/definitions/UnlockableRewardDatabase.h"
#include "game/data/registry/ChargingStationSet.h"
#include "game/data/registry/ModifierExtension.h"
#include "game/data/registry/ProjectileExtension.h"
#include "game/data/registry/TransitionExtension.h"
#include "game/data/registry/TutorialExtension.h"
#include "game/data/registry/VariableGetter.h"
#include "game/gameplay/items/ItemResourceData.h"
#include "game/modifier/ModifierData.h"
#include "game/stage/GameStageData.h"
#include "game/stage/StageDataVariable.h"
#include "game/tank/tiles/HologramScanStationSet.h"
#include "tests/support/TestGame.h"

namespace gearlock {

namespace {

struct DatabasesTest : testing::Test {
  // The JSON maps asset names to either a bare class name or an object with "class" and its
  // fields. With an empty folder the asset is loaded by its name alone, as "Patterns" and "Door"
  // are below.
  static void Add(std::string_view folder, std::string_view json) { AssetStore::Current().AddData(folder, json); }

  // GoogleTest builds a new fixture object for each test, so no two tests share a TestGame.
  TestGame game;
};

TEST_F(DatabasesTest, AnUnknownProjectileIsTheFirstOneOnlyForThoseWhoAskForAFallback) {
  Add("", R"({ "Shell": "ItemResourceData", "Bomb": "ItemResourceData" })");
  Add("Game/Variable/Projectile", R"({ "Database_Projectile": { "class": "ProjectileDatabase", "_allProjectiles": [
    { "x": "first", "y": "Shell" }, { "x": "broken", "y": "Nowhere" }, { "x": "second", "y": "Bomb" } ] } })");
  EXPECT_EQ(ProjectileExtension::GetProjectile("second")->Name(), "Bomb");
  // The three ids miss for different reasons: "unknown" isn't listed, "broken" is listed but its
  // item doesn't exist, and "Bomb" is the name of an item, not the id of an entry.
  for (const char* id : {"unknown", "broken", "Bomb"}) {
    Ref<ItemResourceData> found = ProjectileExtension::GetProjectile(id);
    EXPECT_EQ(found->Name(), "Shell") << id;
    // found still holds the fallback "Shell" here, so the next check proves that a failed try also
    // empties its out argument.
    EXPECT_FALSE(ProjectileExtension::TryGetProjectile(id, found)) << id;
    EXPECT_FALSE(found);
  }
  // The entry without an item keeps its id in the list but adds no item, hence three ids and two
  // items.
  EXPECT_EQ(VariableGetter::GetProjectileDatabase()->GetAllData(), (List<std::string>{"first", "broken", "second"}));
  EXPECT_EQ(VariableGetter::GetProjectileDatabase()->GetAllProjectileItem().Count(), 2);
  EXPECT_FALSE(AssetStore::Create<ProjectileDatabase>()->GetDefaultProjectile());
}

TEST_F(DatabasesTest, AnUnknownModifierIsTheFallback) {
  Add("Game/Variable/Modifiers/Type", R"({ "7": "ModifierData", "24": "ModifierData" })");
  EXPECT_EQ(ModifierExtension::GetModifier("7")->ID(), "7");
  // There is no asset "8", and "24" is what comes back in its place.
  EXPECT_EQ(ModifierExtension::GetModifier("8")->ID(), "24");
}

TEST_F(DatabasesTest, PatternsAndStatesAreFoundByNamePastEmptyEntries) {
  // The null stands before both patterns, so the search has to step over it. "Wait" exists as an
  // asset but not in States, which is why the state lookup finds nothing.
  Add("", R"({ "Wait": "TankAIPattern", "Volley": "TankAIPattern", "Calm": "TankAIState",
    "Patterns": { "class": "PatternDatabase", "Datas": [null, "Wait", "Volley"] }, "States": { "class": "StateDatabase", "Datas": ["Calm"] } })");
  EXPECT_EQ(AssetStore::Load<PatternDatabase>("Patterns")->Get("Volley")->Name(), "Volley");
  EXPECT_TRUE(AssetStore::Load<StateDatabase>("States")->Get("Calm"));
  EXPECT_FALSE(AssetStore::Load<StateDatabase>("States")->Get("Wait"));
}

TEST_F(DatabasesTest, AChestIsCountedUnderItsAssetsName) {
  Add("Game/Variable/Treasure",
      R"({ "Treasure_Global": { "class": "UnlockableRewardDatabase", "_chestName": "Old chest",
    "_rewardList": [ { "_type": "Relic", "_name": "7", "_odd": 2 } ], "_fixedRewardList": [ { "_type": "Hero", "_name": "Pip", "_guaranteedOn": 3 } ] } })");
  const auto chest = UnlockableRewardDatabase::GetGlobalTreasure();
  // The id is the asset's key in the folder, while the name is read from _chestName, so renaming
  // the chest for display doesn't change its id.
  EXPECT_EQ(chest->ID(), "Treasure_Global");
  EXPECT_EQ(chest->Name(), "Old chest");
  EXPECT_EQ(chest->TotalTreasure(), 2);
  EXPECT_EQ(chest->FixedRewardList().First().Type(), ETrasureType::Hero);
}

struct FSMDataTest : DatabasesTest {
  // Door marks its second state as the default, so that starting there can't be mistaken for
  // taking the first. Shut also carries a transition to a state that doesn't exist and one without
  // a trigger.
  FSMDataTest() {
    Add("", R"({ "Door": { "class": "FSMData", "_states": [
      { "_stateName": "Open", "_transitions": [ { "_trigger": "Close", "_nextState": "Shut" } ] },
      { "_stateName": "Shut", "IsDefaultState": true, "_transitions": [ { "_trigger": "Push", "_nextState": "Open" },
        { "_trigger": "Kick", "_nextState": "Nowhere" }, { "_nextState": "Open" } ] } ] },
      "Unmarked": { "class": "FSMData", "_states": [ { "_stateName": "First" }, { "_stateName": "Second" } ] } })");
  }
  // The loaded asset is shared by all who load it, so the machine is copied before Init gives it
  // an active state. Calling Init on the asset itself would break the test that expects it to stay
  // without one.
  static Ref<FSMData> Start(std::string_view name) {
    const Ref<FSMData> machine = AssetStore::Copy(AssetStore::Load<FSMData>(name));
    machine->Init();
    return machine;
  }
};

TEST_F(FSMDataTest, StartsInTheMarkedStateOrElseTheFirst) {
  EXPECT_EQ(Start("Door")->ActiveStateName(), "Shut");
  EXPECT_EQ(Start("Unmarked")->ActiveStateName(), "First");
  EXPECT_EQ(AssetStore::Load<FSMData>("Door")->ActiveStateName(), "");
  // Push is a trigger of the default state, but a machine that was never started has no state to
  // leave.
  EXPECT_FALSE(AssetStore::Load<FSMData>("Door")->TriggerEvent("Push"));
}

TEST_F(FSMDataTest, EachCopyFollowsTheTriggersOfItsOwnState) {
  const Ref<FSMData> door = Start("Door"), other = Start("Door");
  // Close belongs to Open and not to Shut, Kick leads to a missing state, the empty text must not
  // fire the transition that has no trigger, and Knock is listed nowhere.
  for (const char* refused : {"Close", "Kick", "", "Knock"}) EXPECT_FALSE(door->TriggerEvent(refused)) << refused;
  EXPECT_EQ(door->GetResultingFSMFromTrigger("Push")->StateName(), "Open");
  // Asking where a trigger would lead must not move the machine.
  EXPECT_EQ(door->ActiveStateName(), "Shut");

  EXPECT_TRUE(door->TriggerEvent("Push"));
  EXPECT_EQ(door->ActiveStateName(), "Open");
  EXPECT_FALSE(door->IsValidEvent("Push"));
  EXPECT_EQ(other->ActiveStateName(), "Shut");

  // SetState needs no trigger. Before it, other is still in Shut, although door has already moved.
  other->SetState(other->GetFSMStateFromID("Open"));
  EXPECT_TRUE(other->IsValidEvent("Close"));
}

struct TutorialDataTest : DatabasesTest {
  // The tutorial is asked anew at each call, so the answer follows the scene and the sets as they
  // are at that moment.
  static bool Holds(std::string_view name) { return AssetStore::Load<TutorialData>(name)->CheckTutorial({}); }
};

TEST_F(TutorialDataTest, ATutorialChangesOnlyWhatItNames) {
  Add("Game/Variable/Stage", R"({ "Variable_Current_Stage": "StageDataVariable" })");
  Add("Game/Variable/Scene",
      R"({ "Variable_SceneLoadTarget": { "class": "StringVariable", "_value": "Before" }, "Variable_SceneLoadType": "IntVariable" })");
  Add("Game/Variable/Gamestate", R"({ "Variable_State_PlayingTutorial": "StringVariable" })");
  Add("Game/EventTrigger", R"({ "Trigger_GameplayEvent_SetModifier": "GameEventString" })");
  Add("Game/Variable/TankData", R"({ "Tank Enemy": "TankData" })");
  Add("Game/Variable/Global", R"({ "Database_Tank": "TankVariableDatabase" })");
  Add("Game/Variable/Tank", R"({ "Dummy": "TankVariable" })");
  Add("StageData", R"({ "Yard": "GameStageData" })");
  // Plain names an enemy but leaves _setEnemy out, so the id alone must not change the enemy.
  Add("", R"({ "Plain": { "class": "TutorialData", "_forcedEnemyId": "Dummy" },
    "Full": { "class": "TutorialData", "_forcedStageId": "Yard", "_setEnemy": true, "_forcedEnemyId": "Dummy",
      "_forcedMOD": ["3", "1"], "_nextTutorial": "Second", "_nextScene": "After", "_transitionType": "TutorialFade" } })");
  std::string modifiers;
  // The ids are strung together, so the expected "31" checks both that "3" and "1" are raised once
  // each and that they keep the order of _forcedMOD.
  VariableGetter::GetAddModifierTrigger()->RegisterOnRaise([&](std::string id) { modifiers += id; });
  auto apply = [&](std::string_view name) {
    const auto tutorial = AssetStore::Load<TutorialData>(name);
    tutorial->ApplyStage();
    tutorial->ApplyEnemy();
    tutorial->ApplyMOD();
    tutorial->ApplyNextTutorial();
    tutorial->ApplyNextScene();
  };

  // Plain has to run before Full, while the shared variables still hold their first values;
  // "Before" surviving shows that a missing next scene doesn't blank the target.
  apply("Plain");
  EXPECT_FALSE(StageDataVariable::Get()->LockArena);
  EXPECT_FALSE(TankData::GetEnemyTank()->TankVariable());
  EXPECT_EQ(TransitionExtension::GetSceneLoadTargetVariable()->Value(), "Before");

  apply("Full");
  EXPECT_TRUE(StageDataVariable::Get()->LockArena);
  EXPECT_EQ(StageDataVariable::Get()->CurrentGameStageData()->Name(), "Yard");
  EXPECT_EQ(TankData::GetEnemyTank()->TankVariable(), LoadData<TankVariable>("Variable/Tank/Dummy"));
  EXPECT_EQ(modifiers, "31");
  EXPECT_EQ(TutorialExtension::GetPlayingTutorialVariable()->Value(), "Second");
  EXPECT_EQ(TransitionExtension::GetSceneLoadTargetVariable()->Value(), "After");
  // The transition named "TutorialFade" arrives in the int variable as 2.
  EXPECT_EQ(TransitionExtension::GetSceneLoadTypeVariable()->Value(), 2);
}

TEST_F(TutorialDataTest, AMachinesTutorialIsDueWhileTheMachineIsAboard) {
  // Each pair holds a tutorial class and the JSON of a machine that makes it due. The upgrader
  // points at a child, Belt, which counts although it is inactive.
  for (const auto& [tutorial, machine] :
       {std::pair("PortalTutorialData", R"("components": { "Portal": {} })"),
        {"TrampolineTutorialData", R"("components": { "Trampoline": {} })"},
        {"UpgradeConveyorTutorialData",
         R"("children": [{ "name": "Belt", "active": false, "components": { "PipeAssembler": {} } }],
              "components": { "ModifierObjectProjectileUpgraderController": { "conveyorBelt": "Belt" } })"},
        {"WeightLimitTutorialData", R"("components": { "WeightLimitCounter": {} })"}}) {
    SCOPED_TRACE(machine);
    // The asset is named after its class, so one text serves both to create and to find it. The
    // doubled braces are how fmt writes a literal brace.
    Add("", fmt::format(R"({{ "{0}": "{0}" }})", tutorial));
    EXPECT_FALSE(Holds(tutorial));
    game.Load(fmt::format(R"([ {{ "name": "Machine", {} }} ])", machine));
    EXPECT_TRUE(Holds(tutorial));
    // The machine has to be gone at once, because the next line already expects the tutorial to be
    // no longer due.
    DestroyNow(SceneManager::FindByName("Machine"));
    EXPECT_FALSE(Holds(tutorial));
  }
}

TEST_F(TutorialDataTest, AStationsTutorialIsDueWhileItsSetHasAMember) {
  Add("Game/RuntimeSets",
      R"({ "ChargingStationActiveSet": "ChargingStationSet", "HologramScanStationSet_Active": "HologramScanStationSet" })");
  Add("", R"({ "Repair": "BrokenConveyorTutorialData", "Hologram": "HologramTutorialData" })");
  EXPECT_FALSE(Holds("Repair"));
  // An empty member is enough, since it is membership that counts. The hologram tutorial stays
  // undue until its own set is filled.
  ChargingStationSet::GetActiveStationSet()->AddItem({});
  EXPECT_TRUE(Holds("Repair"));
  EXPECT_FALSE(Holds("Hologram"));
  HologramScanStationSet::GetActiveSet()->items.Add({});
  EXPECT_TRUE(Holds("Hologram"));
}

TEST_F(TutorialDataTest, ARuleAssetTakesThePlaceOfTheOwnRequirements) {
  // Zero yields a value outside the range 1 to 1, so Unmet fails. Overruled has the same
  // requirement but passes, because the rule asset, which has no requirements, decides alone. An
  // empty rule list counts as met, unlike a plain TutorialData.
  Add("",
      R"({ "Zero": "GameplayEventValueGetter", "Always": "ScriptableRules", "Plain": "TutorialData", "Empty": "RuleBaseTutorialData",
    "Unmet": { "class": "RuleBaseTutorialData", "_requirements": [ { "ValueGetter": "Zero", "Min": 1, "Max": 1 } ] },
    "Overruled": { "class": "RuleBaseTutorialData", "_ruleScriptable": "Always", "_requirements": [ { "ValueGetter": "Zero", "Min": 1, "Max": 1 } ] } })");
  EXPECT_FALSE(Holds("Plain"));
  EXPECT_TRUE(Holds("Empty"));
  EXPECT_FALSE(Holds("Unmet"));
  EXPECT_TRUE(Holds("Overruled"));
}

}  // namespace

}  // namespace gearlock
