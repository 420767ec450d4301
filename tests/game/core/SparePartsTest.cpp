// Small classes that content can use and the shipped content does not.
#include "engine/ui/Label.h"
#include "game/core/rules/GameplayEventMemory.h"
#include "game/core/ui/PlatformSwitches.h"
#include "game/data/definitions/WorldEventDatabase.h"
#include "game/data/registry/GlobalConstant.h"
#include "game/scenes/startup/OpeningController.h"
#include "game/worldmap/events/WorldMapEventController.h"
#include "game/worldmap/model/WorldMapCellModel.h"
#include "tests/support/Heard.h"
#include "tests/support/TestGame.h"

namespace gearlock {
namespace {

TEST(SpareParts, AMemoryIsTakenBackOnlyWithItsValue) {
  TestGame game;
  const auto memory = AssetStore::Create<GameplayEventMemory>();
  // The second call replaces the value 1 under the same key, so the removal that names 1 finds no
  // match and leaves the entry alone.
  memory->NewMemory("Met", 1);
  memory->NewMemory("Met", 2);
  memory->RemoveMemory("Met", 1);
  EXPECT_EQ(memory->Datas.Get("Met"), 2);
  memory->RemoveMemory("Met", 2);
  EXPECT_EQ(memory->Datas.Count(), 0);
}

TEST(SpareParts, WhatIsMeantForConsolesStaysAway) {
  TestGame game{WithContent()};
  game.Load(R"([ { "name": "Only there", "components": { "PlatformDetector": {} } },
    { "name": "Not there", "components": { "PlatformDetector": { "_reverseTarget": true } } },
    { "template": "Theme/Text", "name": "Hint", "components": { "TextByPlatform": { "_keyboardText": "Esc", "_xboxText": "B" } } } ])");
  game.Step();
  EXPECT_FALSE(SceneManager::FindByName("Only there"));
  EXPECT_TRUE(SceneManager::FindByName("Not there"));
  // The step leaves the label empty; the text appears only with ChangeTextTo, where false picks
  // the keyboard one.
  EXPECT_EQ(game.Get<Label>("Hint").GetText(), "");
  game.Get<TextByPlatform>("Hint").ChangeTextTo(false);
  EXPECT_EQ(game.Get<Label>("Hint").GetText(), "Esc");
}

TEST(SpareParts, ASceneBringsItsCompanion) {
  TestGame game;
  AssetStore::Current().AddScene("Companion", R"({ "objects": [ { "name": "Guest" } ] })");
  game.Load(R"([ { "name": "Owner", "components": { "SceneAdditiveLoader": { "loadedScenes": ["Companion"] } } } ])");
  game.Step(2);
  // The companion is added to the running scene rather than replacing it, so both objects must
  // exist together.
  EXPECT_TRUE(SceneManager::FindByName("Owner") && SceneManager::FindByName("Guest"));
}

TEST(SpareParts, AnOpeningViewKeepsItsModel) {
  TestGame game;
  game.Load(R"([ { "name": "View", "components": { "OpeningView": {} } } ])");
  const auto model = Make<OpeningModel>();
  game.Get<OpeningView>("View").Init(model);
  EXPECT_EQ(game.Get<OpeningView>("View").Model(), model);
}

TEST(SpareParts, ADecorationShowsItsFirstVariantThatFitsTheWorld) {
  TestGame game{WithContent()};
  // Set before the scene is loaded, because the decoration has made its choice by the end of the
  // first step.
  GlobalConstant::instance()->worldState = {"Winter"};
  game.Load(R"([ { "name": "Tree", "components": { "HexDecoration": { "reactiveDecorations": [
    { "requirement": "Drought", "instantiatedPrefab": "Stump" }, { "requirement": "Winter", "instantiatedPrefab": "SnowPine" },
    { "instantiatedPrefab": "Pine" } ] } } } ])");
  game.Step();
  // Drought does not hold, Winter does, and Pine has no requirement and would fit as well. The
  // order of the list decides, and the single child shows that the search stops at the first fit.
  ASSERT_EQ(game.Get<SceneObject>("Tree").ChildCount(), 1);
  // Only the start of the name is compared, which leaves room for a suffix on the instance.
  EXPECT_TRUE(game.Get<SceneObject>("Tree").Child(0)->Name().starts_with("SnowPine"));
}

TEST(SpareParts, AMechanicWithoutAStallLetsTheJourneyGoOn) {
  TestGame game{WithContent()};
  game.Load(R"([ { "name": "Mechanic", "children": [ { "name": "Icon" } ], "components": {
    "WorldMapMechanicEventView": { "_mechanicIcon": "Icon" }, "WorldMapMechanicEventController": {
      "_executionFinishedEvent": "Game/EventTrigger/WorldMap Event/Trigger_World_Event_Finished" } } } ])");
  const auto visit = WorldEventDatabase::InstantiateEventModel({{"Mechanic"}}, {});
  game.Get<WorldMapEventController>("Mechanic").Init(visit);
  // Created after Init, so that it records only what Execute sets off.
  Heard heard;
  visit->Execute();
  // No one reports back to the event here; the controller has to raise the finished channel by
  // itself within these three seconds.
  game.StepSeconds(3);
  const std::string channels = heard.Take();
  // Other channels may be heard earlier, but the finished one must be the last.
  EXPECT_TRUE(channels.ends_with("Trigger_World_Event_Finished")) << channels;
}

}  // namespace
}  // namespace gearlock
