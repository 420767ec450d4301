#pragma once
#include "game/core/AssetPath.h"

namespace gearlock {

class UISettingView;

/// Opens the settings screen, and has the game saved when it closes after a change.
class UISettingController : public Component {
  ENGINE_CLASS(UISettingController, Component)

 public:
  void Open();
  void CheckClose();
  void Close();

  // These two hide their row, whatever they are told.
  void SetLanguageActive(bool active);
  void SetRemappingActive(bool active);
  void SetDifficultyActive(bool active);

  // After the screen for keys.
  void EnableFocus();
  void SelectRemappingButton();

 private:
  ASSET(SceneObject, ViewTemplate, "/UI/Global/Prefab_UI_Setting");

  void OnDisabled() override;
  void Revert();
  void Keep();
  UISettingView& GetView();

  Ref<UISettingView> _view;
  Ref<GameEvent> _openTrigger, _closeTrigger, _saveTrigger;
};

}  // namespace gearlock
