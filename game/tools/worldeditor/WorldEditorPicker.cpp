/*
 * Builds a button for each template in a folder and applies the chosen one to the hovered cell.
 * The base picker owns the names, the buttons and the selected index, while derived pickers decide
 * what applying, deleting and previewing mean. The hovered cell arrives through a shared variable:
 * a change of it refreshes the preview, and OnUpdate reads it when looking for key presses.
 */
#include "game/tools/worldeditor/WorldEditorPicker.h"

#include "engine/input/Input.h"
#include "engine/ui/Button.h"
#include "game/core/util/TransformExtension.h"
#include "game/data/registry/VariableGetter.h"
#include "game/tools/ToolWidgets.h"
#include "game/tools/worldeditor/CellModelVariable.h"
#include "game/worldmap/model/WorldMapCellModel.h"

namespace gearlock {

DESCRIBE(WorldEditorSelectionButtonView) {
  FIELDS(_background, _image, _button, _text);
  REQUIRED(_background, _image, _button, _text);
}

void WorldEditorSelectionButtonView::Setup(const std::string& name, Ref<SceneObject> shown, Callback<void()> onClick) {
  GetObject().SetName(name);
  _button->onClick += std::move(onClick);
  _text->SetText(name);
  const Ref<SpriteRenderer> picture = shown ? shown->FindBelow<SpriteRenderer>(true) : nullptr;
  _image->SetSprite(picture ? picture->GetSprite() : nullptr);
  // An option without a template has no sprite, so its image is switched off instead of being
  // drawn blank.
  _image->SetEnabled(static_cast<bool>(_image->GetSprite()));
}

void WorldEditorSelectionButtonView::Select() { _background->SetColor(Color::Yellow()); }
void WorldEditorSelectionButtonView::Unselect() { _background->SetColor(Color::White()); }

DESCRIBE(WorldEditorPicker) {
  FIELDS(_folder, _firstOption, _templateButton);
  REQUIRED(_templateButton);
}

void WorldEditorPicker::OnStart() {
  CreateOptions();
  VariableGetter::GetWorldEditorHoveredTile()->SetOnValueChange({this, &Self::UpdatePreviewVisual});
}

void WorldEditorPicker::CreateOptions() {
  // Index 0 is the empty name, and names and buttons share their indices: a folder of 3 templates
  // gives 4 of each.
  _names = {""};
  for (const Ref<SceneObject>& original : AssetStore::LoadFolder<SceneObject>(_folder))
    _names.Add(Split(AssetStore::PathOf(*original), "/").back());
  // The first button shows _firstOption, but its stored name stays empty. Each callback captures i
  // by value and so keeps its own index.
  for (int i = 0; i < _names.Count(); ++i)
    _createdOption.Add(CopyBeside(_templateButton))
        ->Setup(i == 0 ? _firstOption : _names[i], TemplateOf(_names[i]), {this, [this, i] { SelectOption(i); }});
}

Ref<SceneObject> WorldEditorPicker::TemplateOf(const std::string& name) const {
  // The empty name must not reach the store, where it would ask for the bare folder path.
  return name.empty() ? nullptr : AssetStore::Load<SceneObject>(_folder + "/" + name);
}

void WorldEditorPicker::SelectOption(int position) {
  // Before the first choice the index is -1 and there is no button to unselect.
  if (_selectedIndex >= 0) _createdOption[_selectedIndex]->Unselect();
  _selectedIndex = position;
  _createdOption[position]->Select();
}

void WorldEditorPicker::OnUpdate() {
  const Shared<WorldMapCellModel> cell = VariableGetter::GetWorldEditorHoveredTile()->Value();
  if (!cell) return;
  if (Input::Current().GetKeyDown(KeyCode::Space))
    ApplySelection(*cell);
  else if (Input::Current().GetKeyDown(KeyCode::LeftControl))
    DeleteSelection(*cell);
}

DESCRIBE(WorldEditorRoadPicker) {}

void WorldEditorRoadPicker::ApplySelection(WorldMapCellModel& cell) {
  // With the first option the override is empty, and the editor's cell view falls back to its
  // default road tile.
  cell.SetOverrideImage(ChosenName());
  cell.SetType(WorldMapECellType::Road);
}

DESCRIBE(WorldEditorEmptyPicker) {}

void WorldEditorEmptyPicker::ApplySelection(WorldMapCellModel& cell) {
  cell.SetOverrideImage(ChosenName());
  cell.SetType(WorldMapECellType::Empty);
}

DESCRIBE(WorldEditorDecorationPicker) {
  FIELDS(previewObject);
  REQUIRED(previewObject);
}

void WorldEditorDecorationPicker::OnStart() {
  // The variable is shared, so an index left from earlier is reset before the buttons exist.
  VariableGetter::GetWorldEditorCurrentDecorationIndex()->SetValue(-1);
  WorldEditorPicker::OnStart();
}

void WorldEditorDecorationPicker::SelectOption(int position) {
  // The base call comes first, because the preview below reads the new index through ChosenName.
  WorldEditorPicker::SelectOption(position);
  VariableGetter::GetWorldEditorCurrentDecorationIndex()->SetValue(position);
  UpdatePreviewVisual();
}

void WorldEditorDecorationPicker::ApplySelection(WorldMapCellModel& cell) { cell.SetDecor(ChosenName()); }
void WorldEditorDecorationPicker::DeleteSelection(WorldMapCellModel& cell) { cell.SetDecor(""); }

void WorldEditorDecorationPicker::UpdatePreviewVisual() {
  const Shared<WorldMapCellModel> cell = VariableGetter::GetWorldEditorHoveredTile()->Value();
  if (!cell) return;
  previewObject->SetPosition(cell->GetTransformPosition());
  // The old copy goes first, so previews don't pile up. With the first option chosen nothing
  // replaces it.
  DestroyChildren(previewObject);
  if (const Ref<SceneObject> original = TemplateOf(ChosenName())) Copy(original, {.parent = previewObject});
}

}  // namespace gearlock
