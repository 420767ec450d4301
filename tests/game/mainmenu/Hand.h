/*
 * Lets a test work the menus in the same words with a gamepad, a mouse or a finger. Use and Select
 * take a control, found by label or name, and either walk the selection to it with the direction
 * pad or tap its middle. Press and Tap do the actual input and then let the game run for a pause,
 * so that the screen has settled before the next step. Whether _pad is set decides between the two
 * ways.
 */
#pragma once
#include <gtest/gtest.h>

#include "engine/input/VirtualGamepad.h"
#include "engine/render/RenderSystem.h"
#include "engine/ui/Button.h"
#include "engine/ui/EventSystem.h"
#include "engine/ui/Label.h"
#include "game/data/registry/CutsceneExtension.h"
#include "game/rewards/gains/TankPartGainView.h"
#include "tests/support/TestGame.h"

namespace gearlock {

/// Works the screens with one device, and expects a selected control before each step.
class Hand {
 public:
  enum Device { Gamepad, Mouse, Finger };

  Hand(TestGame& game, Device device) : _game(game), _device(device) {
    if (device == Gamepad) _pad.emplace();
    _game.Step(kPause);
  }

  /// The button with this label, or else the object of this name.
  void Use(const std::string& name) { Use(Find(name)); }
  void Use(SceneObject& control) {
    // For a pointer this already clicks the control, so only the gamepad needs a button press
    // after it.
    Select(control);
    if (_pad) Press("a");
  }
  /// A pointer can't do that without clicking it.
  void Select(SceneObject& control) {
    ExpectSelection();
    if (!_pad) return Tap(MiddleOf(control));
    // Walks along the longer axis first and tries the other one if the selection didn't move. For
    // a control 30 to the right and 80 below, that is dpdown, then dpright. The limit of 12 ends a
    // walk in circles.
    for (int step = 0; step < 12 && Selected() && Selected() != &control; ++step) {
      const Ref<SceneObject> from = Selected();
      const Vector2 way = MiddleOf(control) - MiddleOf(*from);
      const char *across = way.x > 0 ? "dpright" : "dpleft", *along = way.y > 0 ? "dpup" : "dpdown";
      if (std::abs(way.x) < std::abs(way.y)) std::swap(across, along);
      Press(across);
      if (Selected() == from) Press(along);
    }
    EXPECT_TRUE(Selected() == &control) << "no way to " << control.Name();
  }
  /// What gamepads do with a direction, and pointers with an arrow on the screen.
  void Push(const char* direction, const std::string& arrow) { _pad ? Press(direction) : Tap(MiddleOf(Find(arrow))); }
  void Back() { Push("b", "Back"); }
  /// Through cutscenes and gifts; false when there are none.
  bool Listen() {
    const auto isShown = [] {
      return CutsceneExtension::IsCutscenePlaying() || SceneManager::FindFirst<TankPartGainView>();
    };
    const bool wasShown = isShown();
    // Asks again before each press, so no press reaches the screen behind once the last line is
    // gone.
    for (int line = 0; line < 30 && isShown(); ++line) _pad ? Press("a") : Tap({100, 200});
    EXPECT_FALSE(isShown());
    return wasShown;
  }

 private:
  static constexpr int kPause = 50;  // frames

  static Ref<SceneObject> Selected() { return EventSystem::Current()->Selected(); }
  static void ExpectSelection() { EXPECT_TRUE(Selected() && Selected()->IsActiveInHierarchy()); }
  static Vector2 MiddleOf(const SceneObject& control) {
    const Ref<Rectangle> area = control.Find<Rectangle>();
    return area->LocalToScreen(area->LocalRect().Center());
  }
  static SceneObject& Find(const std::string& name) {
    // Labels go first, and only those inside a button count, so plain text with the same words is
    // passed over.
    for (const Ref<Label>& label : SceneManager::FindAll<Label>())
      if (label->GetText() == name && label->FindAbove<Button>()) return label->FindAbove<Button>()->GetObject();
    const Ref<SceneObject> object = SceneManager::FindByName(name);
    if (!object) throw std::runtime_error("nothing is named " + name);
    return *object;
  }

  void Press(const char* button) {
    // Held for 2 frames, then released for the whole pause.
    for (const bool isDown : {true, false}) {
      _pad->SetButton(button, isDown);
      _game.Step(isDown ? 2 : kPause);
    }
  }
  void Tap(Vector2 point) {
    const char* steps = _device == Mouse ? "move {0} {1}\nwait 2\nclick {0} {1}" : "touch {0} {1}\nwait 3\nlift";
    // Screen points count y from the bottom, while the script counts from the top: 200 on a screen
    // 1080 high becomes 880.
    _game.Play(fmt::format(fmt::runtime(steps), RoundToInt(point.x),
                           RoundToInt(RenderSystem::Current().ScreenSize().y - point.y)),
               kPause);
  }

  TestGame& _game;
  Device _device;
  std::optional<VirtualGamepad> _pad;
};

}  // namespace gearlock
