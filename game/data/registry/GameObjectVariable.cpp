/*
 * Holds one scene object and calls its followers when a different one is set.
 */
#include "game/data/registry/GameObjectVariable.h"

#include "engine/object/Describe.h"

namespace gearlock {

DESCRIBE(GameObjectVariable) {
  FIELDS(_value);
  OPERATIONS(SetValue, InvokeValueChange);
}

void GameObjectVariable::SetValue(const Ref<SceneObject>& value) {
  if (_value == value) return;
  // Stored before the callbacks run, so that they read the new object.
  _value = value;
  InvokeValueChange();
}

void GameObjectVariable::SetOnValueChange(const Callback<void()>& onValueChange) {
  onValueChanged -= onValueChange;
  onValueChanged += onValueChange;
}

}  // namespace gearlock
