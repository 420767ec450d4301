/*
 * Colours an image on enabling, and in UIColorChangeInt again whenever the watched value changes.
 * GetColor is the virtual step that picks the colour; DetectChangeValue fades to it.
 */
#include "game/presentation/widgets/UIColorChange.h"

#include "engine/object/Describe.h"
#include "engine/ui/Image.h"
#include "game/core/observable/Variables.h"

namespace gearlock {

DESCRIBE(UIColorChange) { FIELDS(_range); }

void UIColorChange::OnEnabled() {
  if (const Ref<Image> image = Find<Image>()) image->SetColor(GetColor());
}

DESCRIBE(UIColorChangeInt) {
  FIELDS(_currentValue, _maxValue);
  OPERATIONS(DetectChangeValue);
}

void UIColorChangeInt::OnEnabled() {
  UIColorChange::OnEnabled();
  // Subscribes once, however often the object is enabled. While no variable is set, the flag stays
  // false and a later enabling tries again.
  if (_currentValue && !std::exchange(_initialized, true))
    _currentValue->SetOnValueChange({this, &Self::DetectChangeValue});
}

Color UIColorChangeInt::GetColor() const {
  const bool hasShare = _currentValue && _maxValue && _maxValue->Value() != 0;
  // The cast keeps the fraction: 3 of 4 gives 0.75, where whole numbers would give 0.
  const float share = hasShare ? static_cast<float>(_currentValue->Value()) / _maxValue->Value() : 0;
  // A share on the border of two ranges takes the earlier one's colour.
  for (const ColorRange& range : _range)
    if (range.RangePercentage.x <= share && share <= range.RangePercentage.y) return range.Color;
  // A share outside all ranges makes the image transparent.
  return Color::Clear();
}

void UIColorChangeInt::DetectChangeValue() {
  const Ref<Image> image = Find<Image>();
  const Color target = GetColor();
  _tween.Kill();  // also when the colour is right: it may be about to leave
  if (image->GetColor() == target) return;
  // An inactive object gets its colour at once instead of a fade.
  if (GetObject().IsActiveInHierarchy())
    _tween = Tween::Color(image, target, 0.5f);
  else
    image->SetColor(target);
}

}  // namespace gearlock
