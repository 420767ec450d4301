// Buttons and sticks on the screen that work a custom controller of content/input/Controls.json. Each has its own
// finger, and none takes the selection.
#pragma once
#include <optional>
#include <string>

#include "engine/ui/UiEvents.h"

namespace engine {

class Rectangle;

class OnScreenControl : public Component, public IControlListener {
  ENGINE_CLASS(OnScreenControl, Component)

 public:
  /// Whether that finger came down on a control, wherever it is now and whether or not the control still shows.
  static bool Holds(int finger);
  bool IsHeld() const { return _finger.has_value(); }

  void OnPointerDown(const PointerEvent& event) override;
  void OnPointerUp(const PointerEvent& event) override;

 protected:
  virtual void Press(const Vector2& screenPoint) {}
  virtual void Release() {}
  bool IsHeldBy(const PointerEvent& event) const { return _finger == event.pointer; }
  void Set(const std::string& element, float value) const;
  void OnLateUpdate() override;
  void OnDisabled() override;

 private:
  std::string controller = "Touch Controller";

  std::optional<int> _finger;
  static inline GameLocal<List<int>> _takenFingers;
};

class OnScreenButton : public OnScreenControl {
  ENGINE_CLASS(OnScreenButton, OnScreenControl)

 private:
  void Press(const Vector2& screenPoint) override;
  void Release() override;
  void OnUpdate() override;

  std::string element;
  WiredEvent<> whileHeld;  // every frame
  Ref<SceneObject> face;   // shrinks under the finger
};

/// Its own rectangle is where a thumb may come down; the base goes there, and the knob follows the thumb.
class OnScreenStick : public OnScreenControl, public IDragListener {
  ENGINE_CLASS(OnScreenStick, OnScreenControl)

 public:
  void OnDrag(const PointerEvent& event) override;

 private:
  void Press(const Vector2& screenPoint) override;
  void Release() override;
  void Tilt(const Vector2& way);

  std::string horizontalElement = "Stick X", verticalElement = "Stick Y";
  Ref<Rectangle> base, knob;  // a child, and that one's child
  float radius = 90;          // of the full tilt
  float deadZone = 0.2f;      // share of the radius

  Vector2 _restingPlace, _middle;
};

}  // namespace engine
