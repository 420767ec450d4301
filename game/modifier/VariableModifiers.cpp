/*
 * Keeps a list of modifiers and tells subscribers about edits made through Add, Remove and Clear.
 * The list changes first, so a handler that reads it back sees the new state.
 */
#include "game/modifier/VariableModifiers.h"

#include "game/modifier/ModifierData.h"

namespace gearlock {

DESCRIBE(VariableModifiers) {
  FIELDS(modifiers);
  OPERATIONS(Add, Remove, Clear);
}

void VariableModifiers::Add(Ref<ModifierData> addedMod) {
  modifiers.Add(addedMod);
  OnValueChange(addedMod);
  OnValueAdded(addedMod);
}

void VariableModifiers::Remove(Ref<ModifierData> removedMod) {
  modifiers.Remove(removedMod);
  OnValueChange(removedMod);
  OnValueRemoved(removedMod);
}

void VariableModifiers::Clear() {
  modifiers.Clear();
  OnValueChange(nullptr);
}

// Empty references in the list are skipped and match no name.
bool VariableModifiers::IsModifierActive(const std::string& modifierName) const {
  return modifiers.Any([&](const Ref<ModifierData>& modifier) { return modifier && modifier->Name() == modifierName; });
}

}  // namespace gearlock
