#include <filesystem>

#include "engine/asset/PreferenceStore.h"
#include "engine/data/WholeFile.h"
#include "engine/render/LineRenderer.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Slider.h"
#include "game/data/definitions/WorldMapSectionDatabase.h"
#include "game/data/registry/SaveGameExtension.h"
#include "game/data/registry/VariableGetter.h"
#include "game/data/save/SaveGameStringsVariable.h"
#include "game/data/save/SaveGameTankDiscoveryVariable.h"
#include "game/story/cutscene/CutsceneData.h"
#include "game/story/cutscene/CutscenePlayer.h"
#include "game/story/cutscene/dialogue/DialogueBox.h"
#include "game/tools/worldeditor/CellModelVariable.h"
#include "game/worldmap/model/WorldMapCellModel.h"
#include "game/worldmap/model/WorldMapCellVariable.h"
#include "tests/game/tools/ToolScene.h"

namespace gearlock {

namespace {

TEST(SavePresets, AskFirstAndOpenTheGameAtTheirPoint) {
  const struct {
    const char *preset, *button;
    int missions;
  } cases[] = {{"Blank", "Play this preset", 0},
               {"After mission 2", "Play this preset", 2},
               {"After mission 6", "Play this preset", 6},
               {"Blank", "Unlock everything", 10},
               {"All unlocked", "Delete progress", 0}};
  for (const auto& [preset, button, missions] : cases) {
    SCOPED_TRACE(std::string(preset) + ", " + button);
    ToolScene game;
    game->Preferences().Set("Missions", R"(["MQ-ScrapRun"])");
    game->Preferences().Set("Achievements", R"({ "Old": 1 })");
    game.Open("SavePresets");
    game.Choose("Preset", preset);
    game.Click(button);
    game.Play("wait 40\npress Return", 40);
    EXPECT_EQ(game->Preferences().Get("Missions"), R"(["MQ-ScrapRun"])");

    game.Click(button);
    game.Play("wait 40\npress Right\npress Return\nawait scene MainMenuScene", 5);
    EXPECT_EQ(SaveGameExtension::GetCompletedMission()->UnlockedData.Count(), missions);
    EXPECT_EQ(SaveGameExtension::GetUnlockedBiomes()->Exist("snow"), missions >= 6);
    EXPECT_EQ(SaveGameTankDiscoveryVariable::Get()->GetTankDiscoveryData("Hive")->IsTankObtained(), missions >= 6);
    for (const char* relic : {"Magnet", "Rockets"})
      EXPECT_EQ(SaveGameExtension::GetUnlockedRelics()->Exist(relic), missions == 10) << relic;
    EXPECT_EQ(game->Preferences().Get("Achievements")->find("Old"), std::string::npos);
    for (const std::string& key : game->Preferences().Keys()) EXPECT_FALSE(key.ends_with(".damaged")) << key;
  }
}

TEST(TextReview, HasATextForEverythingThatItLists) {
  ToolScene game;
  game.Open("TextReview");
  for (const auto& [mode, panel] : {std::pair{"projectile", "Projectiles"}, {"mod", "Modifiers"}, {"tank", "Tanks"}}) {
    game.Click(std::string("Modes/") + mode);
    const auto items = SceneManager::FindByName(std::string("All/") + panel + "/List")->FindAllBelow<Button>();
    EXPECT_GT(items.Count(), 5);
    for (const Ref<Button>& item : items) {
      item->Click();
      EXPECT_FALSE(Shows("notFound")) << item->Name();
    }
  }
  EXPECT_EQ(game.Get<Label>("Tanks/Large").GetText(), "Avalanche");

  game.Click("Modes/cutscenes");
  game.Click("Content/Roadblock");
  EXPECT_FALSE(Shows("cutscenes"));
  CutscenePlayer::instance->StopCutsceneFromRPC();
  EXPECT_TRUE(Shows("cutscenes"));
}

TEST(CutsceneTimeline, ShowsEveryMomentOfEveryCutscene) {
  ToolScene game;
  game.Open("CutsceneTimeline");
  Slider& position = game.Get<Slider>("Bar/Position");
  for (const char* name : {"Opening", "Roadblock", "Pawl"}) {
    game.Choose("Bar/Cutscene", name);
    const Ref<CutsceneData> cutscene = CutscenePlayer::GetCutsceneData(game.Get<DropDown>("Bar/Cutscene").ValueText());
    for (int index = cutscene->Commands().Count(); index >= 0; --index) {
      position.SetValue(static_cast<float>(index));
      game.Step(2);
      const bool hasBox = static_cast<bool>(SceneManager::FindFirst<DialogueBox>());
      if (index == 0) EXPECT_FALSE(hasBox) << name;
      if (index > 0 && cutscene->Commands()[index - 1]->BlocksInput()) EXPECT_TRUE(hasBox) << name << index;
    }
  }
}

Shared<WorldMapCellModel> Hovered() { return VariableGetter::GetWorldEditorHoveredTile()->Value(); }

constexpr const char* kSections = "/data/Game/Variable/World/Sections.json";

TEST(SectionEditor, ASectionIsDrawnSavedAndOpenedAgain) {
  const OwnContent before("before"), after("after");
  Vector2Int road, wood;
  {
    ToolScene game(before.folder);
    game.Open("SectionEditor");
    game.Click("Buttons/Open");
    game.Play("move 640 360\nwait 2\npress Space");
    game.Click("Save");
    EXPECT_EQ(ReadWholeFile(before.folder + kSections), ReadWholeFile(std::string("content") + kSections))
        << "a generated section keeps no cells";
    game.Click("Back");

    game.Click("Buttons/New");
    game.Click("Buttons/Open");
    game.Play("move 640 360\nwait 2\npress Space");
    road = Hovered()->Coordinate.Vec2Coord();
    VariableGetter::GetWorldEditorSelectedTile()->SetValue(Hovered());
    game.Get<Toggle>("Cell/Enemy").SetOn(true);
    game.Play("move 640 460\nwait 2\npress Space\npress Delete\npress E");
    game.Click("Tabs/Decor");
    game.Click("Content/Pine");
    game.Play("move 740 360\nwait 2\npress Space\npress Tab\nhold D\nwait 10\nrelease D");
    wood = Hovered()->Coordinate.Vec2Coord();
    game.Click("Save");
  }
  std::filesystem::copy_file(before.folder + kSections, after.folder + kSections,
                             std::filesystem::copy_options::overwrite_existing);

  ToolScene game(after.folder);
  game.Open("SectionEditor");
  game.Choose("Panel/Section", "Untitled");
  game.Click("Buttons/Open");
  const Shared<WorldMapSectionData> section = WorldMapSectionDatabase::Get()->Datas().Last()->data;
  WorldMapCellVariable& map = *VariableGetter::GetWorldMapData();
  EXPECT_EQ(section->Grids().Count(), 3);
  EXPECT_GT(section->ZoomoutOffset().x, 0);
  EXPECT_TRUE(map.GetCellData(road)->IsRoad());
  EXPECT_EQ(map.GetCellData(road)->GetAllProbability(), "Enemy\n");
  EXPECT_EQ(map.GetCellData(wood)->DecorationPrefab, "Pine");
  game.Click("Save");
  EXPECT_EQ(ReadWholeFile(after.folder + kSections), ReadWholeFile(before.folder + kSections));

  map.GetCellData(road)->SetEdge(true);
  EXPECT_EQ(section->Grids().Count(), 3);
  EXPECT_TRUE(section->Grids().Any([](const auto& cell) { return cell->IsEdge; })) << "a stored cell can be edited";
}

TEST(MapGenerator, ReplacesItsLanes) {
  ToolScene game;
  game.Open("MapGenerator");
  game.Click("Generate");
  EXPECT_EQ(SceneManager::FindAll<WorldLabel>().Count(), 8 * 3);
  EXPECT_GE(SceneManager::FindAll<LineRenderer>().Count(), 7);
}

}  // namespace

}  // namespace gearlock
