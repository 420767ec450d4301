/*
 * The section editor: a list of sections with their settings, a save panel, a controller that
 * swaps the list for the map, and a camera moved by keyboard. The controller makes one model at
 * the start and shares it with the views, which can't work before their Init. Changes in the list
 * go to the database at the model's selected index, and then the model is asked to save.
 * UpdateSelected goes the other way and fills the controls from the selected section, without
 * notices, so that showing a section doesn't count as editing it.
 */
#include "engine/ui/Button.h"
#include "engine/ui/DropDown.h"
#include "engine/ui/TextInput.h"
#include "engine/ui/Toggle.h"
#include "game/data/definitions/MapPieceDatabase.h"
#include "game/tools/ToolWidgets.h"
#include "game/tools/worldeditor/WorldEditorView.h"

namespace gearlock {

/// The list of sections: choose, create, delete, name.
class WorldEditorUIView : public BaseView {
  ENGINE_CLASS(WorldEditorUIView, BaseView)

 public:
  void Init(Shared<WorldEditorModel> model, Callback<void()> onOpen) {
    // Comes first, because UpdateSelected at the end of this method already works with the model.
    _model = std::move(model);
    _openButton->onClick += std::move(onOpen);
    // Kept in the order of the options, so that a position in the dropdown is also an index into
    // this list.
    _allBiome = MapPieceDatabase::GetGameBiomes();
    SetOptions(*_biomeDropdown, _allBiome);
    _dropdown->onValueChanged += {this, &Self::UpdateSelected};
    _createButton->onClick += {this, &Self::AddNew};
    _deleteButton->onClick += {this, &Self::DeleteCurrentSelected};
    _inputNameField->onEndEdit += {this, &Self::UpdateName};
    _isActiveToggle->onValueChanged += {this, &Self::UpdateActive};
    _isProceduralToggle->onValueChanged += {this, &Self::UpdateProcedural};
    _biomeDropdown->onValueChanged += {this, &Self::UpdateBiome};
    UpdateSelected(_model->CurrentSelected());
  }

 private:
  WorldMapSectionDatabase& Database() const { return *_model->Database; }

  // Lists the names in the order of the database, so that an option's position is the section's
  // index.
  void FillDropdown() {
    List<std::string> names;
    for (const Ref<WorldmapSectionSingle>& section : Database().Datas()) names.Add(section->data->MapName());
    SetOptions(*_dropdown, names);
    // With a notice this would call UpdateSelected, which calls FillDropdown again.
    _dropdown->SetValueWithoutNotice(_model->CurrentSelected());
  }

  void UpdateSelected(int index) {
    // The index goes into the model first, since both FillDropdown and the section lookup below
    // read it from there.
    _model->SetSelected(index);
    FillDropdown();
    const List<Ref<Component>> controls{_deleteButton,   _openButton,         _inputNameField,
                                        _isActiveToggle, _isProceduralToggle, _biomeDropdown};
    // An index of -1 means that nothing is selected, and hides all that needs a section. The
    // create button isn't in the list, so a first section can be made in an empty database.
    for (const Ref<Component>& control : controls) control->SetActive(index >= 0);
    const Shared<WorldMapSectionData> section = _model->GetCurrentSectionData();
    if (!section) return;
    _inputNameField->SetTextWithoutNotice(section->MapName());
    _isActiveToggle->SetOnWithoutNotice(section->Active());
    _isProceduralToggle->SetOnWithoutNotice(section->IsProcedural());
    _biomeDropdown->SetValueWithoutNotice(_allBiome.IndexOf(section->Biome()));
  }

  void AddNew() {
    // Missions draw from the active sections, and this one has no road yet.
    Database().Add("Untitled", _allBiome.First())->SetActive(false);
    // Selects the last section, where the new one is expected: index 2 once there are three.
    UpdateSelected(Database().Datas().Count() - 1);
    _model->AutoSave();
  }

  void DeleteCurrentSelected() {
    Database().DeleteAt(_model->CurrentSelected());
    // Falls back to the first section, or to -1 when none is left. Deleting the third of three
    // therefore shows the first.
    UpdateSelected(Database().Datas().IsEmpty() ? -1 : 0);
    _model->AutoSave();
  }

  void UpdateName(std::string name) {
    // Without a selection there is no section to name.
    if (_model->CurrentSelected() < 0) return;
    Database().UpdateName(_model->CurrentSelected(), std::move(name));
    // The dropdown shows the names, so it has to be filled again. The other settings don't appear
    // in it and skip this.
    FillDropdown();
    _model->AutoSave();
  }

  void UpdateActive(bool isActive) {
    // Needs no check of the index, as UpdateSelected hides this toggle while nothing is selected.
    // The next two methods rely on the same.
    Database().UpdateActive(_model->CurrentSelected(), isActive);
    _model->AutoSave();
  }

  void UpdateProcedural(bool isProcedural) {
    Database().UpdateProcedural(_model->CurrentSelected(), isProcedural);
    _model->AutoSave();
  }

  void UpdateBiome(int position) {
    Database().UpdateBiome(_model->CurrentSelected(), _allBiome[position]);
    _model->AutoSave();
  }

  Ref<DropDown> _dropdown, _biomeDropdown;
  Ref<Toggle> _isActiveToggle, _isProceduralToggle;
  Ref<Button> _createButton, _deleteButton, _openButton;
  Ref<TextInput> _inputNameField;

  Shared<WorldEditorModel> _model;
  List<std::string> _allBiome;
};

DESCRIBE(WorldEditorUIView) {
  FIELDS(_dropdown, _biomeDropdown, _isActiveToggle, _isProceduralToggle, _createButton, _deleteButton, _openButton,
         _inputNameField);
  REQUIRED(_dropdown, _biomeDropdown, _isActiveToggle, _isProceduralToggle, _createButton, _deleteButton, _openButton,
           _inputNameField);
}

class WorldEditorUISaveView : public BaseView {
  ENGINE_CLASS(WorldEditorUISaveView, BaseView)

 public:
  void Init(Shared<WorldEditorModel> model) {
    _model = std::move(model);
    _model->OnSaved += {this, &Self::Report};
    _saveButton->onClick += {this, [this] { _model->Save(); }};
    // Shows the model's setting before the listener below is added. From then on the toggle writes
    // to the model.
    _autoSaveToggle->SetOnWithoutNotice(_model->IsAutoSave);
    _autoSaveToggle->onValueChanged += {this, [this](bool isOn) { _model->IsAutoSave = isOn; }};
  }

 private:
  void Report(bool isSaved) {
    // The label is optional, which is why REQUIRED leaves it out.
    if (!_status) return;
    _status->SetText(isSaved ? "Saved" : "Could not save");
    // Ends the countdown of an earlier save, which would wipe a newer message too soon: with saves
    // at 0 and 1.5 seconds, the text would vanish at 2 instead of 3.5.
    StopAllRoutines();
    // A failure starts no countdown, so its message stays until the next report.
    if (isSaved) StartRoutine(ForgetLater());
  }

  Routine ForgetLater() {
    co_await Seconds(2);
    _status->SetText("");
  }

  Ref<Button> _saveButton;
  Ref<Toggle> _autoSaveToggle;
  Ref<Label> _status;

  Shared<WorldEditorModel> _model;
};

DESCRIBE(WorldEditorUISaveView) {
  FIELDS(_saveButton, _autoSaveToggle, _status);
  REQUIRED(_saveButton, _autoSaveToggle);
}

/// The section editor: its list, or the map of one section.
class WorldEditorController : public Component {
  ENGINE_CLASS(WorldEditorController, Component)

  void OnStart() override {
    _model = Make<WorldEditorModel>();
    _UIView->Init(_model, {this, &Self::OpenMap});
    _saveView->Init(_model);
    _mapView->SetBackButton({this, &Self::CloseMap});
  }

  void OpenMap() {
    _UIView->Deactivate();
    // Bound at each opening and before the map is shown, since another section may have been
    // selected in the meantime.
    _mapView->Bind(_model);
    _mapView->Activate();
  }

  void CloseMap() {
    _UIView->Activate();
    _mapView->Deactivate();
  }

  Ref<WorldEditorView> _mapView;
  Ref<WorldEditorUIView> _UIView;
  Ref<WorldEditorUISaveView> _saveView;

  Shared<WorldEditorModel> _model;
};

DESCRIBE(WorldEditorController) {
  FIELDS(_mapView, _UIView, _saveView);
  REQUIRED(_mapView, _UIView, _saveView);
}

class WorldEditorCamera : public Component {
  ENGINE_CLASS(WorldEditorCamera, Component)

  void OnUpdate() override {
    // The speed is in units a second: 10 in a frame of 0.02 seconds moves 0.2. The vertical part
    // of the input becomes z, so the camera keeps its height.
    const Vector2 way = KeyboardMotion() * (_speed * Time::Delta());
    SetPosition(Position() + Vector3(way.x, 0, way.y));
  }

  float _speed = 0;
};

DESCRIBE(WorldEditorCamera) { FIELDS(_speed); }

}  // namespace gearlock
