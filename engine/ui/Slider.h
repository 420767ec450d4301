#pragma once
#include "engine/ui/Selectable.h"

namespace engine {

/// A number within bounds, by dragging or by moving to the sides.
class Slider : public Selectable, public IDragListener {
  ENGINE_CLASS(Slider, Selectable)

 public:
  WiredEvent<float> onValueChanged;

  float Value() const { return value; }
  void SetValue(float newValue);
  void SetValueWithoutNotice(float newValue);
  float Min() const { return min; }
  float Max() const { return max; }
  void SetRange(float newMin, float newMax);
  /// 0..1 between the bounds.
  float Share() const;

  void OnPointerDown(const PointerEvent& event) override;
  void OnDrag(const PointerEvent& event) override;
  void OnMove(const MoveEvent& event) override;

 protected:
  void OnEnabled() override;

 private:
  float Bound(float value) const;
  void Show();
  void Follow(const PointerEvent& event);

  float min = 0, max = 1, value = 0;
  float step = 0;  // of one move; 0: a tenth of the range
  bool isWhole = false;
  bool isVertical = false;
  Ref<Rectangle> fill;    // its anchors reach up to the value
  Ref<Rectangle> handle;  // its anchors stand on the value; both inside the track
};

}  // namespace engine
