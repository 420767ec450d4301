#pragma once
#include "engine/ui/Rectangle.h"
#include "engine/ui/UiEvents.h"

namespace engine {

/// Moves content that is larger than its own rectangle, or than a child that serves as its window.
class Scroller : public Component, public IDragListener, public IScrollListener {
  ENGINE_CLASS(Scroller, Component)

 public:
  WiredEvent<Vector2> onValueChanged;  // the normalised position

  /// (0, 0) shows the lower left end, (1, 1) the upper right one.
  Vector2 NormalizedPosition() const;
  void SetNormalizedPosition(const Vector2& value);
  void SetNormalizedPositionWithoutNotice(const Vector2& value);
  void SetHorizontalPosition(float value) { SetNormalizedPosition({value, NormalizedPosition().y}); }
  float VerticalPosition() const { return NormalizedPosition().y; }
  void SetVerticalPosition(float value) { SetNormalizedPosition({NormalizedPosition().x, value}); }
  /// As far as it takes to see all of it; `seconds` 0 jumps.
  void ScrollTo(const Ref<SceneObject>& child, float seconds = 0);
  Ref<Rectangle> GetContent() const { return content; }
  Vector2 WindowSize() const { return Window().Size(); }

  void OnDragBegin(const PointerEvent& event) override;
  void OnDrag(const PointerEvent& event) override;
  void OnDragEnd(const PointerEvent& event) override;
  void OnScroll(const PointerEvent& event) override;

 protected:
  void OnDisabled() override;
  void OnLateUpdate() override;

 private:
  Rectangle& Window() const;
  Rect ContentRect() const;
  void MoveContent(const Vector2& shift);
  void ShowBar();

  Ref<Rectangle> content, window;
  Ref<Rectangle> bar;  // its anchors show the visible part of the height, or of the width
  bool isHorizontal = false, isVertical = true;
  float wheelStep = 80;
  bool followsSelection = true;  // keeps the selected control in view

  Vector2 _speed;  // after the finger has left
  bool _isDragging = false;
  Ref<SceneObject> _followed;
  Vector2 _goal;
  float _goalTime = 0;
  Vector2 _noticed{-1, -1};
};

}  // namespace engine
