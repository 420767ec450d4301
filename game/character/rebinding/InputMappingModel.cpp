/*
 * Keeps the working copy of the key assignments while the player changes them. Loading lays the
 * saved keys over the defaults and settles clashes; a change gives a key to one mapping and takes
 * it from a rival; saving writes the whole set to the save data and to the live keyboard maps,
 * then raises an event. Saved keys can also be put in force directly, without touching the working
 * copy.
 */
#include "game/character/rebinding/InputMappingModel.h"

#include "game/core/events/GameEvent.h"
#include "game/data/registry/SaveGameExtension.h"
#include "game/data/registry/VariableGetter.h"

namespace gearlock {

static SaveGameButtonMapping& Saved() { return *SaveGameExtension::GetButtonMappingSave(); }

InputMappingModel::InputMappingModel() : _database(VariableGetter::GetInputMappingDatabase()) {
  // Categories keep the order in which the fields first name them, and the arrows turn through
  // them in that order.
  for (const FieldData& field : _database->ChangeableMapping())
    if (!_categoryList.Contains(field._category)) _categoryList.Add(field._category);
  RestartModel();  // which also reads the defaults, before any key has been changed
}

void InputMappingModel::RestartModel() {
  _currCategorIndex = 0;
  _assignedButtons = SavedKeys();
  IsDirty = false;
}

KeyAssignments InputMappingModel::DefaultKeys() {
  KeyAssignments keys;
  for (const ButtonMappingData& mapping : Saved().DefaultMappings())
    keys.Set(mapping.MappingID, static_cast<KeyCode>(mapping.KeyboardIndex));
  return keys;
}

/// The defaults, with those saved keys over them that make sense.
KeyAssignments InputMappingModel::SavedKeys() const {
  const KeyAssignments defaults = DefaultKeys();
  KeyAssignments keys = defaults;
  for (const ButtonMappingData& mapping : Saved().Values) {
    const auto key = static_cast<KeyCode>(mapping.KeyboardIndex);
    // Saved entries for mappings without a default are dropped, and a key that can't be bound
    // leaves the default in place.
    if (keys.Contains(mapping.MappingID) && CanBind(key)) keys.Set(mapping.MappingID, key);
  }
  // A mapping that goes back to its default may meet another one there.
  for (bool isSettled = false; !std::exchange(isSettled, true);) {
    // Say the defaults are one=Q and two=E, which may not share a key, and the save holds one=E
    // and an unusable key for two. Two stays on E, so one clashes and goes back to Q. That may
    // cause a new clash, hence another pass. A mapping on its default is not moved again, so the
    // passes come to an end.
    for (const auto& [id, original] : defaults) {
      if (keys.Get(id) == original || !_database->FindConflict(id, keys)) continue;
      keys.Set(id, original);
      isSettled = false;
    }
  }
  return keys;
}

void InputMappingModel::SetAssignmentToDefault() {
  _assignedButtons = DefaultKeys();
  IsDirty = true;
}

std::optional<std::string> InputMappingModel::ChangeMapping(const std::string& fieldName, KeyCode key) {
  // Set before the search, which reads the new key from the assignments.
  _assignedButtons.Set(fieldName, key);
  const std::optional<std::string> loser = _database->FindConflict(fieldName, _assignedButtons);
  // The loser is left without a key, which holds up saving until it gets one.
  if (loser) _assignedButtons.Set(*loser, KeyCode::None);
  IsDirty = true;
  return loser;
}

void InputMappingModel::SaveMapping() {
  if (!IsDirty || !IsAllAssigned()) return;
  List<ButtonMappingData> mappings;
  // The keyboard's elements are numbered by their key codes.
  for (const auto& [id, key] : _assignedButtons) mappings.Add({id, static_cast<int>(key), static_cast<int>(key)});
  Saved().ApplyChanges(mappings);
  SetKeyweave(_assignedButtons);
  IsDirty = false;
  // Raised last, so that listeners find the new keys both in the save and in the live maps.
  VariableGetter::GetInputMappingChangedEvent()->Raise();
}

void InputMappingModel::SetKeyweave(const KeyAssignments& keys) const {
  for (const auto& [id, key] : keys) {
    // Every id needs a field in the database. The bindings are gathered into a list first, so the
    // maps can be altered while it is walked.
    for (CachedKeyweaveInputData binding : GetField(id)->AllMapping()) {
      binding.Element.keyCode = key;
      binding.Element.elementIdentifierId = static_cast<int>(key);
      binding.Map->ReplaceOrCreate(binding.Element);
    }
  }
}

std::optional<std::string> InputMappingModel::GetAssignedKey(const std::string& id) const {
  const KeyCode key = _assignedButtons.Get(id);
  if (key == KeyCode::None) return std::nullopt;
  return KeyName(key);
}

bool InputMappingModel::IsAllAssigned() const {
  for (const auto& [id, key] : _assignedButtons)
    if (key == KeyCode::None) return false;
  return true;
}

List<FieldData> InputMappingModel::GetFieldFromCurrentCategory() const {
  List<FieldData> fields;
  // With no fields at all the loop body never runs, so the empty category list is not indexed.
  for (const FieldData& field : _database->ChangeableMapping())
    if (field._category == _categoryList[_currCategorIndex]) fields.Add(field);
  return fields;
}

}  // namespace gearlock
