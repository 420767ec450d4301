/*
 * Keeps the current cell and tells its listeners when another takes its place.
 */
#include "game/tools/worldeditor/CellModelVariable.h"

#include "engine/object/Describe.h"

namespace gearlock {

DESCRIBE(CellModelVariable) {}

void CellModelVariable::SetValue(const Shared<WorldMapCellModel>& cell) {
  if (_value == cell) return;
  // Stored before the call, so that listeners read the new cell.
  _value = cell;
  InvokeValueChange();
}

void CellModelVariable::SetOnValueChange(const Callback<void()>& listener) {
  // Removed first, so that subscribing twice doesn't mean two calls.
  onValueChanged -= listener;
  onValueChanged += listener;
}

}  // namespace gearlock
