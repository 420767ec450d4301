#pragma once
#include "engine/tween/Tween.h"
#include "game/core/Core.h"

namespace engine {
class Image;
}  // namespace engine

namespace gearlock {

class IntVariable;

struct ColorRange {
  Vector2 RangePercentage;  // least and greatest share, both included
  engine::Color Color;
  ENGINE_STRUCT(ColorRange, RangePercentage, Color)
};

/// Colours the image beside it.
class UIColorChange : public Component {
  ENGINE_CLASS(UIColorChange, Component)

 public:
  virtual Color GetColor() const { return Color::White(); }

 protected:
  void OnEnabled() override;

  List<ColorRange> _range;
};

/// By one variable's share of another: the first range that holds it gives the colour.
class UIColorChangeInt : public UIColorChange {
  ENGINE_CLASS(UIColorChangeInt, UIColorChange)

 public:
  Color GetColor() const override;
  void DetectChangeValue();

 private:
  void OnEnabled() override;

  Ref<IntVariable> _currentValue, _maxValue;

  bool _initialized = false;
  Tween _tween;
};

}  // namespace gearlock
