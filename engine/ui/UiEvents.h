#pragma once
#include "engine/math/Vector.h"
#include "engine/object/Enum.h"
#include "engine/object/WiredEvent.h"
#include "engine/scene/Component.h"

namespace engine {

class EventSystem;

/// What happens on a screen, as listeners get it.
struct UiEvent {
  Ref<EventSystem> system;
  Ref<SceneObject> target;
};

ENGINE_ENUM(PointerButton, Left, Right, Middle);

/// By mouse or finger. Places are in screen pixels from the lower left.
struct PointerEvent : UiEvent {
  int pointer = -1;  // a finger's id; -1 for the mouse
  PointerButton button = PointerButton::Left;
  Vector2 position, delta, pressPosition;
  Vector2 scroll;            // notches of the wheel
  Ref<SceneObject> pressed;  // what the button went down on
  bool isDragging = false;
};

ENGINE_ENUM(MoveDirection, None, Left, Up, Right, Down);

struct MoveEvent : UiEvent {
  MoveDirection direction = MoveDirection::None;
};

/// Any component beside a control, or alone on an image, can listen in. A press goes to the nearest object upwards
/// that has a listener; entering and leaving reach all of them.
class IControlListener {
 public:
  virtual ~IControlListener() = default;
  virtual void OnSelect(const UiEvent& event) {}
  virtual void OnDeselect(const UiEvent& event) {}
  virtual void OnPointerEnter(const PointerEvent& event) {}
  virtual void OnPointerExit(const PointerEvent& event) {}
  virtual void OnPointerDown(const PointerEvent& event) {}
  virtual void OnPointerUp(const PointerEvent& event) {}
  virtual void OnPointerClick(const PointerEvent& event) {}
  // These reach the selected object alone. The first two tell whether the press is used: then nobody else gets it.
  virtual bool OnSubmit(const UiEvent& event) { return false; }
  virtual bool OnCancel(const UiEvent& event) { return false; }
  virtual void OnMove(const MoveEvent& event) {}
};

/// Takes a pointer that moves while it is pressed, also from controls further down.
class IDragListener {
 public:
  virtual ~IDragListener() = default;
  virtual void OnDragBegin(const PointerEvent& event) {}
  virtual void OnDrag(const PointerEvent& event) = 0;
  virtual void OnDragEnd(const PointerEvent& event) {}
};

/// Takes the mouse wheel.
class IScrollListener {
 public:
  virtual ~IScrollListener() = default;
  virtual void OnScroll(const PointerEvent& event) = 0;
};

/// Hands the notices of the control beside it to whatever content wires, or code adds.
class ControlEvents : public Component, public IControlListener {
  ENGINE_CLASS(ControlEvents, Component)

 public:
  WiredEvent<> onSelect, onDeselect, onPointerEnter, onPointerExit, onPointerDown, onPointerUp, onPointerClick,
      onSubmit, onCancel;

  void OnSelect(const UiEvent&) override { onSelect.Invoke(); }
  void OnDeselect(const UiEvent&) override { onDeselect.Invoke(); }
  void OnPointerEnter(const PointerEvent&) override { onPointerEnter.Invoke(); }
  void OnPointerExit(const PointerEvent&) override { onPointerExit.Invoke(); }
  void OnPointerDown(const PointerEvent&) override { onPointerDown.Invoke(); }
  void OnPointerUp(const PointerEvent&) override { onPointerUp.Invoke(); }
  void OnPointerClick(const PointerEvent&) override { onPointerClick.Invoke(); }
  bool OnSubmit(const UiEvent&) override { return Answer(onSubmit); }
  bool OnCancel(const UiEvent&) override { return Answer(onCancel); }

 private:
  /// Code that only looks on, unlike what is wired, leaves the press to others.
  static bool Answer(WiredEvent<>& event) {
    const bool isUsed = event.Wired().Count() > 0;
    event.Invoke();
    return isUsed;
  }
};

}  // namespace engine
