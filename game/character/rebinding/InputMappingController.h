#pragma once
#include "game/character/rebinding/InputMappingModel.h"
#include "game/core/AssetPath.h"

namespace gearlock {

class InputMappingItemView;
class InputMappingView;

/// The screen on which the keys of the keyboard are changed.
class InputMappingController : public Component {
  ENGINE_CLASS(InputMappingController, Component)

 public:
  void Open(Callback<void()> onClose);
  /// Puts the saved keys in force; once, at the start of the game.
  void InitializeToSave() { GetModel()->SetKeyweaveToSaved(); }

  void OnApplyPressed();
  void OnDefultPressed();
  void OnBackPressed();
  void OnFieldButtonPressed(Ref<InputMappingItemView> item);

 private:
  ASSET(SceneObject, ViewTemplate, "/UI/Button Mapping/Prefab_Mapping_View");

  void OnDisabled() override;
  void Show() { Open({}); }
  const Shared<InputMappingModel>& GetModel();
  Routine ReceiveKey(Ref<InputMappingItemView> item);
  static KeyCode PollKeyboardForAssignment();
  /// Gives what the player has to be told about it.
  std::string ChangeButton(const std::string& fieldName, KeyCode key);

  Ref<InputMappingView> _view;
  Shared<InputMappingModel> _model;
  Callback<void()> _onClose;
};

}  // namespace gearlock
