#include "engine/input/Input.h"
#include "engine/input/InputScript.h"
#include "engine/input/SdlEvents.h"
#include "engine/ui/Rectangle.h"
#include "game/core/ui/AssetChanger.h"
#include "game/core/ui/AtlasEditor.h"
#include "game/core/ui/AtlasPicker.h"
#include "game/core/ui/TextImageByPlatform.h"
#include "game/data/registry/PlayerDataSet.h"
#include "game/data/registry/PlayerDataVariable.h"
#include "game/data/registry/VariableGetter.h"
#include "game/presentation/text/GameTextLektReplacer.h"
#include "game/presentation/text/GameTextManager.h"
#include "tests/support/TestGame.h"

namespace gearlock {
namespace {

// Sprites come from files alone, so these tests borrow the theme's.
struct PickersTest : testing::Test {
  PickersTest() {
    AssetStore::Current().AddData(
        "Atlas", R"({ "Marks": { "class": "SpriteAtlas", "sprites": ["Theme/Check", "Theme/Button"] } })");
  }
  TestGame game{WithContent()};
};

TEST_F(PickersTest, AnUnlistedValueClearsThePicture) {
  game.Load(R"([ { "name": "Mark", "active": false, "components": { "Image": {}, "AssetChanger": { "_provider": [
    { "AssetValue": "yes", "AssetImage": "Theme/Check" }, { "AssetValue": "no", "AssetImage": "Theme/Arrow" } ] } } } ])");
  game.Get<AssetChanger>("Mark").SetValue("no");
  EXPECT_EQ(game.Get<Image>("Mark").GetSprite()->Name(), "Arrow");
  game.Get<AssetChanger>("Mark").SetValue("No");
  EXPECT_FALSE(game.Get<Image>("Mark").GetSprite());
}

TEST_F(PickersTest, APickerShowsANameWhenToldAndFitsIt) {
  game.Load(R"([ { "name": "Icon", "components": { "Rectangle": {}, "Image": {}, "AtlasUIPicker": {
    "_autoApply": false, "_autoResize": true, "_resizeHasMaxSize": true, "_resizeMaxSize": [32, 100] } } } ])");
  auto& picker = game.Get<AtlasUIPicker>("Icon");
  picker.ChangeAtlas("Marks");
  picker.ChangeSprite("Check");
  EXPECT_FALSE(picker.GetImage()->GetSprite());
  picker.ApplySprite();
  EXPECT_EQ(picker.GetImage()->GetSprite(), picker.Atlas()->GetSprite("Check"));
  EXPECT_EQ(game.Get<Rectangle>("Icon").Size(), Vector2(32, 32));
  EXPECT_EQ(ImageResizer::ResizeByMax({100, 100}, {50, 20}), Vector2(50, 20));
  EXPECT_EQ(ImageResizer::ResizeByMax({100, 100}, {50, 200}), Vector2(25, 100));
}

TEST_F(PickersTest, ACopyIsDressedByTheNamesOfItsParts) {
  game.Load(R"([ { "name": "Model", "components": { "AtlasEditor": { "targetAtlasCopy": "/Copy" } }, "children": [
      { "name": "Head", "components": { "AtlasPicker": { "_atlas": "Atlas/Marks", "_assetName": "Check" } } } ] },
    { "name": "Copy", "children": [ { "name": "Tail", "components": { "AtlasPicker": { "_atlas": "Atlas/Marks" } } },
      { "name": "Head", "components": { "SpriteRenderer": {}, "AtlasPicker": {} } } ] } ])");
  const SceneObject& copy = game.Get<SceneObject>("Copy");
  game.Get<AtlasEditor>("Model").CopyAtlasesToTarget();
  EXPECT_EQ(copy.FindChild("Head")->Find<SpriteRenderer>()->GetSprite()->Name(), "Check(Clone)");
  EXPECT_FALSE(copy.FindChild("Tail")->Find<AtlasPicker>()->Atlas());
  EXPECT_EQ(copy.Name(), "Model");
}

TEST_F(PickersTest, APromptFollowsTheDeviceAndTheText) {
  GameTextManager::defaultDictionary().Set("take", "Take {0} {1}");
  GameTextManager::defaultDictionary().Set("drop", "{0}{0} drop");
  game.Load(R"([ { "name": "Backing", "components": { "Label": {} } }, { "name": "Prompt", "components": { "Label": {},
    "TextImageByPlatform": { "_mappingIDs": ["mapping-left"], "_targetTextBackground": "/Backing" },
    "GameTextLektReplacer": { "textId": "take" } } } ])");
  const Label& label = game.Get<Label>("Prompt");
  EXPECT_EQ(label.GetGlyphs()->Name(), "Keyboard_Buttons") << "until the device proves to have a touch screen";
  InputScript finger("touch 10 10\nwait 2\nlift\nwait 2");
  while (finger.Step()) game.Step();
  EXPECT_EQ(label.GetText(), "Take <sprite name=Horizontal> {1}");
  EXPECT_EQ(label.GetGlyphs()->Name(), "Mobile_Buttons");
  EXPECT_FALSE(game.Get<SceneObject>("Backing").IsActiveSelf());

  InputScript keys("press K\nwait 3");
  while (keys.Step()) game.Step();
  EXPECT_EQ(PlainText(label.GetText()), "Take  A. {1}");
  EXPECT_TRUE(game.Get<SceneObject>("Backing").IsActiveSelf());

  Input::Current().GetPlayer(0)->SetPlaying(true);
  InputScript pad("pad 1 plug\nwait 3\npad 1 press a\nwait 3");
  while (pad.Step()) game.Step();
  game.Get<GameTextLektReplacer>("Prompt").SetText("drop");
  EXPECT_EQ(label.GetText(), "<sprite name=Horizontal><sprite name=Horizontal> drop");
  EXPECT_EQ(label.GetGlyphs()->Name(), "Gamepad_Buttons");

  Input::Current().GetPlayer(0)->AddController(Input::Current().Controllers(ControllerType::Joystick).First());
  Input::Current().GetPlayer(0)->RemoveController(Input::Current().Keyboard());
  InputScript freeKeys("press K\nwait 3");
  while (freeKeys.Step()) game.Step();
  EXPECT_EQ(label.GetGlyphs()->Name(), "Keyboard_Buttons") << "which works in menus, though nobody holds it";
  for (const int player : {1, 2}) VariableGetter::GetActivePlayerDataSet()->Add(VariableGetter::GetPlayerData(player));
  game.Step();
  EXPECT_EQ(label.GetGlyphs()->Name(), "Gamepad_Buttons") << "among friends it doesn't";
}

TEST_F(PickersTest, APromptIsWrittenAnewWhenKeysPrintOtherLetters) {
  GameTextManager::defaultDictionary().Set("take", "Take {0}");
  game.Load(R"([ { "name": "Prompt", "components": { "Label": {}, "TextImageByPlatform": {
    "_mappingIDs": ["mapping-left"], "_forceToKeyboard": true }, "GameTextLektReplacer": { "textId": "take" } } } ])");
  Label& label = game.Get<Label>("Prompt");
  label.SetText("of the layout before");
  game.Step();
  ASSERT_EQ(label.GetText(), "of the layout before");
  SdlEvents::Push({.type = SDL_KEYMAPCHANGED});
  game.Step(2);
  EXPECT_EQ(PlainText(label.GetText()), "Take  A");
}

TEST_F(PickersTest, AnyTextShowsKeysToAPlayerAtTheKeyboard) {
  const auto page = [] {
    return TextImageByPlatform::ChangeTextButtonsWithMappingIDs("Go {0}", {"mapping-left"}, true, "000000", "[", "]");
  };
  InputScript finger("touch 10 10\nwait 2\nlift\nwait 2");
  while (finger.Step()) game.Step();
  EXPECT_EQ(page(), "Go <sprite name=Horizontal>");
  InputScript keys("press K\nwait 3");
  while (keys.Step()) game.Step();
  EXPECT_EQ(page(), "Go [<color=#000000>A</color>]");
}

TEST_F(PickersTest, EverySheetHasAGlyphForEveryAction) {
  const auto sheets = AssetStore::LoadFolder<GlyphSheet>("Sprite Assets");
  ASSERT_EQ(sheets.Count(), 3);
  for (const auto& sheet : sheets)
    for (const auto& action : Input::Current().Setup().actions)
      EXPECT_TRUE(sheet->Find(action.name, 0)) << sheet->Name() << ": " << action.name;
}

}  // namespace
}  // namespace gearlock
