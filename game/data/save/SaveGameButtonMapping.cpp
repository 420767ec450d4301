/*
 * Holds the player's key bindings as one list, replaced as a whole and then announced through
 * OnUpdate.
 */
#include "game/data/save/SaveGameButtonMapping.h"

#include "game/core/input/InputMappingDatabase.h"
#include "game/data/registry/VariableGetter.h"

namespace gearlock {

DESCRIBE(SaveGameButtonMapping) { FIELDS(Values); }

const List<ButtonMappingData>& SaveGameButtonMapping::DefaultMappings() {
  // Once filled, the list is not read again, so later changes of the bindings do not show in it.
  if (!_defaultMappings.IsEmpty()) return _defaultMappings;
  for (const FieldData& field : VariableGetter::GetInputMappingDatabase()->ChangeableMapping()) {
    const List<CachedKeyweaveInputData> bindings = field.AllMapping();
    if (bindings.IsEmpty()) continue;
    // Only an action's first binding is taken.
    const ElementMap& key = bindings.First().Element;
    _defaultMappings.Add({field._actionName, key.elementIdentifierId, static_cast<int>(key.keyCode)});
  }
  return _defaultMappings;
}

void SaveGameButtonMapping::ApplyChanges(const List<ButtonMappingData>& mappings) {
  Values = mappings;
  OnUpdate();
}

}  // namespace gearlock
