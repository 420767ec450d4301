/*
 * Checks how the accessors turn fixed paths, name parts and player numbers into shared assets, and
 * what they give when the asset is missing, of another class or destroyed. Each test adds small
 * pieces of JSON at the paths the accessors look in, then compares what comes back. Since assets
 * are shared, a value written through one accessor is visible through every other way to the same
 * path. Some accessors do more than look up: they merge, rebuild, clean or create what they
 * return, and the later tests cover those.
 */
#include "game/core/events/TypedEvents.h"
#include "game/core/observable/Variables.h"
#include "game/data/definitions/TankData.h"
#include "game/data/definitions/TankVariable.h"
#include "game/data/registry/CharacterExtension.h"
#include "game/data/registry/FactionExtension.h"
#include "game/data/registry/GameplayExtension.h"
#include "game/data/registry/NPCExtension.h"
#include "game/data/registry/SaveGameExtension.h"
#include "game/data/registry/StringsVariable.h"
#include "game/data/registry/TutorialExtension.h"
#include "game/data/registry/VariableGetter.h"
#include "game/data/save/SaveGameStringsVariable.h"
#include "game/gameplay/items/ItemResourceData.h"
#include "game/modifier/ModifierData.h"
#include "game/modifier/VariableModifiers.h"
#include "game/stage/hazards/DebuffHazardManager.h"
#include "game/story/cutscene/CutsceneData.h"
#include "tests/support/TestGame.h"

namespace gearlock {

namespace {

struct AccessorsTest : testing::Test {
  // Adds the assets below the game's data root, so "Variable/Tank" ends up as
  // "Game/Variable/Tank".
  static void Add(const std::string& folder, std::string_view json) {
    AssetStore::Current().AddData(DataPath(folder), json);
  }

  TestGame game;
};

TEST_F(AccessorsTest, AFixedPathLooksAgainUntilItsAssetIsThereAndAfterItsDeath) {
  // The failed look must not be remembered, or the asset added next would never be found.
  EXPECT_FALSE(VariableGetter::GetCurrentMoneyVariable());
  Add("Variable/Gamestate",
      R"({ "Variable_State_Money": { "class": "IntVariable", "_value": 5 }, "Variable_State_SectionIndex": "BoolVariable" })");
  VariableGetter::GetCurrentMoneyVariable()->SetValue(9);
  // Reading through the whole path shows that the accessor gave the shared asset and not a copy.
  EXPECT_EQ(VariableGetter::GetGlobalVariable<IntVariable>(VariableGetter::GAME_STATE_FOLDER + "/Variable_State_Money")
                ->Value(),
            9);
  EXPECT_FALSE(VariableGetter::GetCurrentSectionID()) << "an asset of another class";

  // The destroyed asset must not be served again. The next look loads it anew from its data, so
  // the value is 5 and the 9 is lost.
  AssetStore::Destroy(VariableGetter::GetCurrentMoneyVariable());
  EXPECT_EQ(VariableGetter::GetCurrentMoneyVariable()->Value(), 5);
}

TEST_F(AccessorsTest, ACopyOfAFixedPathLeadsToTheSameAsset) {
  // The copy is taken before the asset exists, so it has to carry the path along rather than a
  // result.
  const auto copy = VariableGetter::GetCurrentMoneyVariable;
  EXPECT_FALSE(copy());
  Add("Variable/Gamestate", R"({ "Variable_State_Money": "IntVariable" })");
  ASSERT_TRUE(copy());
  EXPECT_EQ(copy(), VariableGetter::GetCurrentMoneyVariable());
}

TEST_F(AccessorsTest, TheCheckNamesFixedPathsThatAreMissingOrOfAnotherClass) {
  auto isReported = [](std::string_view name) {
    return std::ranges::any_of(AssetPathBase::CheckAll(),
                               [&](const std::string& line) { return line.find(name) != line.npos; });
  };
  Add("EventTrigger", R"({ "Trigger_Gate_Open": "GameEvent", "Trigger_Cutscene_Play": "GameEvent" })");
  EXPECT_FALSE(isReported("Trigger_Gate_Open"));
  EXPECT_TRUE(isReported("Trigger_Gate_Close"));
  // An asset exists at this path, but its class is not the one the accessor asks for, which counts
  // as an error just like a missing one.
  EXPECT_TRUE(isReported("Trigger_Cutscene_Play"));
}

TEST_F(AccessorsTest, AWholePathGivesBaseClassesAndRefusesUnrelatedOnes) {
  Add("EventTrigger/Gameplay", R"({ "Flag": "GameEventBool" })");
  const std::string path = VariableGetter::TRIGGER_FOLDER + "/Gameplay/Flag";
  ASSERT_TRUE(VariableGetter::GetGlobalVariable<GameEvent>(path));
  EXPECT_EQ(VariableGetter::GetEventTrigger("Gameplay/Flag"), VariableGetter::GetGlobalVariable<GameEventBool>(path));
  // With a whole path, an unrelated class throws, while a path that leads nowhere gives null. The
  // fixed accessors give null in both cases.
  EXPECT_THROW(VariableGetter::GetGlobalVariable<IntVariable>(path), std::exception);
  EXPECT_FALSE(VariableGetter::GetGlobalVariable<IntVariable>(path + "s"));
  // Folders below the trigger folder are not searched; they have to be part of the name.
  EXPECT_FALSE(VariableGetter::GetEventTrigger("Flag"));
}

TEST_F(AccessorsTest, ArgumentsBecomePartOfThePath) {
  Add("Variable/Player", R"({ "Player12Data": "PlayerDataVariable", "Player1GameChar": "GameCharacterVariable",
    "Player2Health": "IntVariable", "Player2MaxHealth": "IntVariable" })");
  Add("Variable/Modifiers/Object",
      R"({ "Variable_Shield_Duration": "FloatVariable", "Variable_Shield_Cooldown": "FloatVariable" })");
  Add("Variable/NPC", R"({ "Smith": "NPCData" })");
  Add("Variable/Characters", R"({ "Character_Bolt": "CharacterData" })");
  Add("Variable/Tutorial", R"({ "Belts": "TutorialData" })");
  AssetStore::Current().AddTemplate("TankBattle/Buffs/HazardManager/HazardManager_Burn",
                                    R"({ "components": { "DebuffHazardManager": {} } })");

  EXPECT_TRUE(VariableGetter::GetPlayerData(12));
  // The number must match as a whole: Player12Data does not answer for player 1, who has no data
  // here.
  EXPECT_FALSE(VariableGetter::GetPlayerData(1));
  EXPECT_TRUE(VariableGetter::GetPlayer(1));
  EXPECT_EQ(VariableGetter::GetPlayerHealth(2)->Name(), "Player2Health");
  EXPECT_EQ(VariableGetter::GetPlayerMaxHealth(2)->Name(), "Player2MaxHealth");
  EXPECT_EQ(VariableGetter::GetModifierDuration("Shield")->Name(), "Variable_Shield_Duration");
  EXPECT_EQ(VariableGetter::GetModifierCooldown("Shield")->Name(), "Variable_Shield_Cooldown");
  EXPECT_TRUE(VariableGetter::GetHazardManager("Burn"));
  EXPECT_TRUE(NPCExtension::GetNPC("Smith"));
  // Dots are not resolved as in a file path, so this roundabout name does not reach Smith.
  EXPECT_FALSE(NPCExtension::GetNPC("../NPC/Smith"));
  EXPECT_TRUE(CharacterExtension::GetCharacter("Bolt"));
  EXPECT_TRUE(TutorialExtension::GetTutorial("Belts"));
}

TEST_F(AccessorsTest, FactionModifiersJoinThePlayersOwnWithoutRepeatingThem) {
  Add("Mods", R"({ "A": "ModifierData", "B": "ModifierData", "C": "ModifierData" })");
  Add("Variable/Modifiers",
      R"({ "Variable_Modifiers_Ally_Active": "VariableModifiers", "Variable_Modifiers_Active_Faction": "VariableModifiers" })");
  const auto a = LoadData<ModifierData>("Mods/A"), b = LoadData<ModifierData>("Mods/B"),
             c = LoadData<ModifierData>("Mods/C");
  VariableGetter::GetAllyActiveModifier()->SetModifiers({a, b, a});
  FactionExtension::GetFactionActiveModifier()->SetModifiers({b, c, c});

  // The player's list stays as it is, including its second a. Of the faction's b, c, c only one c
  // is added, since b is already present.
  EXPECT_EQ(VariableGetter::GetAllActiveModifier(), (List<Ref<ModifierData>>{a, b, a, c}));
  // The merged result is a separate list; the player's own still has its three entries.
  EXPECT_EQ(VariableGetter::GetAllyActiveModifier()->Modifiers().Count(), 3);
}

TEST_F(AccessorsTest, TheCutsceneListIsRebuiltQuietly) {
  Add("Variable/World", R"({ "Database_Cutscenes": { "class": "StringsVariable", "Values": ["Stale"] } })");
  AssetStore::Current().AddData("Cutscenes",
                                R"({ "Intro": "CutsceneData", "Ending": "CutsceneData", "Cue": "GameEvent" })");
  // The rebuild must not notify the listeners, so a call here fails the test.
  VariableGetter::GetCutsceneDatabase()->OnChanged += [] { ADD_FAILURE() << "a notice"; };
  // The list is made from the assets themselves: Stale has none, Cue is of another class, and the
  // order does not follow the data.
  EXPECT_EQ(VariableGetter::GetCutsceneDatabase()->Values, (List<std::string>{"Ending", "Intro"}));
}

TEST_F(AccessorsTest, TheEnemysTrashFollowsTheOverrideWithoutAFallback) {
  Add("Variable/Projectile", R"({ "Can": "ItemResourceData", "Boot": "ItemResourceData",
    "Database_Projectile": { "class": "ProjectileDatabase", "_allProjectiles": [
      { "x": "Can", "y": "Game/Variable/Projectile/Can" }, { "x": "Boot", "y": "Game/Variable/Projectile/Boot" } ] } })");
  Add("Variable/Tank Battle", R"({ "Variable_Battle_Trash_Default": { "class": "StringVariable", "_value": "Boot" },
    "Variable_Battle_Trash_Override": "StringVariable" })");
  const auto overridden = LoadData<StringVariable>("Variable/Tank Battle/Variable_Battle_Trash_Override");

  // The override is still empty, so the default applies.
  EXPECT_EQ(VariableGetter::GetTankAIDefaultProjectile()->Name(), "Boot");
  overridden->SetValue("Can");
  EXPECT_EQ(VariableGetter::GetTankAIDefaultProjectile()->Name(), "Can");
  overridden->SetValue("Nonsense");
  // An override that names no known projectile gives null and does not fall back to Boot.
  EXPECT_FALSE(VariableGetter::GetTankAIDefaultProjectile());
}

TEST_F(AccessorsTest, AnUnknownSelectedTankGivesTheDefaultOne) {
  Add("Variable/Global", R"({ "Database_Tank": "TankVariableDatabase" })");
  Add("Variable/Tank", R"({ "Roru Duvadorizez U": "TankVariable", "Mule": "TankVariable" })");
  Add("Variable/TankData",
      R"({ "Variable_Mission_Current_Selected_Tank": { "class": "StringVariable", "_value": "Mule" } })");
  EXPECT_EQ(VariableGetter::GetTankSelectionCurrent()->Path(), "Game/Variable/Tank/Mule");
  TankData::GetCurrentlySelectedTankNameVariable()->SetValue("Nonsense");
  // The selected name matches no tank, so the built-in default is taken; it has to exist among the
  // assets as well.
  EXPECT_EQ(VariableGetter::GetTankSelectionCurrent()->Path(), "Game/Variable/Tank/Roru Duvadorizez U");
}

TEST_F(AccessorsTest, EachPlayerHasChannelsOfTheirOwn) {
  // No asset was added for this channel, so the first request creates it and later ones return the
  // same object.
  const Ref<GameEventBool> seen = GameplayExtension::GetPlayerSeenItemTrigger(2);
  EXPECT_EQ(seen, GameplayExtension::GetPlayerSeenItemTrigger(2));
  EXPECT_NE(seen, GameplayExtension::GetPlayerSeenItemTrigger(3));
  // The name is already taken by a bool channel, and asking for it as another class throws.
  EXPECT_THROW(GameplayExtension::GetPlayerEvent<GameEventString>("Player2SeeItem_Trigger"), std::exception);

  // Sounds and tutorials know them by these names.
  EXPECT_EQ(seen->Name(), "Player2SeeItem_Trigger");
  EXPECT_EQ(GameplayExtension::GetPlayerHoldItemTrigger(1)->Name(), "Player1HoldItem_Trigger");
  EXPECT_EQ(GameplayExtension::GetPlayerThrowAimTrigger(1)->Name(), "Player1ThrowAim_Trigger");
  EXPECT_EQ(GameplayExtension::GetPlayerSeenDebuffTrigger(1)->Name(), "Player1SeeDebuff_Trigger");
  EXPECT_EQ(GameplayExtension::GetPlayerIdleTrigger(1)->Name(), "Player1Idle_Trigger");
}

TEST_F(AccessorsTest, NoTutorialPlaysWhileTutorialsAreOff) {
  Add("Variable/Gamestate",
      R"({ "Variable_State_PlayingTutorial": "StringVariable", "Variable_State_EnableTutorial": "BoolVariable" })");
  const struct {
    bool isEnabled;
    const char *name, *playing;
    bool isFirst;
  } cases[] = {{false, "Tutorial_Opening_1", "", false},
               {true, "Tutorial_Opening_Complete", "Tutorial_Opening_Complete", true},
               {true, "tutorial_opening_1", "tutorial_opening_1", false}};
  for (const auto& row : cases) {
    TutorialExtension::IsEnableTutorialVariable()->SetValue(row.isEnabled);
    TutorialExtension::GetPlayingTutorialVariable()->SetValue(row.name);
    EXPECT_EQ(TutorialExtension::GetPlayingTutorial(), row.playing);
    EXPECT_EQ(TutorialExtension::IsInFirstTutorial(), row.isFirst) << row.name;
  }
}

TEST_F(AccessorsTest, SavedListsLoseTheirEmptyIdsAtTheFirstLook) {
  // A list that does not exist yet gives null rather than an error.
  EXPECT_FALSE(SaveGameExtension::GetUnlockedHeroes());
  Add("Variable/Gamestate",
      R"({ "Variable_State_Unlocked_Heroes": "SaveGameStringsVariable", "Variable_State_Unlocked_Characters": "SaveGameStringsVariable" })");
  // Loaded directly and not through the accessor, because its first look does the cleaning and the
  // empty id has to be there before that.
  LoadData<SaveGameStringsVariable>("Variable/Gamestate/Variable_State_Unlocked_Heroes")->SetBothViews({"", "Wren"});
  CharacterExtension::GetUnlockedCharacter()->SetBothViews({"", "Wren"});

  EXPECT_EQ(SaveGameExtension::GetUnlockedHeroes()->UnlockedData, List<std::string>{"Wren"});
  // This accessor does not clean, so the empty id is still counted.
  EXPECT_EQ(CharacterExtension::GetUnlockedCharacter()->UnlockedData.Count(), 2);
}

TEST_F(AccessorsTest, TheListOfFactionsKeepsItsPlacesAndIsBuiltOnce) {
  Add("Variable/Factions",
      R"({ "Red": "FactionData", "Database_Faction": { "class": "StringsVariable", "Values": ["Gone", "Red"] } })");
  const auto factions = FactionExtension::GetAllFactionData();
  ASSERT_EQ(factions.Count(), 2);
  // A name without an asset leaves a null in its place, so positions keep matching the list of
  // names. Callers have to expect nulls.
  EXPECT_FALSE(factions[0]);
  EXPECT_TRUE(factions[1]);
  FactionExtension::GetAllFaction()->Add("Red");
  // A name added after the first build does not show up, because the finished list is kept.
  EXPECT_EQ(FactionExtension::GetAllFactionData(), factions);
}

}  // namespace

}  // namespace gearlock
