/*
 * Holds a number between two bounds and shows it through the anchors of the fill and the handle.
 * Presses and drags become a share of the track, moves become steps, and both go through SetValue,
 * which bounds the number, shows it and reports a change.
 */
#include "engine/ui/Slider.h"

#include "engine/object/Describe.h"

namespace engine {

DESCRIBE(Slider) {
  FIELDS(min, max, value, step, isWhole, isVertical, fill, handle, onValueChanged);
  OPERATIONS(SetValue, SetValueWithoutNotice);
}

void Slider::OnEnabled() {
  Super::OnEnabled();
  // Brings a value from content within its bounds and places the parts, without telling listeners.
  SetValueWithoutNotice(value);
}

float Slider::Share() const { return InverseLerp(min, max, value); }
float Slider::Bound(float wanted) const {
  if (isWhole) wanted = RoundHalfEven(wanted);
  // Only NaN differs from itself; it becomes the minimum.
  return wanted != wanted ? min : Clamp(wanted, min, max);
}
void Slider::SetRange(float newMin, float newMax) {
  min = newMin;
  max = newMax;
  SetValue(value);
}
void Slider::SetValueWithoutNotice(float newValue) {
  value = Bound(newValue);
  Show();
}
void Slider::SetValue(float newValue) {
  const float before = value;
  SetValueWithoutNotice(newValue);
  // Compared after bounding, so dragging on beyond an end reports nothing.
  if (value != before) onValueChanged.Invoke(value);
}

void Slider::Show() {
  const float share = Share();
  if (fill) fill->SetAnchors({0, 0}, isVertical ? Vector2(1, share) : Vector2(share, 1));
  if (!handle) return;
  // Only the slider's own axis is set; the handle keeps its anchors on the other one.
  if (isVertical)
    handle->SetAnchors({handle->AnchorMin().x, share}, {handle->AnchorMax().x, share});
  else
    handle->SetAnchors({share, handle->AnchorMin().y}, {share, handle->AnchorMax().y});
}

void Slider::OnPointerDown(const PointerEvent& event) {
  Super::OnPointerDown(event);
  Follow(event);
}
void Slider::OnDrag(const PointerEvent& event) { Follow(event); }
void Slider::Follow(const PointerEvent& event) {
  if (event.button != PointerButton::Left || !IsInteractable()) return;
  // The track is the parent of the handle, or of the fill without a handle, or else the slider's
  // own rectangle.
  const Rectangle* part = handle ? handle.Get() : fill.Get();
  const Rectangle* track = part ? part->Parent() : nullptr;
  if (!track) track = &GetRectangle();
  const Rect rect = track->LocalRect();
  const Vector2 point = track->ScreenToLocal(event.position);
  const float share = isVertical ? InverseLerp(rect.y, rect.y + rect.height, point.y)
                                 : InverseLerp(rect.x, rect.x + rect.width, point.x);
  SetValue(Lerp(min, max, share));
}

void Slider::OnMove(const MoveEvent& event) {
  const MoveDirection less = isVertical ? MoveDirection::Down : MoveDirection::Left;
  const MoveDirection more = isVertical ? MoveDirection::Up : MoveDirection::Right;
  // A neighbour that content names on this axis goes first.
  const bool isAlong = event.direction == less || event.direction == more;
  const Ref<Selectable>& named = isVertical ? (event.direction == less ? navigation.down : navigation.up)
                                            : (event.direction == less ? navigation.left : navigation.right);
  if (!isAlong || !IsInteractable() || (navigation.mode == NavigationMode::Explicit && named))
    return Super::OnMove(event);
  // Without a step, a range of 0 to 30 moves by 3. For whole numbers, 0 to 4 gives 0.4, which
  // rounds to 0 and is raised to 1, since the value would otherwise never move.
  const float pace = step > 0 ? step : isWhole ? std::max(1.0f, std::round((max - min) / 10)) : (max - min) / 10;
  SetValue(value + (event.direction == more ? pace : -pace));
}

}  // namespace engine
