#pragma once
#include "game/core/AssetPath.h"
#include "game/core/ui/BaseModel.h"
#include "game/data/definitions/WorldMapSectionDatabase.h"

namespace gearlock {

class IntVariable;
class WorldMapCellVariable;

/// The section database, and which of its sections is being edited.
class WorldEditorModel : public IBaseModel {
 public:
  // clang-format off
  ASSET(IntVariable, CurrentSectionVariable, "Variable/World/WorldEditor/Variable_Editor_CurrentSelected");
  ASSET(WorldMapCellVariable, CurrentWorld, "Variable/World/WorldEditor/Variable_Editor_CurrentWorld");
  // clang-format on

  WorldEditorModel();

  /// -1 for none.
  static int CurrentSelected();
  static void SetSelected(int index);
  /// None while none is selected.
  static Shared<WorldMapSectionData> GetCurrentSectionData();
  static Shared<WorldMapSectionData> GetCurrentSectionDataCopy();

  void Save() { OnSaved(Database->Save()); }
  void AutoSave() {
    if (IsAutoSave) Save();
  }

  const Ref<WorldMapSectionDatabase> Database = WorldMapSectionDatabase::Get();
  bool IsAutoSave = false;
  Chain<void(bool)> OnSaved;  // false when the file could not be written
};

}  // namespace gearlock
