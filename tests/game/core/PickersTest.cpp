#include "engine/input/Input.h"
#include "engine/input/InputScript.h"
#include "engine/ui/Rectangle.h"
#include "game/core/input/InputMappingDatabase.h"
#include "game/core/ui/AssetChanger.h"
#include "game/core/ui/AtlasEditor.h"
#include "game/core/ui/AtlasPicker.h"
#include "game/core/ui/TextImageByPlatform.h"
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
}

TEST_F(PickersTest, APromptForAllFollowsWhoeverIsPlaying) {
  game.Load(R"([ { "name": "Prompt", "components": { "Label": {}, "TextImageByPlatform": {} } } ])");
  InputScript script("");
  const auto glyphsAfter = [&](const std::string& steps) {
    script.Append(steps + "\nwait 3\n");
    while (script.Step()) game.Step();
    return game.Get<Label>("Prompt").GetGlyphs()->Name();
  };
  EXPECT_EQ(glyphsAfter("pad 1 plug"), "Gamepad_Buttons") << "before the first press";
  game->Time().fixedRealTime = 0;
  Input& input = Input::Current();
  input.GetPlayer(0)->AddController(input.Keyboard());
  input.GetPlayer(1)->AddController(input.Controllers(ControllerType::Joystick).First());
  EXPECT_EQ(glyphsAfter("press K\npad 1 press a"), "Keyboard_Buttons");
  game.StepSeconds(2.1f);
  EXPECT_EQ(glyphsAfter("pad 1 press a"), "Gamepad_Buttons");

  input.GetPlayer(0)->RemoveAllControllers();  // as between two lobbies, where the menus take any device
  game.StepSeconds(2.1f);
  EXPECT_EQ(glyphsAfter("press K"), "Keyboard_Buttons");

  game.StepSeconds(2.1f);
  EXPECT_EQ(glyphsAfter("pad 1 press a"), "Gamepad_Buttons");
  input.GetPlayer(1)->SetPlaying(true);
  game.StepSeconds(2.1f);
  EXPECT_EQ(glyphsAfter("press K"), "Gamepad_Buttons") << "on the road those keys would do nothing";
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

TEST_F(PickersTest, ACrewWithAKeyboardAndAGamepadReadsBothButtons) {
  Input& input = Input::Current();
  InputScript presses("pad 1 plug\nwait 2\npad 1 press a\nwait 3\npress K\nwait 3");
  while (presses.Step()) game.Step();
  input.GetPlayer(0)->AddController(input.Keyboard());
  input.GetPlayer(1)->AddController(input.Controllers(ControllerType::Joystick).First());
  const std::string text =
      TextImageByPlatform::ChangeTextButtonsWithMappingIDs("<sprite name=Grab>!", {}, true, "", "", "");
  EXPECT_TRUE(text.starts_with("<sprite name=K>") && text.ends_with("<sprite name=Grab>!")) << text;
  EXPECT_EQ(TextImageByPlatform::GetSpriteByPlatform_Static(true)->Name(), "Gamepad_Buttons");
  EXPECT_EQ(TextImageByPlatform::GlyphsInHand()->Name(), "Keyboard_Buttons");
  const Ref<SceneObject> bubble = Copy(AssetStore::Load<SceneObject>("Story/DialogueBox"));
  game.Step(2);
  EXPECT_TRUE(bubble->FindChild("Prompt/Key")->IsActiveSelf());
  input.GetPlayer(1)->RemoveAllControllers();
  game.Step(2);
  EXPECT_FALSE(bubble->FindChild("Prompt/Key")->IsActiveSelf());
}

TEST_F(PickersTest, APromptForTheCrewFollowsWhoComesAndGoes) {
  game.Load(R"([ { "name": "Prompt", "components": { "Label": { "text": "<sprite name=Grab>" },
    "TextImageByPlatform": { "_isForCrew": true } } } ])");
  Input& input = Input::Current();
  input.GetPlayer(0)->AddController(input.Keyboard());
  const auto showsBothAfter = [&](const std::string& steps) {
    InputScript script(steps + "\nwait 3");
    while (script.Step()) game.Step();
    return game.Get<Label>("Prompt").GetText().find("<sprite name=K>") != std::string::npos;
  };
  VirtualGamepad pad;
  EXPECT_FALSE(showsBothAfter("press K"));
  input.GetPlayer(1)->AddController(input.Controllers(ControllerType::Joystick).First());
  pad.SetButton("a", true);
  EXPECT_TRUE(showsBothAfter("wait 3"));
  input.GetPlayer(1)->RemoveAllControllers();
  EXPECT_FALSE(showsBothAfter("wait 3"));
}

TEST_F(PickersTest, EverySheetHasAGlyphForEveryAction) {
  const auto sheets = AssetStore::LoadFolder<GlyphSheet>("Sprite Assets");
  ASSERT_EQ(sheets.Count(), 3);
  for (const auto& sheet : sheets)
    for (const auto& action : Input::Current().Setup().actions)
      EXPECT_TRUE(sheet->Find(action.name, 0)) << sheet->Name() << ": " << action.name;

  // Friends with both read the key's picture first.
  const auto gamepads = AssetStore::Load<GlyphSheet>("Sprite Assets/Gamepad_Buttons");
  for (const auto& action : Input::Current().Setup().actions) {
    const std::string glyph = fmt::format("<sprite name={}>", action.name), start = "<sprite name=";
    const std::string text = VariableGetter::GetInputMappingDatabase()->WithChosenKeys(glyph, true);
    EXPECT_TRUE(gamepads->Find(text.substr(start.size(), text.find('>') - start.size()), 0)) << text;
  }
}

}  // namespace
}  // namespace gearlock
