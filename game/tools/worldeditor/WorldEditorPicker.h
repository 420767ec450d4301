#pragma once
#include "game/core/ui/BaseView.h"

namespace engine {
class Button;
class Image;
class Label;
}  // namespace engine

namespace gearlock {

class WorldMapCellModel;

class WorldEditorSelectionButtonView : public BaseView {
  ENGINE_CLASS(WorldEditorSelectionButtonView, BaseView)

 public:
  /// Shows the first picture of the template, if there is one.
  void Setup(const std::string& name, Ref<SceneObject> shown, Callback<void()> onClick);
  void Select();
  void Unselect();

 private:
  Ref<Image> _background, _image;
  Ref<Button> _button;
  Ref<Label> _text;
};

/// Offers the templates of a folder, after an option for none. Space puts the chosen one on the hovered cell.
class WorldEditorPicker : public Component {
  ENGINE_CLASS(WorldEditorPicker, Component)

 public:
  virtual void SelectOption(int position);

 protected:
  virtual void ApplySelection(WorldMapCellModel& cell) {}
  virtual void DeleteSelection(WorldMapCellModel& cell) {}
  virtual void UpdatePreviewVisual() {}

  void OnStart() override;
  /// Empty for the first option, and before any is chosen.
  std::string ChosenName() const { return _selectedIndex < 0 ? "" : _names[_selectedIndex]; }
  Ref<SceneObject> TemplateOf(const std::string& name) const;

 private:
  void OnUpdate() override;
  void CreateOptions();

  std::string _folder;
  std::string _firstOption;  // what no name means
  Ref<WorldEditorSelectionButtonView> _templateButton;

  List<std::string> _names;
  List<Ref<WorldEditorSelectionButtonView>> _createdOption;
  int _selectedIndex = -1;
};

class WorldEditorRoadPicker : public WorldEditorPicker {
  ENGINE_CLASS(WorldEditorRoadPicker, WorldEditorPicker)

  void ApplySelection(WorldMapCellModel& cell) override;
};

class WorldEditorEmptyPicker : public WorldEditorPicker {
  ENGINE_CLASS(WorldEditorEmptyPicker, WorldEditorPicker)

  void ApplySelection(WorldMapCellModel& cell) override;
};

/// Left Control takes a decoration away.
class WorldEditorDecorationPicker : public WorldEditorPicker {
  ENGINE_CLASS(WorldEditorDecorationPicker, WorldEditorPicker)

 public:
  void SelectOption(int position) override;

 private:
  void OnStart() override;
  void OnEnabled() override { previewObject->SetActive(true); }
  void OnDisabled() override {
    if (previewObject) previewObject->SetActive(false);
  }
  void ApplySelection(WorldMapCellModel& cell) override;
  void DeleteSelection(WorldMapCellModel& cell) override;
  void UpdatePreviewVisual() override;

  Ref<SceneObject> previewObject;
};

}  // namespace gearlock
