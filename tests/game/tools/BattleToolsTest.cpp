/*
 * Operates the game's debugging tools as a person would, with clicks, choices and key presses, and
 * checks what the game itself then holds. The launcher's choices are followed through a whole
 * battle and out again, won or lost; the debug panels and the test bench are tried in the same
 * way. The later tests build small scenes from text instead, for helpers that draw a grid, rework
 * a tank or arrange rooms. Long waits are loops with an upper bound that press Return until the
 * awaited state is reached.
 */
#include "engine/asset/PreferenceStore.h"
#include "engine/input/VirtualGamepad.h"
#include "engine/online/Application.h"
#include "engine/render/DebugLines.h"
#include "engine/render/Material.h"
#include "engine/render/ParticleSystem.h"
#include "game/character/CharacterParameterData.h"
#include "game/character/CharacterView.h"
#include "game/core/events/GameEvent.h"
#include "game/core/observable/Variables.h"
#include "game/data/definitions/DifficultyVariable.h"
#include "game/data/definitions/TankData.h"
#include "game/data/registry/ItemResDataBankVar.h"
#include "game/data/registry/VariableGetter.h"
#include "game/enemy/EnemyBehaviour.h"
#include "game/gameplay/items/ItemResourceData.h"
#include "game/modifier/VariableModifiers.h"
#include "game/session/lobby/UIPlayerCharacter.h"
#include "game/stage/GameStage.h"
#include "game/stage/GameStageData.h"
#include "game/stage/StageArranger.h"
#include "game/stage/StageDataVariable.h"
#include "game/tools/launcher/TankBattleArcade.h"
#include "tests/game/tools/ToolScene.h"

namespace gearlock {

namespace {

bool HasModifier(const std::string& id) { return VariableGetter::GetAllyActiveModifier()->IsModifierActive(id); }

TEST(BattleLauncher, StartsTheChosenBattleWithDebugPanels) {
  ToolScene game;
  game.Open("BattleLauncher");
  game.Click("Launcher/Players");
  game.Play("wait 60");
  EXPECT_NE(SceneManager::FindFirst<UIPlayerCharacter>()->FocusedCharacter(), "");
  VirtualGamepad pad;
  game.StepSeconds(0.1f);
  // A button pressed on a second device brings in another player, which is why two characters are
  // expected in the battle below. Press and release each get their own time, so that both are
  // noticed.
  for (const bool isDown : {true, false}) {
    pad.SetButton("a", isDown);
    game.StepSeconds(0.1f);
  }
  game.Click("Launcher/Players");
  game.StepSeconds(1);
  // Chosen before the tank on purpose: a change of tank drops the modifiers picked so far. The one
  // that has to last into the battle is added afterwards.
  game.Choose("Add modifier", "Grease");
  game.Choose("Own tank", "Thornback");
  EXPECT_FALSE(HasModifier("Grease")) << "another tank begins with its own";
  game.Choose("Add modifier", "SpringBoots");
  game.Choose("Enemy tank", "Sleet");
  game.Choose("Stage", "Foundry");
  game.Click("Slot 1");
  game.Choose("Projectiles", "Wisp");
  SceneManager::FindFirst<TankBattleArcade>()->SetBattleDifficulty(1.25f);
  // The label shows a single decimal, and 1.25 comes out as 1.2, not 1.3.
  EXPECT_EQ(game.Get<Label>("Difficulty/Number").GetText(), "1.2");

  bool hasStarted = false;
  // Registered before the click on Start, so the event can't slip by unnoticed.
  VariableGetter::GetGameplayStartTrigger()->RegisterOnRaise([&] { hasStarted = true; });
  game.Click("Start");
  for (int second = 0; second < 40 && !hasStarted; ++second) game.Play("press Return", 60);
  ASSERT_TRUE(hasStarted);
  EXPECT_EQ(SceneManager::FindAll<CharacterView>().Count(), 2);
  EXPECT_EQ(TankData::GetAllyTank()->GetTankID(), "Thornback");
  EXPECT_EQ(TankData::GetEnemyTank()->GetTankID(), "Sleet");
  EXPECT_EQ(StageDataVariable::Get()->CurrentGameStageData()->Name(), "Foundry");
  // The projectile chosen in the launcher takes the last place in the bank.
  EXPECT_EQ(VariableGetter::GetCurrentCurrentProjectileBank()->Value().Last()->Name(), "Wisp");
  EXPECT_TRUE(HasModifier("SpringBoots"));

  game.Play("press F1", 2);
  // Lowered first, since restoring a full tank would prove nothing.
  TankData::GetTankHealth(false)->SetValue(1);
  game.Click("Restore health");
  EXPECT_EQ(TankData::GetTankHealth(false)->Value(), TankData::GetTankMaxHealth(false)->Value());
  game.Choose("Panels/Battle/Modifiers", "Grease");
  game.Click("Change/Add");
  EXPECT_TRUE(HasModifier("Grease"));

  game.Choose("Panels/Battle/Boarders", "Tortoise");
  game.Click("Board/Spawn");
  game.StepSeconds(5);
  // Compares only the beginning of the name, so a suffix on a spawned copy does no harm.
  const auto isTortoise = [](const Ref<EnemyBehaviour>& enemy) { return enemy->Name().starts_with("Tortoise"); };
  EXPECT_TRUE(SceneManager::FindAll<EnemyBehaviour>().Any(isTortoise));
  game.Click("Board/Kill all");
  game.StepSeconds(3);
  EXPECT_FALSE(SceneManager::FindAll<EnemyBehaviour>().Any(isTortoise));

  game.Click("Fire/Win");
  for (int second = 0; second < 90 && SceneManager::ActiveName() != "BattleLauncher"; ++second)
    game.Play("press Return", 60);
  EXPECT_EQ(SceneManager::ActiveName(), "BattleLauncher");
}

TEST(BattleLauncher, ACrewThatIsReadyLeadsBackToTheChoices) {
  ToolScene game;
  game.Open("BattleLauncher");
  game.Click("Launcher/Players");
  game.Play("wait 60");
  // The choices make way for the player screen; Return then marks the crew as ready, which has to
  // bring them back.
  EXPECT_FALSE(game.Get<SceneObject>("Choices").IsActiveInHierarchy());
  game.Play("press Return\nwait 600");
  EXPECT_TRUE(game.Get<SceneObject>("Choices").IsActiveInHierarchy());
}

TEST(BattleLauncher, ALostBattleLeadsToTheMenuWithoutAChangeToTheSavedGame) {
  ToolScene game;
  // Stored before the launcher opens, so the game starts with it and any change made by the battle
  // would show in the comparison at the end.
  game->Preferences().Set("Missions", R"(["MQ-ScrapRun"])");
  game.Open("BattleLauncher");
  bool hasStarted = false;
  VariableGetter::GetGameplayStartTrigger()->RegisterOnRaise([&] { hasStarted = true; });
  game.Click("Start");
  for (int second = 0; second < 40 && !hasStarted; ++second) game.Play("press Return", 60);
  // Nobody joined on the player screen this time, so there is one character.
  EXPECT_EQ(SceneManager::FindAll<CharacterView>().Count(), 1);
  // With 1 health left the tank soon falls, which ends the battle within the 150 rounds allowed
  // below.
  TankData::GetTankHealth(false)->SetValue(1);
  for (int second = 0; second < 150 && SceneManager::ActiveName() != "MainMenuScene"; ++second)
    game.Play("press Return", 60);
  ASSERT_EQ(SceneManager::ActiveName(), "MainMenuScene");
  game.StepSeconds(3);
  EXPECT_TRUE(Shows("GEARLOCK"));
  EXPECT_EQ(game->Preferences().Keys().size(), 2u) << "only the settings have come";
  EXPECT_EQ(game->Preferences().Get("Missions"), R"(["MQ-ScrapRun"])");
  game.Play("press Return", 120);
  EXPECT_TRUE(Shows("Take this mission"));
}

TEST(DebugPanels, OpenInADevelopmentBuildOnly) {
  for (const bool isDebugBuild : {false, true}) {
    ToolScene game;
    // Set before the first scene opens, so the choice already holds while the game starts up. Each
    // turn has a game of its own, and nothing of the first can leak into the second.
    Application::Current().isDebugBuild = isDebugBuild;
    game.Open("LoadingScene");
    game.Await("scene MainMenuScene");
    game.Play("press F1", 2);
    EXPECT_EQ(Shows("Restore health"), isDebugBuild);
  }
}

TEST(TestBench, DrawsGridAndMeshAndTriesItsScreens) {
  ToolScene game;
  game.Open("TestBench");
  game.StepSeconds(4);
  for (const char* name : {"Lattice", "Mesh", "Crowd", "Moving sun", "Flying log", "Combat"})
    game.Get<Toggle>(std::string("Switches/") + name).SetOn(true);
  game.Step(3);
  EXPECT_GT(SceneManager::FindByName("Mesh")->Find<DebugLines>()->lines.Count(), 3);
  EXPECT_EQ(SceneManager::FindByName("Crowd")->ChildCount(), 400);
  game.Get<Toggle>("Switches/Crowd").SetOn(false);

  // White leaves the picture's colours untouched, so the red named by the object must be gone.
  EXPECT_EQ(game.Get<Image>("Red unless mended").GetMaterial()->GetColor("_Color"), Color::White());

  game.Click("DisableSkid");
  EXPECT_FALSE(CharacterParameterData::instance()->isSkiddingShown);
  game.Play("hold Left Shift\npress 1\npress 3\nrelease Left Shift");
  EXPECT_TRUE(Shows("Bolt is here!"));
  EXPECT_FALSE(Shows("Moss is here!"));

  const Ref<CharacterView> hero = SceneManager::FindFirst<CharacterView>();
  // The trapdoor has to carry the hero away: half a second after the warp its x must be below 12.
  hero->Warp(SceneManager::FindByName("Trapdoor")->Position());
  game.StepSeconds(0.5f);
  EXPECT_LT(hero->Position().x, 12);

  // These buttons have no visible result to compare here; each one just has to run for a second
  // without trouble.
  for (const char* button :
       {"Music", "Stop music", "Notice", "Lift heroes", "Interruption", "Spawn", "Boss intro", "Side quest"}) {
    game.Click(std::string("Screens/") + button);
    game.StepSeconds(1);
  }
}

TEST(DiagonalGrid, StaysOnTheCellsWhateverTheDepth) {
  // Two lines for each row of depth: 4 rows give 8 and 3 rows give 6, while the width stays 4.
  for (const auto& [depth, count] : {std::pair{4, 8}, {3, 6}}) {
    TestGame game(WithContent());
    game.Load(FormatPattern(R"([ { "name": "Grid", "components": { "DebugLines": {},
      "DiagonalGridVisualHelper": { "stageSizeX": 4, "stageSizeY": {0} } } } ])",
                            depth));
    const auto& lines = game.Get<DebugLines>("Grid").lines;
    EXPECT_EQ(lines.Count(), count);
    for (const auto& [from, to] : lines) {
      // Each line runs from left to right at 45 degrees, up or down, so its width equals its
      // height.
      EXPECT_EQ(to.x - from.x, std::abs(to.z - from.z));
      // A cell is 3 wide, so a grid 3 deep ends at 9, and neither end of a line may lie beyond
      // that.
      EXPECT_LE(std::max(from.z, to.z), depth * 3);
    }
  }
}

TEST(TankPrefabTool, MovesACannonsPictureIntoAChildOnce) {
  TestGame game(WithContent());
  game.Load(R"([ { "name": "Tank", "components": { "TankPrefabTool": {} }, "children": [
    { "name": "tnk-cannon_B", "position": [2, 1, 0], "components": { "SpriteRenderer": { "sprite": "Tanks/Barrels/Roru" } } } ] },
    { "name": "Run", "active": false, "components": { "GameObjectUtilityComponent": { "_enableAdvanceFeature": true,
      "_onEnabledEvents": [{ "to": "/Tank:TankPrefabTool", "call": "SetupDoubleCannon" }] } } } ])");
  // "Run" calls the tool whenever it is enabled, here twice with a pause between. The second call
  // must find the work done: one picture, in a child with " (c)" added to the name, at the place
  // where it was.
  for (const bool runs : {true, false, true}) game.Get<SceneObject>("Run").SetActive(runs);
  const auto pictures = game.Get<SceneObject>("Tank").FindAllBelow<SpriteRenderer>();
  ASSERT_EQ(pictures.Count(), 1);
  EXPECT_EQ(pictures[0]->Name(), "tnk-cannon_B (c)");
  EXPECT_EQ(pictures[0]->Position(), Vector3(2, 1, 0));
}

TEST(StageArranger, PlacesEachRoomOnceBehindItsDoorway) {
  TestGame game(WithContent());
  // Below an inactive parent, as for an author: no room comes to life.
  game.Load(
      R"([ { "name": "Rooms", "active": false, "components": { "StageArranger": { "stages": ["A", "B"] } }, "children": [
    { "name": "A", "components": { "GameStage": {} }, "children": [
      { "name": "Door", "position": [5, 0, 0], "components": { "GameStagePortal": { "targetStageName": "B", "targetPortalId": 7 } } } ] },
    { "name": "B", "active": false, "components": { "GameStage": {} }, "children": [
      { "name": "Sun", "components": { "Light": {} } },
      { "name": "Door", "position": [0, 0, 3], "components": { "GameStagePortal": { "id": 7, "targetStageName": "A" } } } ] } ] } ])");
  // The two doors point at each other, so following them must not place A again. A's door asks for
  // portal 7, which is the one in B.
  game.Get<StageArranger>("Rooms").ArrangeStages();
  EXPECT_EQ(game.Get<SceneObject>("A").Position(), Vector3());
  // Matching the doors (5, 0, 0) and (0, 0, 3) alone would put B at (5, 0, -3). Another 20 to the
  // left keeps the rooms apart, hence x = -15.
  EXPECT_EQ(game.Get<SceneObject>("B").Position(), Vector3(-15, 0, -3));
  EXPECT_FALSE(game.Get<SceneObject>("Sun").IsActiveSelf());
  // Undoes the arrangement completely: B goes back to its old place and is inactive again, as it
  // was at the start.
  game.Get<StageArranger>("Rooms").ReturnToNormal();
  EXPECT_EQ(game.Get<SceneObject>("B").Position(), Vector3());
  EXPECT_FALSE(game.Get<SceneObject>("B").IsActiveSelf());
}

}  // namespace

// The source sends power east and the consumer, one cell of 3 to its east, takes it from the west.
// While the consumer is inactive the line stays open and no particles may appear; enabling it
// closes the line and sets off the explosion.
TEST(TestPowerConsumer, ExplodesWhenItsLineCloses) {
  TestGame game(WithContent());
  game.Load(
      R"([ { "template": "VFX/SpecialEffects" }, { "name": "Grid", "components": { "ItemGridPositionManager": {} } },
    { "name": "Source", "position": [1.5, 0, 1.5], "components": {
      "ConnectibleObject": { "isPowerSource": true, "connectibleState": { "outwardDirections": ["Game/Belts/East"] } } } },
    { "name": "Consumer", "active": false, "position": [4.5, 0, 1.5], "components": { "TestPowerConsumer": {},
      "ConnectibleObject": { "isPowerConsumer": true, "connectibleState": { "inwardDirections": ["Game/Belts/West"] } } } } ])");
  game.Step(3);
  EXPECT_FALSE(SceneManager::FindFirst<ParticleSystem>());
  game.Get<SceneObject>("Consumer").SetActive(true);
  game.Step(5);
  EXPECT_TRUE(SceneManager::FindFirst<ParticleSystem>());
}

}  // namespace gearlock
