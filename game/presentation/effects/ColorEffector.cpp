/*
 * Feeds one colour into a SpriteRecolor: it attaches itself while enabled, and the recolour pulls
 * Value() again whenever OnValueChanged fires.
 */
#include "game/presentation/effects/ColorEffector.h"

#include "game/presentation/effects/SpriteRecolor.h"

namespace gearlock {

DESCRIBE(ColorEffector) { FIELDS(_propertyName, color, colorMultiplier, usingAlpha, blending, _targetRecolor); }

std::string ColorEffector::PropertyName() const {
  return _propertyName.empty() ? SpriteRecolor::kMainColor : _propertyName;
}

Color ColorEffector::Value() const {
  const Color value = color * colorMultiplier;
  // Without alpha the result is neutral for its blending, 1 in a product and 0 in a sum, so
  // opacity stays as it was.
  return usingAlpha ? value : value.WithAlpha(blending == ColorEffectorBlending::multiply ? 1 : 0);
}

void ColorEffector::OnEnabled() {
  if (_targetRecolor) _targetRecolor->AddColorEffector(this);
}

void ColorEffector::OnUpdate() {
  // An empty name makes SpriteRecolor refresh all its properties, not just the main colour.
  if (color != _prevColor || std::abs(colorMultiplier - _prevColorMultiplier) > 1e-5f) OnValueChanged(_propertyName);
  _prevColor = color;
  _prevColorMultiplier = colorMultiplier;
}

void ColorEffector::OnDisabled() {
  if (_targetRecolor) _targetRecolor->RemoveColorEffector(this);
}

}  // namespace gearlock
