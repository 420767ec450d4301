#pragma once
#include "game/core/input/InputMappingDatabase.h"
#include "game/core/ui/BaseModel.h"
#include "game/data/save/SaveGameButtonMapping.h"

namespace gearlock {

/// The keys as the player is arranging them. They come into force when they are saved.
class InputMappingModel : public IBaseModel {
 public:
  InputMappingModel();

  /// The first category and the saved keys; what was not saved is dropped.
  void RestartModel();
  void SetAssignmentToDefault();
  /// Gives the mapping that has lost its key by this.
  std::optional<std::string> ChangeMapping(const std::string& fieldName, KeyCode key);
  /// Nothing without a change, or while a mapping has no key.
  void SaveMapping();
  void SetKeyweaveToSaved() const { SetKeyweave(SavedKeys()); }

  const FieldData* GetField(const std::string& id) const { return _database->FindField(id); }
  /// Its name; none when the mapping has lost its key.
  std::optional<std::string> GetAssignedKey(const std::string& id) const;
  bool IsAllAssigned() const;
  bool CanBind(KeyCode key) const { return _database->CanBind(key); }

  List<FieldData> GetFieldFromCurrentCategory() const;
  bool IsNextCategoryAvailable() const { return _currCategorIndex < _categoryList.Count() - 1; }
  bool IsPrevCategoryAvailable() const { return _currCategorIndex > 0; }
  // Both go round.
  void NextCategory() { _currCategorIndex = IsNextCategoryAvailable() ? _currCategorIndex + 1 : 0; }
  void PreviousCategory() {
    _currCategorIndex = (IsPrevCategoryAvailable() ? _currCategorIndex : _categoryList.Count()) - 1;
  }

  bool IsDirty = false;

 private:
  static KeyAssignments DefaultKeys();
  KeyAssignments SavedKeys() const;
  void SetKeyweave(const KeyAssignments& keys) const;

  Ref<InputMappingDatabase> _database;
  KeyAssignments _assignedButtons;
  List<std::string> _categoryList;
  int _currCategorIndex = 0;
};

}  // namespace gearlock
