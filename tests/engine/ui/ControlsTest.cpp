/*
 * Drives UI controls with scripted keys, gamepad, mouse and touch and checks what is selected,
 * pointed at, clicked and reported. UiControls loads a screen from JSON around the children a test
 * gives, with an EventSystem that first selects /Screen/A, and Play runs a script of input.
 * Eavesdropper components write what they hear into one shared text, and Take returns and empties
 * it, so each check sees only what came since the last. Later tests switch modules off or destroy
 * objects in the middle of an event.
 */
#include "engine/data/Json.h"
#include "engine/input/Input.h"
#include "engine/input/SdlEvents.h"
#include "engine/object/Describe.h"
#include "engine/online/Application.h"
#include "engine/ui/Ui.h"
#include "tests/support/TestGame.h"

using namespace engine;

namespace {

constexpr const char* kControls = R"({
  "actions": { "UIHorizontal": 0, "UIVertical": 1, "UISubmit": 2, "UICancel": 3 },
  "categories": ["Menu"],
  "maps": {
    "keyboard": { "Menu": { "Right": "UIHorizontal", "Left": "-UIHorizontal", "Up": "UIVertical", "Down": "-UIVertical", "Return": "UISubmit", "Escape": "UICancel" } },
    "gamepad": { "Menu": { "leftx": "UIHorizontal", "lefty": "UIVertical", "a": "UISubmit", "b": "UICancel" } }
  }
})";

/// Stands beside controls and writes down what it hears.
class Eavesdropper : public Component, public IControlListener {
  ENGINE_CLASS(Eavesdropper, Component)

 public:
  // Shared by all listeners of the game, so the order between objects can be checked too. Tests
  // call it without a check to drop what setting up has caused.
  static std::string Take() { return std::exchange(heard.Get(), {}); }
  void Hear(const std::string& what) { heard.Get() += (heard->empty() ? "" : ", ") + Name() + " " + what; }
  // Hundredths as a whole number, so that 0.25 is written as 25 without trouble from rounding.
  void Number(float value) { Hear(std::to_string(static_cast<int>(std::lround(value * 100)))); }
  void Flag(bool value) { Hear(value ? "on" : "off"); }

  void OnSelect(const UiEvent&) override { Hear("selected"); }
  void OnDeselect(const UiEvent&) override { Hear("left"); }
  void OnPointerEnter(const PointerEvent&) override { Hear("pointed at"); }
  void OnPointerClick(const PointerEvent&) override { Hear("clicked"); }

 private:
  static inline GameLocal<std::string> heard;
};
// The scenes name these three in "call", which is how a control's event reaches them.
DESCRIBE(Eavesdropper) { OPERATIONS(Hear, Number, Flag); }

struct UiControls : testing::Test {
  UiControls() {
    Input::Current().Configure(InputSetup::Read(Json::Parse(kControls)));
    // The same as the canvas's reference size, so one unit is one pixel. Rectangles count from the
    // middle with y up, scripts from the top left with y down: B at (200, 100) is clicked at 640 +
    // 200 and 360 - 100, which is 840 260.
    Application::Current().SetResolution(1280, 720, false);
  }
  // The children go inside Screen, and one of them should be called A for the first selection.
  // What is given as more follows Screen in the outer list, so it must begin with a comma. The
  // step at the end lets the first selection happen.
  void Load(const std::string& children, const std::string& more = "") {
    game.Load(
        R"([{ "name": "Events", "components": { "EventSystem": { "firstSelected": "/Screen/A" }, "InputModule": {} } },
      { "name": "Screen", "components": { "Canvas": {}, "CanvasScaler": { "referenceSize": [1280, 720] } }, "children": [)" +
        children + "] }" + more + "]");
    game.Step();
  }
  void Play(const char* text) { game.Play(text, 1); }
  std::string Selected() {
    const Ref<SceneObject> selected = EventSystem::Current()->Selected();
    // Also "none" when the selected object has been destroyed, because its Ref is then empty.
    return selected ? selected->Name() : "none";
  }

  TestGame game;
};

// A and B side by side, C below A.
constexpr const char* kButtons = R"(
  { "name": "A", "components": { "Rectangle": { "position": [-200, 100], "size": [200, 80] }, "Image": {}, "Eavesdropper": {},
      "Button": { "onClick": [ { "to": ".:Eavesdropper", "call": "Hear", "args": ["was pressed"] } ] } } },
  { "name": "B", "components": { "Rectangle": { "position": [200, 100], "size": [200, 80] }, "Image": {}, "Eavesdropper": {}, "Button": {} },
    "children": [ { "name": "Text", "components": { "Image": {} } } ] },
  { "name": "C", "components": { "Rectangle": { "position": [-200, -100], "size": [200, 80] }, "Image": {}, "Button": {} } })";

/// The left button, over B.
void PushMouseButton(Uint32 type, Uint32 device) {
  SDL_Event event{};
  // Scripts can't say which device a mouse event comes from, and the tests of taps need that.
  event.button = {.type = type, .which = device, .button = SDL_BUTTON_LEFT, .x = 840, .y = 260};
  SdlEvents::Push(event);
}

}  // namespace

TEST_F(UiControls, EveryDeviceSelectsAndClicks) {
  Load(kButtons);
  EXPECT_EQ(Eavesdropper::Take(), "A selected");
  Play("press Right");
  EXPECT_EQ(Selected(), "B");
  EXPECT_EQ(Eavesdropper::Take(), "A left, B selected");
  Play("press Right");
  EXPECT_EQ(Selected(), "B") << "there is nothing further";

  Play("pad 1 plug\nwait 2\npad 1 axis leftx -1\nwait 2\npad 1 axis leftx 0\npad 1 press a\nwait 3");
  EXPECT_EQ(Eavesdropper::Take(), "B left, A selected, A was pressed");
  Play("press Down\nwait 2");
  EXPECT_EQ(Selected(), "C");

  Eavesdropper::Take();
  Play("move 840 260\nwait 1\nclick 840 260\nwait 3");  // on the picture inside B
  // The pointer is over the child Text, which has no control of its own, so the events go to B
  // above it.
  EXPECT_EQ(Eavesdropper::Take(), "B pointed at, B selected, B clicked");
  EXPECT_TRUE(EventSystem::Current()->IsPointerOverScreen());
  Play("move 640 600\nwait 1");
  EXPECT_FALSE(EventSystem::Current()->IsPointerOverScreen());
}

TEST_F(UiControls, TheMouseCountsFromItsFirstMovement) {
  Load(kButtons);
  Eavesdropper::Take();
  Play("move 840 260\nwait 2");
  EXPECT_EQ(Eavesdropper::Take(), "B pointed at");
}

TEST_F(UiControls, WhatAppearsUnderARestingMouseIsNotPointedAt) {
  Load(kButtons);
  SceneObject& b = game.Get<SceneObject>("B");
  // Hidden while the mouse comes to rest there, so that B later appears under a pointer that
  // doesn't move.
  b.SetActive(false);
  Play("move 840 260\nwait 2");
  Eavesdropper::Take();
  b.SetActive(true);
  Play("wait 3");
  EXPECT_EQ(Eavesdropper::Take(), "");
  game.Get<InputModule>("Events").SetEnabled(false);
  Play("wait 2");
  game.Get<InputModule>("Events").SetEnabled(true);
  Play("wait 2");
  EXPECT_EQ(Eavesdropper::Take(), "") << "nor by a screen that has just opened";
  EXPECT_EQ(Selected(), "A");
  // Two pixels are enough: what counts is that the mouse moves, not that it comes from outside.
  Play("move 842 260\nwait 2");
  EXPECT_EQ(Eavesdropper::Take(), "B pointed at");

  b.SetActive(false);
  Play("wait 2");
  b.SetActive(true);
  Play("wait 2\nclick 842 260\nwait 3");
  // The press makes up for the missing movement, so B is pointed at first and only then selected
  // and clicked.
  EXPECT_EQ(Eavesdropper::Take(), "B pointed at, A left, B selected, B clicked") << "a press counts as well";
}

TEST_F(UiControls, GroupsLockAndRayCastersHide) {
  Load(kButtons);
  const Ref<CanvasGroup> group = game.Get<SceneObject>("Screen").Add<CanvasGroup>();
  Eavesdropper::Take();
  group->SetInteractable(false);
  Play("press Return\nwait 2\nclick 440 260\nwait 3");
  // The press on a locked button neither selects nor presses it; only the listener beside it hears
  // the pointer.
  EXPECT_EQ(Eavesdropper::Take(), "A pointed at, A clicked") << "heard, but the button does nothing";
  group->SetInteractable(true);
  Play("press Return\nwait 2");
  EXPECT_EQ(Eavesdropper::Take(), "A was pressed");

  // Each round switches off one of three things and leaves the other two on, so each has to hide
  // the buttons alone: the group's blocking, the ray caster, the canvas.
  for (int way = 0; way < 3; ++way) {
    group->SetBlocksPointer(way != 0);
    game.Get<RayCaster>("Screen").SetEnabled(way != 1);
    game.Get<Canvas>("Screen").SetEnabled(way != 2);
    EXPECT_FALSE(UiSystem::Current().FindAt({440, 460})) << way;
  }
  game.Get<Canvas>("Screen").SetEnabled(true);
  // FindAt counts y from the bottom, unlike the scripts: 460 is 360 + 100, so this is A and not C,
  // which a script would click at 440 460.
  EXPECT_EQ(UiSystem::Current().FindAt({440, 460}), &game.Get<SceneObject>("A"));
}

TEST_F(UiControls, NavigationModesAndOverridesDecideTheWay) {
  Load(kButtons);
  auto& a = game.Get<Button>("A");
  const auto goes = [&](const char* key) {
    // Starts from A each time, so the results don't depend on each other, nor on which side of a +
    // is evaluated first.
    EventSystem::Focus(&a.GetObject());
    Play(("press " + std::string(key) + "\nwait 2").c_str());
    return Selected();
  };
  a.navigation.mode = NavigationMode::Vertical;
  EXPECT_EQ(goes("Right") + goes("Down"), "AC");
  // The first target after the mode is the one for up. The others are empty, so Right stays on A
  // although B lies there.
  a.navigation = {NavigationMode::Explicit, &game.Get<Button>("B"), {}, {}, {}};
  EXPECT_EQ(goes("Up") + goes("Right"), "BA");
  a.navigation = {};
  game.Get<Button>("B").SetInteractable(false);
  // A button that can't be used is passed over, and nothing else lies to the right.
  EXPECT_EQ(goes("Right"), "A");
}

TEST_F(UiControls, AHeldDirectionMovesOnAfterAWhile) {
  Load(R"({ "name": "A", "components": { "Slider": { "min": 0, "max": 1, "value": 0.5 } } })");
  auto& slider = game.Get<Slider>("A");
  Play("hold Right");
  // The press itself moves by a tenth of the range at once. After 0.3 seconds nothing has repeated
  // yet, and by 0.6 seconds two repeats have made it 0.8.
  EXPECT_FLOAT_EQ(slider.Value(), 0.6f);
  game.StepSeconds(0.3f);
  EXPECT_FLOAT_EQ(slider.Value(), 0.6f);
  game.StepSeconds(0.3f);
  EXPECT_FLOAT_EQ(slider.Value(), 0.8f);
}

TEST_F(UiControls, ADirectionHeldAsAScreenOpensLeavesItsSelectionForAWhile) {
  Load(kButtons);
  EventSystem::ClearFocus();
  // Held with nothing selected for long enough that repeats would be due by now.
  Play("hold Down\nwait 60");
  EventSystem::Focus(Ref<SceneObject>(&game.Get<SceneObject>("A")));
  // The selection starts the waiting time anew, so the held key moves on only between 0.3 and 0.5
  // seconds later.
  game.StepSeconds(0.3f);
  EXPECT_EQ(Selected(), "A");
  game.StepSeconds(0.2f);
  EXPECT_EQ(Selected(), "C");

  // The key is still held down, so a module that is switched on must not take it for a new press.
  game.Get<InputModule>("Events").SetEnabled(false);
  EventSystem::Focus(Ref<SceneObject>(&game.Get<SceneObject>("A")));
  game.Get<InputModule>("Events").SetEnabled(true);
  Play("wait 5");
  EXPECT_EQ(Selected(), "A") << "nor by a module that has just come";
}

TEST_F(UiControls, ValuesAreSetWithAndWithoutNotice) {
  Load(R"(
    { "name": "A", "components": { "Eavesdropper": {}, "Rectangle": { "size": [400, 40] }, "Image": {},
        "Slider": { "onValueChanged": [ { "to": ".:Eavesdropper", "call": "Number" } ] } } },
    { "name": "B", "components": { "Eavesdropper": {}, "Rectangle": { "position": [0, 100] }, "Image": {},
        "Toggle": { "mark": "Mark", "onValueChanged": [ { "to": ".:Eavesdropper", "call": "Flag" } ] } }, "children": [ { "name": "Mark" } ] })");
  Eavesdropper::Take();
  auto& slider = game.Get<Slider>("A");
  slider.SetValueWithoutNotice(0.3f);
  // The value is 0.3 already, and setting what is there gives no notice either.
  slider.SetValue(0.3f);
  EXPECT_EQ(Eavesdropper::Take(), "");
  // Limited to the slider's range, so the notice says 1, written as 100.
  slider.SetValue(7);
  EXPECT_EQ(Eavesdropper::Take(), "A 100");
  // The slider is 400 wide around 640 and so begins at 440: (540 - 440) / 400 = 0.25. The value is
  // set at the press, before the click is heard.
  Play("click 540 360\nwait 3");
  EXPECT_EQ(Eavesdropper::Take(), "A pointed at, A 25, A clicked");

  auto& toggle = game.Get<Toggle>("B");
  // Without notice the mark still has to follow, since it shows the state.
  toggle.SetOnWithoutNotice(true);
  EXPECT_TRUE(game.Get<SceneObject>("Mark").IsActiveSelf());
  toggle.Select();
  Eavesdropper::Take();
  Play("press Return\nwait 2");
  EXPECT_EQ(Eavesdropper::Take(), "B off");
  EXPECT_FALSE(toggle.IsOn());
}

TEST_F(UiControls, ADropDownOffersItsOptions) {
  Load(R"({ "name": "A", "components": { "DropDown": { "caption": "Caption", "listTemplate": "List" } }, "children": [
    { "name": "Caption", "components": { "Label": {} } },
    { "name": "List", "components": { "VerticalLayout": {}, "Rectangle": { "anchors": "bottom", "size": [200, 300] } }, "children": [
      { "name": "Option", "components": { "Button": {}, "Image": {} }, "children": [ { "name": "Words", "components": { "Label": {} } } ] } ] } ] })");
  auto& dropDown = game.Get<DropDown>("A");
  int changes = 0;
  dropDown.onValueChanged.Add([&](int) { ++changes; });
  dropDown.AddOptions(List<std::string>{"Mist", "Rust", "Sand"});
  EXPECT_EQ(game.Get<Label>("Caption").GetText(), "Mist");
  // Return opens the list on the current option, two steps down lead from 0 to 2, and Return takes
  // it. Only that last key changes the value, so there is one notice.
  Play("press Return\nwait 2\npress Down\nwait 2\npress Down\nwait 2\npress Return\nwait 2");
  EXPECT_EQ(dropDown.Value(), 2);
  EXPECT_EQ(game.Get<Label>("Caption").GetText(), "Sand");
  EXPECT_EQ(changes, 1);
  EXPECT_FALSE(dropDown.IsOpen());
  EXPECT_EQ(Selected(), "A");
  Play("press Return\nwait 2\npress Escape\nwait 2");
  EXPECT_FALSE(dropDown.IsOpen());
  // Beyond the end the last option is taken, here 2.
  dropDown.SetValueWithoutNotice(9);
  EXPECT_EQ(dropDown.Value(), 2);
  dropDown.ClearOptions();
  EXPECT_EQ(dropDown.ValueText(), "");
}

TEST_F(UiControls, TextIsTypedLetterByLetter) {
  Load(
      R"({ "name": "A", "components": { "TextInput": { "characterLimit": 4, "label": "Words" } }, "children": [ { "name": "Words", "components": { "Label": {} } } ] },
          { "name": "B", "components": { "Button": {}, "Rectangle": { "position": [300, 0] } } })");
  auto& input = game.Get<TextInput>("A");
  UiSystem& ui = UiSystem::Current();
  ui.Type("x");
  game.Step();
  EXPECT_EQ(input.GetText(), "") << "nobody is editing";
  Play("press Return\nwait 2");
  // The limit of 4 counts letters and not bytes, as each of the first two takes three bytes in
  // UTF-8. The "c" is the fifth and is dropped. Two steps left put the cursor behind the second
  // letter, and Erase removes that one.
  for (const char* letter : {"戦", "車", "a", "b", "c"}) ui.Type(letter);
  ui.Type(UiSystem::EditKey::Left);
  ui.Type(UiSystem::EditKey::Left);
  ui.Type(UiSystem::EditKey::Erase);
  game.Step();
  EXPECT_EQ(input.GetText(), "戦ab");
  Play("press Right\nwait 2");
  // B lies to the right and would be selected if the text weren't being edited.
  EXPECT_EQ(Selected(), "A") << "arrows move within the text";
  Play("press Escape\nwait 2");
  EXPECT_FALSE(input.IsEditing());
  // Escape brings back the text from before the editing, which was empty.
  EXPECT_EQ(input.GetText(), "") << "given up";
}

TEST_F(UiControls, AListMovesUnderTheFingerAndFollowsTheSelection) {
  std::string items;
  for (int i = 0; i < 10; ++i)
    items += (i ? "," : "") + std::string(R"({ "name": "Item )") + std::to_string(i) +
             R"(", "components": { "Image": {}, "Eavesdropper": {}, "Button": {} } })";
  Load(
      R"({ "name": "A", "components": { "Rectangle": { "size": [200, 300] }, "Mask": {}, "Scroller": { "content": "Content" } }, "children": [
    { "name": "Content", "components": { "Rectangle": { "anchors": "stretch-top", "size": [0, 10] }, "VerticalLayout": { "fillsAcross": true }, "FitContent": {} }, "children": [)" +
      items + "] } ] }");
  auto& scroller = game.Get<Scroller>("A");
  Eavesdropper::Take();
  // 1 is the top of the list and 0 its end.
  EXPECT_EQ(scroller.VerticalPosition(), 1);
  scroller.SetVerticalPosition(0);
  // The list is 300 high around 360, so it reaches from 210 to 510, counted from the bottom. 220
  // is just inside, on the last item, and 200 is outside the mask.
  EXPECT_EQ(UiSystem::Current().FindAt({640, 220}), &game.Get<SceneObject>("Item 9"));
  EXPECT_FALSE(UiSystem::Current().FindAt({640, 200})) << "cut off";
  // Selecting an item that is out of sight makes the list move to it within the half second.
  game.Get<Button>("Item 0").Select();
  game.StepSeconds(0.5f);
  EXPECT_FLOAT_EQ(scroller.VerticalPosition(), 1);

  Eavesdropper::Take();
  // The finger goes up by 100 pixels in two moves. That pulls the content along, and so the press
  // on an item must not end as a click.
  Play("touch 640 410\nwait 1\ndrag 640 360\nwait 1\ndrag 640 310\nwait 1\nlift\nwait 3");
  EXPECT_LT(scroller.VerticalPosition(), 0.95f);
  EXPECT_EQ(Eavesdropper::Take().find("clicked"), std::string::npos);

  Play("touch 640 410\nwait 1\ndrag 640 360\nwait 1");
  // The drag never gets its proper end here. If the list still believed in it afterwards, it would
  // not follow the selection below.
  scroller.SetActive(false);  // the screen closes under the finger
  Play("lift\nwait 3");
  scroller.SetActive(true);
  game.Get<Button>("Item 9").Select();
  game.StepSeconds(0.5f);
  EXPECT_NEAR(scroller.VerticalPosition(), 0, 1e-5f) << "it still follows the selection";
}

TEST_F(UiControls, EachEventSystemKeepsItsOwnSelection) {
  Load(
      kButtons,
      R"(, { "name": "Second", "components": { "EventSystem": { "firstSelected": "/Screen/B" }, "InputModule": { "readsAllPlayers": false, "player": 1, "allowsPointer": false } } })");
  // Its module reads only player 1 and no pointer, so the keys below move the first system's
  // selection and leave this one alone.
  auto& second = game.Get<EventSystem>("Second");
  EXPECT_EQ(Selected(), "A");
  EXPECT_EQ(second.Selected()->Name(), "B");
  Play("press Down\nwait 2");
  EXPECT_EQ(Selected(), "C");
  EXPECT_EQ(second.Selected()->Name(), "B");
  Destroy(Ref<SceneObject>(&game.Get<SceneObject>("Events")));
  game.Step();
  // The remaining system takes over when the current one is gone.
  EXPECT_EQ(EventSystem::Current(), &second);
}

TEST_F(UiControls, ASelectionInsideASelectionIsRefused) {
  Load(kButtons);
  Ref<ControlEvents> events = game.Get<SceneObject>("B").Add<ControlEvents>();
  // Runs while B is being selected. Clearing the focus here is answered with an error and changes
  // nothing, so B stays selected.
  events->onSelect.Add([] {
    EXPECT_TRUE(EventSystem::Current()->IsSelecting());
    EventSystem::ClearFocus();
  });
  game.ExpectError("can't be selected while");
  EventSystem::Focus(&game.Get<SceneObject>("B"));
  EXPECT_EQ(Selected(), "B");
  Destroy(Ref<SceneObject>(&game.Get<SceneObject>("B")));
  // Destroying the selected object clears the selection without waiting for a step.
  EXPECT_EQ(Selected(), "none");
}

TEST_F(UiControls, ATapClicksOnceThoughTheSystemRepeatsItAsAMouse) {
  Load(kButtons);
  int clicks = 0;
  game.Get<Button>("B").onClick.Add({&game.Get<Button>("B"), [&] { ++clicks; }});
  // SDL marks the mouse events that it makes from touches with this device. They arrive beside the
  // touch itself, and counting both would click twice.
  PushMouseButton(SDL_MOUSEBUTTONDOWN, SDL_TOUCH_MOUSEID);
  Play("touch 840 260");
  EXPECT_TRUE(Input::Current().GetMouseButtonDown(0)) << "whoever waits for a click takes a tap as well";
  EXPECT_TRUE(EventSystem::Current()->IsPointerOverScreen());
  PushMouseButton(SDL_MOUSEBUTTONUP, SDL_TOUCH_MOUSEID);
  Play("drag 840 260\nlift\nwait 2");
  EXPECT_EQ(clicks, 1);
  EXPECT_FALSE(game.Get<Button>("B").IsHighlighted()) << "no pointer stays where the finger was";
  EXPECT_EQ(Input::Current().GetPlayer(0)->LastActiveController(), nullptr) << "prompts would show the keyboard";
  // A real mouse click must still count after a tap.
  Play("click 840 260\nwait 2");
  EXPECT_EQ(clicks, 2);
}

// The pointer that is being handled goes in the middle of it: for the address sanitizer.
TEST_F(UiControls, AControlMayShutThePlayersOut) {
  Load(kButtons);
  InputModule& module = game.Get<InputModule>("Events");
  int clicks = 0;
  // Switches the module off while it is still handling the click. The loop switches it on again
  // and does the same with the other kind of pointer, so each script clicks once.
  game.Get<Button>("B").onClick.Add({&module, [&] { ++clicks, module.SetEnabled(false); }});
  for (const char* script : {"touch 840 260\nwait 2\nlift\nwait 2", "click 840 260\nwait 2"}) {
    module.SetEnabled(true);
    Play(script);
    EXPECT_FALSE(game.Get<Button>("B").IsHighlighted()) << script;
  }
  EXPECT_EQ(clicks, 2);
}

TEST_F(UiControls, WhoeverShutsThePlayersOutLeavesTheNextListenerUntouched) {
  Load(R"({ "name": "A", "components": { "Rectangle": { "position": [200, 100], "size": [200, 80] }, "Image": {},
      "ControlEvents": {}, "Button": {} } })");
  InputModule& module = game.Get<InputModule>("Events");
  ControlEvents& events = game.Get<ControlEvents>("A");
  // ControlEvents and Button are on the same object and hear the same event. When the first one
  // shuts the module, the button must not be left pressed or highlighted, as no release or leaving
  // would follow.
  for (WiredEvent<>* event : {&events.onPointerDown, &events.onPointerEnter}) {
    module.SetEnabled(true);
    event->Add({&module, [&] { module.SetEnabled(false); }});
    Play("touch 840 260\nwait 2\nlift\nwait 2");
    // Otherwise the listener of the first round would shut the module in the second as well.
    event->RemoveAll();
    EXPECT_FALSE(game.Get<Button>("A").IsPressed());
    EXPECT_FALSE(game.Get<Button>("A").IsHighlighted());
  }
}

TEST_F(UiControls, APressThatWasInterruptedClicksNothing) {
  Load(kButtons);
  InputModule& module = game.Get<InputModule>("Events");
  int clicks = 0;
  game.Get<Button>("B").onClick.Add({&module, [&] { ++clicks; }});
  // Two ways to interrupt: the whole module, or only its use of the pointer.
  const std::function<void(bool)> switches[] = {[&](bool on) { module.SetEnabled(on); },
                                                [&](bool on) { module.SetAllowsPointer(on); }};
  for (const auto& allow : switches) {
    // The press and the release are pushed apart, because the switching has to happen between
    // them. Device 0 is not the one that stands for touches, so this is a plain mouse.
    PushMouseButton(SDL_MOUSEBUTTONDOWN, 0);
    game.Step();
    allow(false);
    game.Step();
    EXPECT_FALSE(game.Get<Button>("B").IsPressed());
    allow(true);
    game.Step();
    // The release is over B again and the pointer is allowed again, but the press it belongs to
    // was given up.
    PushMouseButton(SDL_MOUSEBUTTONUP, 0);
    game.Step();
    EXPECT_EQ(clicks, 0);
  }
}

TEST_F(UiControls, AListIsMovedWithAndWithoutNotice) {
  Load(R"({ "name": "A", "components": { "Scroller": { "content": "Content" } },
            "children": [ { "name": "Content", "components": { "Rectangle": { "anchors": "top", "size": [100, 500] } } } ] })");
  Scroller& list = game.Get<Scroller>("A");
  std::vector<float> told;
  list.onValueChanged.Add({&list, [&](Vector2 position) { told.push_back(position.y); }});
  // The position changes, but told must stay empty even after the step; the single entry at the
  // end comes from SetVerticalPosition.
  list.SetNormalizedPositionWithoutNotice({0, 0.5f});
  game.Step();
  EXPECT_EQ(list.VerticalPosition(), 0.5f);
  list.SetVerticalPosition(0);
  game.Step();
  EXPECT_EQ(told, std::vector{0.0f});
}

TEST_F(UiControls, TheRayCasterOfAnInnerCanvasCounts) {
  Load(R"({ "name": "A", "components": { "Canvas": {}, "Image": {} } })");
  EXPECT_TRUE(UiSystem::Current().FindAt({640, 360}));
  // The scene names no RayCaster, so the Canvas brings it along. The outer canvas keeps its own
  // switched on, and still the image of the inner one can't be found.
  game.Get<RayCaster>("A").SetEnabled(false);
  EXPECT_FALSE(UiSystem::Current().FindAt({640, 360}));
}
