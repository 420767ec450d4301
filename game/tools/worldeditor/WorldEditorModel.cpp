/*
 * Keeps the index of the edited section in a shared variable, so the static getters work without a
 * model object, and looks it up in the section database.
 */
#include "game/tools/worldeditor/WorldEditorModel.h"


namespace gearlock {

WorldEditorModel::WorldEditorModel() { SetSelected(Database->Datas().IsEmpty() ? -1 : 0); }

int WorldEditorModel::CurrentSelected() { return CurrentSectionVariable()->Value(); }
void WorldEditorModel::SetSelected(int index) { CurrentSectionVariable()->SetValue(index); }

Shared<WorldMapSectionData> WorldEditorModel::GetCurrentSectionData() {
  const auto& sections = WorldMapSectionDatabase::Get()->Datas();
  const int index = CurrentSelected();
  // An index past the end gives null, just as -1 does.
  return index >= 0 && index < sections.Count() ? sections[index]->data : nullptr;
}

Shared<WorldMapSectionData> WorldEditorModel::GetCurrentSectionDataCopy() {
  return Make<WorldMapSectionData>(*GetCurrentSectionData());
}

}  // namespace gearlock
