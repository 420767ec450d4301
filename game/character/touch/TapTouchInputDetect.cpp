/*
 * Looks at the touches each frame and raises its event when the first in the list has just begun,
 * provided detection is on.
 */
#include "game/character/touch/TapTouchInputDetect.h"

#include "engine/input/Input.h"

namespace gearlock {

DESCRIBE(TapTouchInputDetect) {
  FIELDS(_detectInput, onTapEvent);
  OPERATIONS(SetDetectInput);
}

void TapTouchInputDetect::SetDetectInput(bool detect) {
  // Switching on and then off within the wait leaves it on, as the first call stands.
  if (!_detectInputCorout.IsRunning()) _detectInputCorout = StartRoutine(SetLater(detect));
}

Routine TapTouchInputDetect::SetLater(bool detect) {
  co_await Frames(2);
  _detectInput = detect;
}

void TapTouchInputDetect::OnUpdate() {
  const List<Touch>& touches = Input::Current().Touches();
  if (_detectInput && !touches.IsEmpty() && touches.First().phase == TouchPhase::Began) onTapEvent.Invoke();
}

}  // namespace gearlock
