#pragma once
#include "engine/math/Color.h"
#include "game/core/Core.h"

namespace gearlock {

class SpriteRecolor;

ENGINE_ENUM(ColorEffectorBlending, multiply, additive);

/// Tints the sprites of a SpriteRecolor while it is enabled. Animations may change its colour and multiplier.
class ColorEffector : public Component {
  ENGINE_CLASS(ColorEffector, Component)

 public:
  /// Before it is enabled.
  void SetTarget(const Ref<SpriteRecolor>& target) { _targetRecolor = target; }
  std::string PropertyName() const;
  Color Value() const;

  Color color;
  float colorMultiplier = 1;
  bool usingAlpha = false;
  ColorEffectorBlending blending = ColorEffectorBlending::multiply;
  /// Hears the property's name as content gives it.
  Chain<void(const std::string&)> OnValueChanged;

 private:
  void OnEnabled() override;
  void OnUpdate() override;
  void OnDisabled() override;

  std::string _propertyName;  // empty for the main colour
  Ref<SpriteRecolor> _targetRecolor;

  Color _prevColor;
  float _prevColorMultiplier = 0;
};

}  // namespace gearlock
