#include "game/core/input/SwipeTouchInputDetect.h"

#include "engine/input/Input.h"
#include "engine/object/Describe.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Rectangle.h"

namespace gearlock {

DESCRIBE(SwipeTouchInputDetect) {
  FIELDS(_detectInput, _isHoldable, direction, minSwipeDistance, onSwipeEvent);
  OPERATIONS(SetDetectInput);
}

void SwipeTouchInputDetect::OnUpdate() {
  const List<Touch>& touches = Input::Current().Touches();
  if (touches.IsEmpty() || (!_detectInput && !_isHoldable)) {
    _mayReport = false;
    return;
  }
  const Touch& touch = touches.First();
  if (touch.phase == TouchPhase::Began) {
    _startPosition = touch.position;
    _mayReport = true;
  }
  if (!_detectInput || touch.phase != TouchPhase::Moved) return;
  const Ref<Rectangle> area = Find<Rectangle>();
  const float step = minSwipeDistance * (area && area->GetCanvas() ? area->GetCanvas()->Root()->ScaleFactor() : 1);
  while (_mayReport && std::abs(GetAxis(touch.position)) >= step) {
    const float distance = GetAxis(touch.position);
    // The next step is measured from this one, so that a finger that turns back takes it back.
    (direction == Direction::Horizontal ? _startPosition.x : _startPosition.y) += std::copysign(step, distance);
    _mayReport = _isHoldable;
    onSwipeEvent.Invoke(distance);
  }
}

float SwipeTouchInputDetect::GetAxis(const Vector2& position) const {
  return direction == Direction::Horizontal ? position.x - _startPosition.x : position.y - _startPosition.y;
}

}  // namespace gearlock
