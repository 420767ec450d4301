/*
 * Shifts a content rectangle behind a window, by drag, wheel, call or change of selection. All
 * these ways end in MoveContent, which keeps the content within its limits and writes its anchored
 * position. Dragging leaves a speed and ScrollTo a remaining goal; OnLateUpdate carries them on
 * from frame to frame, then updates the bar and reports a changed position.
 */
#include "engine/ui/Scroller.h"

#include "engine/object/Describe.h"
#include "engine/scene/Time.h"
#include "engine/ui/EventSystem.h"
#include "engine/ui/UiSystem.h"

namespace engine {

DESCRIBE(Scroller) {
  FIELDS(content, window, bar, isHorizontal, isVertical, wheelStep, followsSelection, onValueChanged);
  OPERATIONS(SetNormalizedPosition, SetNormalizedPositionWithoutNotice, SetHorizontalPosition, SetVerticalPosition);
  REQUIRES(Rectangle);
}

Rectangle& Scroller::Window() const { return window ? *window : *Rectangle::Of(GetObject()); }

/// The content in the window's own coordinates.
Rect Scroller::ContentRect() const {
  const Rect rect = content->LocalRect();
  // Adding the position is enough only while the content is a direct child of the window and
  // neither turned nor scaled.
  const Vector3 at = content->GetObject().LocalPosition();
  return {rect.x + at.x, rect.y + at.y, rect.width, rect.height};
}

Vector2 Scroller::NormalizedPosition() const {
  if (!content) return {0, 1};
  const Rect view = Window().LocalRect(), inside = ContentRect();
  const auto share = [](float low, float contentLow, float room, float whenAllShows) {
    // The room is what the content has beyond the window. With the window's low edge at 0, the
    // content's at -100 and a room of 400, the share is 0.25. Without room a fixed share stands
    // in, which also avoids a division by zero.
    return room > 0.01f ? Clamp01((low - contentLow) / room) : whenAllShows;
  };
  return {share(view.x, inside.x, inside.width - view.width, 0),
          share(view.y, inside.y, inside.height - view.height, 1)};
}

void Scroller::SetNormalizedPosition(const Vector2& value) {
  if (!content) return;
  UiSystem::Current().LayOut(*content, false);  // it may have grown in this frame
  const Rect view = Window().LocalRect(), inside = ContentRect();
  const auto low = [](float viewLow, float room, float share) {
    return viewLow - std::max(0.0f, room) * Clamp01(share);
  };
  // A glide or a timed scroll still under way would carry the content off the new position.
  _speed = {};
  _goalTime = 0;
  MoveContent(
      Vector2(low(view.x, inside.width - view.width, value.x), low(view.y, inside.height - view.height, value.y)) -
      inside.Min());
}

void Scroller::SetNormalizedPositionWithoutNotice(const Vector2& value) {
  SetNormalizedPosition(value);
  // OnLateUpdate compares with this and so finds nothing to report.
  _noticed = NormalizedPosition();
}

/// Never leaves a gap at an end; content that is smaller than the window stays at the upper left.
void Scroller::MoveContent(const Vector2& shift) {
  const Rect view = Window().LocalRect(), inside = ContentRect();
  Vector2 to = inside.Min() + shift;
  // Content 300 wide in a window from 0 to 100 may have its left edge between -200 and 0, so it
  // covers the window at both ends.
  to.x = inside.width <= view.width ? view.x : Clamp(to.x, view.x + view.width - inside.width, view.x);
  to.y = inside.height <= view.height ? view.y + view.height - inside.height
                                      : Clamp(to.y, view.y + view.height - inside.height, view.y);
  Vector2 way = to - inside.Min();
  if (!isHorizontal) way.x = 0;
  if (!isVertical) way.y = 0;
  if (way != Vector2()) content->SetAnchoredPosition(content->AnchoredPosition() + way);
}

void Scroller::ScrollTo(const Ref<SceneObject>& child, float seconds) {
  const Rectangle* rectangle = child ? Rectangle::Of(*child) : nullptr;
  if (!rectangle || !content) return;
  UiSystem::Current().LayOut(*content, false);
  const Rect view = Window().LocalRect(), rect = rectangle->LocalRect();
  // The child may lie at any depth below the content, so its corners go through world space into
  // the window's.
  const Matrix4 toWindow = Window().GetObject().WorldToLocal() * child->LocalToWorld();
  const Vector3 low = toWindow.TransformPoint(rect.Min()), high = toWindow.TransformPoint(rect.Max());
  const auto way = [](float low, float high, float viewLow, float viewHigh) {
    // Just enough to bring an edge in; if both stick out, the low one is aligned.
    return low < viewLow ? viewLow - low : high > viewHigh ? viewHigh - high : 0;
  };
  constexpr float kFrame = 12;  // the frame of a selected control sticks out
  const Vector2 shift(way(low.x, high.x, view.x, view.x + view.width),
                      way(low.y - kFrame, high.y + kFrame, view.y, view.y + view.height));
  _speed = {};
  _goalTime = seconds;
  _goal = shift;
  if (seconds <= 0) MoveContent(shift);
}

void Scroller::OnDragBegin(const PointerEvent&) {
  _isDragging = true;
  _goalTime = 0;
}
void Scroller::OnDrag(const PointerEvent& event) {
  if (!content) return;
  const Vector2 way = Window().ScreenToLocal(event.position) - Window().ScreenToLocal(event.position - event.delta);
  MoveContent(way);
  const float seconds = std::max(0.001f, Time::UnscaledDelta());
  _speed = Lerp(_speed, way / seconds, 0.5f);
}
void Scroller::OnDragEnd(const PointerEvent&) { _isDragging = false; }
void Scroller::OnScroll(const PointerEvent& event) {
  if (!content) return;
  _speed = {};
  MoveContent(isVertical ? Vector2(0, -event.scroll.y * wheelStep) : Vector2(event.scroll.y * wheelStep, 0));
}

/// Nobody tells it any more that the finger has left.
void Scroller::OnDisabled() {
  _isDragging = false;
  _speed = {};
  _goalTime = 0;
  _followed = {};
}

void Scroller::OnLateUpdate() {
  if (!content) return;
  const float seconds = Time::UnscaledDelta();
  if (followsSelection && !_isDragging) {
    const Ref<EventSystem> system = EventSystem::Current();
    const Ref<SceneObject> selected = system ? system->Selected() : Ref<SceneObject>();
    if (!selected.IsSameAs(_followed)) {
      // Noted even if it isn't below the content. Each new selection is scrolled to once, and the
      // player can scroll away from it afterwards.
      _followed = selected;
      if (selected && selected->IsBelow(content->GetObject())) ScrollTo(selected, 0.12f);
    }
  }
  if (_goalTime > 0) {
    // With 0.12 seconds left, a frame of 0.03 moves a quarter of the goal and the next one a third
    // of the rest, which is the same distance. The last frame takes all that remains.
    const Vector2 part = _goal * std::min(1.0f, seconds / _goalTime);
    _goal = _goal - part;
    _goalTime -= seconds;
    MoveContent(part);
  } else if (!_isDragging && _speed.LengthSquared() > 100) {
    MoveContent(_speed * seconds);
    // Leaves 5 percent of the speed after a second, whatever the frame rate; at 10 units a second
    // or less the glide ends.
    _speed = _speed * std::pow(0.05f, seconds);
  }
  ShowBar();
  const Vector2 now = NormalizedPosition();
  if (now == _noticed) return;
  // Positions lie in 0 to 1, so the -1 it starts with marks the first frame, which is noted but
  // not reported.
  const bool isFirst = _noticed.x < 0;
  _noticed = now;
  if (!isFirst) onValueChanged.Invoke(now);
}

void Scroller::ShowBar() {
  if (!bar) return;
  const Rect view = Window().LocalRect(), inside = ContentRect();
  const Vector2 at = NormalizedPosition();
  const float whole = isVertical ? inside.height : inside.width, part = isVertical ? view.height : view.width;
  const float length = whole > 0 ? Clamp01(part / whole) : 1;
  bar->GetObject().SetActive(length < 0.999f);
  const float low = (isVertical ? at.y : at.x) * (1 - length);
  const Vector2 min = isVertical ? Vector2(0, low) : Vector2(low, 0),
                max = isVertical ? Vector2(1, low + length) : Vector2(low + length, 1);
  if (bar->AnchorMin() != min || bar->AnchorMax() != max) bar->SetAnchors(min, max);
}

}  // namespace engine
