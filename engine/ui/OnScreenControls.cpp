/*
 * Turns fingers on the screen into element values of custom controllers. A pointer that comes down
 * enters a list shared by the controls; if the control is idle, it also becomes its own finger and
 * calls Press. Lifting that finger or disabling the control calls Release, which sets the elements
 * back to zero.
 */
#include "engine/ui/OnScreenControls.h"

#include "engine/input/Input.h"
#include "engine/object/Describe.h"
#include "engine/ui/Rectangle.h"

namespace engine {

DESCRIBE(OnScreenControl) {
  FIELDS(controller);
  REQUIRES(Rectangle);
}

bool OnScreenControl::Holds(int finger) { return _takenFingers->Contains(finger); }

void OnScreenControl::OnLateUpdate() {
  const List<Touch>& touches = Input::Current().Touches();
  // A finger stays listed until its touch ends or vanishes, even if its control let go earlier.
  _takenFingers->RemoveWhere([&](int finger) {
    return !touches.Any(
        [&](const Touch& touch) { return touch.fingerId == finger && touch.phase != TouchPhase::Ended; });
  });
}

void OnScreenControl::OnPointerDown(const PointerEvent& event) {
  // Listed before the check, so that a second finger on a busy control counts in Holds too.
  _takenFingers->Add(event.pointer);
  if (_finger) return;
  _finger = event.pointer;
  Press(event.position);
}

void OnScreenControl::OnPointerUp(const PointerEvent& event) {
  if (!IsHeldBy(event)) return;
  _finger.reset();
  Release();
}

void OnScreenControl::OnDisabled() {
  if (std::exchange(_finger, std::nullopt)) Release();
}

void OnScreenControl::Set(const std::string& element, float value) const {
  for (Controller* custom : Input::Current().Controllers(ControllerType::Custom))
    if (custom->Name() == controller) custom->SetElement(custom->FindElement(element), value);
}

DESCRIBE(OnScreenButton) { FIELDS(element, whileHeld, face); }

void OnScreenButton::Press(const Vector2&) {
  Set(element, 1);
  if (face) face->SetLocalScale(Vector3::One() * 0.85f);
}

void OnScreenButton::Release() {
  Set(element, 0);
  if (face) face->SetLocalScale(Vector3::One());
}

void OnScreenButton::OnUpdate() {
  if (IsHeld()) whileHeld.Invoke();
}

DESCRIBE(OnScreenStick) {
  FIELDS(horizontalElement, verticalElement, base, knob, radius, deadZone);
  REQUIRED(base, knob);
}

void OnScreenStick::Press(const Vector2& screenPoint) {
  _restingPlace = base->AnchoredPosition();
  _middle = Find<Rectangle>()->ScreenToLocal(screenPoint);
  // ScreenToLocal measures from the base's pivot, so adding its result brings that pivot under the
  // thumb.
  base->SetAnchoredPosition(_restingPlace + base->ScreenToLocal(screenPoint));
}

void OnScreenStick::OnDrag(const PointerEvent& event) {
  if (!IsHeldBy(event)) return;
  // With a radius of 90, a way of 45 gives 0.5, while 180 gives 2 and is cut to length 1.
  const Vector2 way = (Find<Rectangle>()->ScreenToLocal(event.position) - _middle) / radius;
  Tilt(way.Length() > 1 ? way.Normalized() : way);
}

void OnScreenStick::Release() {
  Tilt({});
  if (base) base->SetAnchoredPosition(_restingPlace);
}

void OnScreenStick::Tilt(const Vector2& way) {
  if (knob) knob->SetAnchoredPosition(way * radius);
  // The knob shows even a small tilt, but the controller gets zero below the dead zone. From there
  // on the value passes unscaled.
  const Vector2 value = way.Length() < deadZone ? Vector2() : way;
  Set(horizontalElement, value.x);
  Set(verticalElement, value.y);
}

}  // namespace engine
