/*
 * Shows a row of dots with one highlighted. Init has to run first, as it makes the dots and sets
 * the count that MoveTo checks against; both end in Draw, which jumps or animates.
 */
#include "game/presentation/widgets/UIIndentation.h"

#include "engine/object/Describe.h"
#include "engine/tween/Tween.h"
#include "engine/ui/Image.h"

namespace gearlock {

DESCRIBE(UIIndentation) {
  FIELDS(_template, _selectedScaleSize, _unselectedSize, _selectedColor, _unselectedColor, _transformationDuration);
  REQUIRED(_template);
  OPERATIONS(Init, MoveTo);
}

// Dots are reused and not destroyed: five pages followed by three leave five dots, two of them
// inactive.
void UIIndentation::Init(int count, int selected) {
  while (_cratedIndent.Count() < count) _cratedIndent.Add(Copy(_template, {.parent = _template->GetObject().Parent()}));
  _indentCount = count;
  _currentSelected = selected;
  for (int i = 0; i < _cratedIndent.Count(); ++i) {
    _cratedIndent[i]->SetActive(i < count);
    if (i == selected)
      Select(_cratedIndent[i], true);
    else
      Unselect(_cratedIndent[i], true);
  }
}

void UIIndentation::MoveTo(int index) {
  // An index outside the row changes nothing, so the old dot stays highlighted.
  if (index < 0 || index >= _indentCount) return;
  if (_currentSelected >= 0 && _currentSelected < _cratedIndent.Count())
    Unselect(_cratedIndent[_currentSelected], false);
  // Comes after the Unselect: when index is the current dot, this replaces the shrinking just
  // begun.
  Select(_cratedIndent[index], false);
  _currentSelected = index;
}

void UIIndentation::Draw(Ref<Image> dot, Color color, Vector3 scale, bool isInstant) {
  // Earlier tweens would otherwise go on writing over the new colour and scale.
  Tween::KillAllOf(dot);
  Tween::KillAllOf(&dot->GetObject());
  if (isInstant) {
    dot->SetColor(color);
    dot->GetObject().SetLocalScale(scale);
    return;
  }
  // Unscaled, so that the dots still move while game time stands still.
  Tween::Color(dot, color, _transformationDuration).SetUnscaled();
  Tween::Scale(dot, scale, _transformationDuration).SetUnscaled();
}

}  // namespace gearlock
