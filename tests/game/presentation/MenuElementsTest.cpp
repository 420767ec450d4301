/*
 * Checks single menu controls on a themed screen: buttons, bars, portraits, slots and message
 * queues. Show loads the controls a test describes in JSON, and the test then works them by key
 * presses, by changed variables or by calling an operation by name. The results are read from
 * colours, visibility, selection and the events that were heard. Variables under "Test" are the
 * shared data that controls and tests both reach.
 */
#include "engine/input/VirtualGamepad.h"
#include "engine/ui/Button.h"
#include "engine/ui/EventSystem.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "game/core/observable/Variables.h"
#include "game/data/registry/PlayerDataVariable.h"
#include "game/data/save/SaveGameSettingVariable.h"
#include "game/presentation/widgets/MultiButton.h"
#include "game/presentation/widgets/UISkillMapBtn.h"
#include "game/presentation/widgets/UIStaticFunction.h"
#include "tests/support/Heard.h"
#include "tests/support/Operate.h"
#include "tests/support/Seat.h"
#include "tests/support/TestGame.h"

namespace gearlock {
namespace {

struct MenuElements : testing::Test {
  MenuElements() {
    // The limits, 10 for Most and 8 for Full, are what the fractions in the tests are reckoned
    // from.
    AssetStore::Current().AddData("Test", R"({ "Now": "IntVariable", "Most": { "class": "IntVariable", "_value": 10 },
      "Level": "FloatVariable", "Full": { "class": "FloatVariable", "_value": 8 },
      "Red": { "class": "ColorVariable", "_value": [1, 0, 0, 1] }, "Blue": { "class": "ColorVariable", "_value": [0, 0, 1, 1] } })");
  }
  // Puts the controls on a screen together with the input events, without which key presses would
  // reach no button. The step lets them start before a test looks at them.
  void Show(const std::string& controls) {
    game.Load(R"([ { "template": "Input/Events" }, { "template": "Theme/Screen", "children": [)" + controls + "] } ]");
    game.Step();
  }
  Color ColorOf(const char* name) { return game.Get<Image>(name).GetColor(); }
  bool IsShown(const char* name) { return game.Get<SceneObject>(name).IsActiveInHierarchy(); }

  TestGame game{WithContent()};
};

TEST_F(MenuElements, AButtonSoundsForThePlayersMovesAlone) {
  Show(R"({ "template": "Theme/Button", "name": "Open" },
    { "template": "Theme/Button", "name": "Locked", "components": { "Button": { "interactable": false } } })");
  Heard heard;
  // Neither the quiet selection nor Return on a button that can't be used may sound. The same
  // steps with Open and a normal Select give both sounds.
  UIStaticFunction::SelectQuietly(&game.Get<Button>("Locked"));
  game.Play("press Return", 2);
  EXPECT_EQ(heard.Take(), "");
  game.Get<Button>("Open").Select();
  game.Play("press Return", 2);
  EXPECT_EQ(heard.Take(), "Trigger_UI_Select Trigger_UI_Confirm");
}

TEST_F(MenuElements, NumberBarAndColourFollowTheirVariables) {
  Show(R"({ "template": "Theme/Text", "name": "Number", "components": {
      "UITextMeshIntUpdater": { "textmesh": ".", "watchedVar": "Test/Now", "prefix": "[", "afix": "]" } } },
    { "name": "Bar", "components": { "Image": {},
      "UIBarFillFloat": { "radialFill": ".", "healthVar": "Test/Level", "maxHealthVar": "Test/Full" },
      "UIColorChangeInt": { "_currentValue": "Test/Now", "_maxValue": "Test/Most", "_range": [
        { "RangePercentage": [0, 0.5], "Color": [1, 0, 0, 1] }, { "RangePercentage": [0.5, 1], "Color": [0, 0, 1, 1] } ] } } })");
  // Out of 10, 6 is 0.6 and blue. 5 is exactly 0.5, which both ranges include, and the first one,
  // red, wins. 11 is 1.1, outside both, and leaves the colour clear.
  const std::pair<int, Color> cases[] = {{6, {0, 0, 1, 1}}, {5, {1, 0, 0, 1}}, {11, Color::Clear()}};
  for (const auto& [number, color] : cases) {
    AssetStore::Load<IntVariable>("Test/Now")->SetValue(number);
    game.StepSeconds(0.6f);
    EXPECT_EQ(game.Get<Label>("Number").GetText(), fmt::format("[{}]", number));
    EXPECT_EQ(ColorOf("Bar"), color) << number;
  }
  // 2 of 8 fills a quarter of the bar, at once and without a step.
  AssetStore::Load<FloatVariable>("Test/Level")->SetValue(2);
  EXPECT_EQ(game.Get<Image>("Bar").FillAmount(), 0.25f);
}

TEST_F(MenuElements, APlayersOwnButtonLeavesTheSharedSelectionAlone) {
  Show(
      R"({ "name": "Second player", "components": { "SablewickEventSystem": {} } }, { "template": "Theme/Button", "name": "Far" },
    { "name": "Own", "components": { "MultiButton": {},
      "SablewickEventSystemProvider": { "eventSystem": "../Second player", "upSelectable": "../Far" } } })");
  MultiButton& own = game.Get<MultiButton>("Own");
  // The selection goes to the event system named by the provider, while the current one, shared by
  // the menu, stays empty. The neighbour above comes from the provider as well.
  own.Select();
  EXPECT_EQ(game.Get<EventSystem>("Second player").Selected(), &own.GetObject());
  EXPECT_FALSE(EventSystem::Current()->Selected());
  EXPECT_EQ(own.FindSelectableOnUp().Get(), &game.Get<Button>("Far"));
}

TEST_F(MenuElements, APortraitStaysLitWhileItIsChosenOrPointedAt) {
  Show(R"({ "name": "Hero", "components": { "Image": {}, "UICharSelectorBtn": { "portrait": ["."], "light": "Light" } },
    "children": [{ "name": "Light", "components": { "Image": {} } }] })");
  // Each row builds on the ones before. The light stays on while the portrait is chosen or pointed
  // at: the first DeHover leaves it lit because it is still chosen, the last one turns it off. The
  // red part shows the brightness, down to 0 while another has it selected.
  const std::tuple<const char*, bool, float> steps[] = {
      {"Select", true, 0.4f},   {"DeHover", true, 0.4f},    {"Deselect", false, 1}, {"Hover", true, 1},
      {"OtherSelect", true, 0}, {"OtherDeselect", true, 1}, {"DeHover", false, 1}};
  for (const auto& [operation, isLit, brightness] : steps) {
    Operate("Hero", operation);
    EXPECT_EQ(IsShown("Light"), isLit) << operation;
    EXPECT_EQ(ColorOf("Hero").r, brightness) << operation;
  }
}

TEST_F(MenuElements, ASlotShowsItsMarkWithTheNextContent) {
  Show(
      R"({ "name": "Slot", "components": { "Image": {}, "Button": {}, "GenericInfoElementView": { "frameImage": ".", "specialImage": "Mark",
      "emptyImage": "Empty", "content": "Icon", "frameColorNormal": "Test/Red", "frameColorInteractible": "Test/Blue" } }, "children": [
    { "name": "Mark", "components": { "Image": {} } }, { "name": "Empty", "components": { "Image": {} } },
    { "name": "Icon", "components": { "Image": {}, "AtlasUIPicker": { "_atlas": "Atlas/Atlas_Bullet_Inside" } } } ] })");
  // An empty slot is hidden, and marking it as special doesn't bring it back. The mark is
  // remembered and shows with the icon once there is content.
  Operate("Slot", "SetAsEmpty");
  Operate("Slot", "SetAsSpecial", true);
  EXPECT_FALSE(IsShown("Slot"));
  Operate("Slot", "SetContent", std::string("EmberShell"));
  EXPECT_TRUE(IsShown("Mark") && IsShown("Icon") && !IsShown("Empty"));
  Operate("Slot", "SetInteractible", false);
  EXPECT_FALSE(game.Get<Button>("Slot").IsInteractable());
  // A slot that can't be used has the normal frame colour, here red, and not the blue one.
  EXPECT_EQ(ColorOf("Slot"), Color(1, 0, 0, 1));
}

TEST_F(MenuElements, SkillButtonsAnswerPointerAndKeysAlike) {
  Show(R"({ "template": "Theme/Button", "name": "Skill", "components": { "ControlEvents": {}, "UISkillChoiceBtn": {},
    "UISkillMapBtn": { "icon": ".", "btn": "." } } })");
  Operate("Skill", "ToggleSelected", true);
  EXPECT_EQ(ColorOf("Skill").r, 0.2f);
  // Selecting by key counts as hovering and Return as a click, so keys raise the same callbacks as
  // the pointer. The string keeps growing, which shows the order and any call too many.
  std::string seen;
  game.Get<UISkillMapBtn>("Skill").OnHover([&] { seen += "hover "; });
  game.Get<UISkillMapBtn>("Skill").OnClick([&] { seen += "click "; });
  game.Get<Button>("Skill").Select();
  game.Play("press Return", 2);
  EXPECT_EQ(seen, "hover click ");
  game.Get<ControlEvents>("Skill").OnPointerEnter({});
  EXPECT_EQ(seen, "hover click hover ");
}

TEST_F(MenuElements, AControlMakesRoomInOneLanguageOnly) {
  // Set before the control is loaded. "Germany" fits "GERMANY" in spite of the letter case, so the
  // position moves, while the scale meant for Japanese stays at one.
  SaveGameSettingVariable::Get()->SetLanguage("Germany");
  Show(R"({ "name": "Title", "components": { "Rectangle": {}, "zuTransformAdjust": {
    "IsAdjustPos": true, "AdjustPos": [30, 0, 0], "AdjustPosLanguage": "GERMANY",
    "IsAdjustScale": true, "AdjustScale": [2, 2, 2], "AdjustScaleLanguage": "JAPANESE" } } })");
  game.Step();
  EXPECT_EQ(game.Get<SceneObject>("Title").LocalPosition().x, 30);
  EXPECT_EQ(game.Get<SceneObject>("Title").LocalScale(), Vector3::One());
}

TEST_F(MenuElements, AMessageForAHiddenQueueIsNotLeftStanding) {
  Show(R"({ "name": "Queue", "components": { "Rectangle": {}, "EventQueueCanvas": { "template": "Text" } },
    "children": [{ "template": "Theme/Text", "active": false }] })");
  // The first message is still standing when the queue is hidden, and the second arrives while it
  // is hidden. Neither may be there when the queue shows again.
  Operate("Queue", "AddEventQueue", std::string("cut off"));
  game.Get<SceneObject>("Queue").SetActive(false);
  Operate("Queue", "AddEventQueue", std::string("unseen"));
  game.Get<SceneObject>("Queue").SetActive(true);
  Operate("Queue", "AddEventQueue", std::string("seen"));
  // Only "seen" is left. The template's own label is inactive and not counted, or the list could
  // not be empty after the 3.1 seconds.
  EXPECT_EQ(SceneManager::FindAll<Label>().Count(), 1);
  game.StepSeconds(3.1f);
  EXPECT_TRUE(SceneManager::FindAll<Label>().IsEmpty());
}

}  // namespace
}  // namespace gearlock
