#pragma once
#include "game/core/Core.h"

namespace gearlock {

/// Reports how far the first finger has moved along one axis: screen pixels, positive to the right or up.
class SwipeTouchInputDetect : public Component {
  ENGINE_CLASS(SwipeTouchInputDetect, Component)

 public:
  ENGINE_INNER_ENUM(Direction, Horizontal, Vertical);

  void RegisterSwipeAction(Callback<void(float)> action) { onSwipeEvent += std::move(action); }
  void UnregisterSwipeAction(const Callback<void(float)>& action) { onSwipeEvent -= action; }
  void SetDetectInput(bool detect) { _detectInput = detect; }
  float GetAxis(const Vector2& position) const;

 private:
  void OnUpdate() override;

  bool _detectInput = true;
  bool _isHoldable = false;  // reports every such distance, not once a touch
  Direction direction = Direction::Horizontal;
  float minSwipeDistance = 50;  // in units of its canvas; a tap is no swipe
  WiredEvent<float> onSwipeEvent;

  Vector2 _startPosition;
  bool _mayReport = false;  // this touch began while it was looking, and has not been reported
};

}  // namespace gearlock
