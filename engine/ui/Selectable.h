#pragma once
#include "engine/math/Color.h"
#include "engine/object/Struct.h"
#include "engine/ui/Rectangle.h"
#include "engine/ui/UiEvents.h"

namespace engine {

class Graphic;
class Selectable;

/// How the selection moves on from a control.
ENGINE_ENUM(NavigationMode, None, Horizontal, Vertical, Automatic, Explicit);

struct ControlNavigation {
  NavigationMode mode = NavigationMode::Automatic;
  Ref<Selectable> up, down, left, right;  // for Explicit
  ENGINE_STRUCT(ControlNavigation, mode, up, down, left, right)
};

/// Colours that a control's graphic is multiplied with.
struct StateColors {
  Color normal{1, 1, 1}, highlighted{1, 1, 1}, pressed{0.8f, 0.8f, 0.8f}, selected{1, 1, 1},
      disabled{0.6f, 0.6f, 0.6f, 0.6f};
  float fadeTime = 0.08f;
  ENGINE_STRUCT(StateColors, normal, highlighted, pressed, selected, disabled, fadeTime)
};

/// Base of all that the player can select, by pointer, keyboard or gamepad.
class Selectable : public Component, public IControlListener {
  ENGINE_CLASS(Selectable, Component)

 public:
  ControlNavigation navigation;
  StateColors colors;

  /// The own flag, and what the groups above allow as well.
  bool IsInteractableSelf() const { return interactable; }
  bool IsInteractable() const;
  void SetInteractable(bool value);
  ControlNavigation GetNavigation() const { return navigation; }
  void SetNavigation(const ControlNavigation& value) { navigation = value; }

  /// In the current event system, unless that is busy with another selection.
  virtual void Select();
  bool IsSelected() const;
  bool IsPressed() const { return _isPressed; }
  bool IsHighlighted() const { return _isPointerInside; }

  // Where the selection goes from here; none keeps it.
  virtual Ref<Selectable> FindSelectableOnUp();
  virtual Ref<Selectable> FindSelectableOnDown();
  virtual Ref<Selectable> FindSelectableOnLeft();
  virtual Ref<Selectable> FindSelectableOnRight();
  /// The nearest one in a direction of the screen.
  Ref<Selectable> FindSelectable(const Vector2& direction) const;

  void OnSelect(const UiEvent& event) override;
  void OnDeselect(const UiEvent& event) override;
  void OnPointerEnter(const PointerEvent& event) override;
  void OnPointerExit(const PointerEvent& event) override;
  /// Selects the control.
  void OnPointerDown(const PointerEvent& event) override;
  void OnPointerUp(const PointerEvent& event) override;
  void OnMove(const MoveEvent& event) override;

 protected:
  void OnWake() override;
  void OnEnabled() override;
  void OnDisabled() override;

  Rectangle& GetRectangle() const { return *Rectangle::Of(GetObject()); }

  bool interactable = true;
  Ref<Graphic> graphic;             // its colour shows the state; the own image, when content names none
  Ref<SceneObject> selectionFrame;  // shown while this is selected

 private:
  friend class UiSystem;
  void ShowState(float seconds);

  bool _isPointerInside = false, _isPressed = false;
  Color _shown = Color::White();
  bool _hasShown = false, _looksOpen = true;
};

}  // namespace engine
