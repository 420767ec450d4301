#pragma once
#include "game/core/ui/BaseView.h"
#include "game/data/definitions/ButtonChoiceVariable.h"

namespace engine {
class Button;
class CanvasGroup;
class Label;
}  // namespace engine

namespace gearlock {

class LumapanePopupElement;
class UINavigatorSetter;

class UIConfirmationModel : public IBaseModel {
 public:
  explicit UIConfirmationModel(Ref<ButtonChoiceVariable> question) : _choiceVariable(question) {}

  const List<ChoiceData>& GetChoices() const { return _choiceVariable->Choices; }
  const std::string& GetDescription() const { return _choiceVariable->Description; }
  std::optional<ChoiceData> GetCancelChoice() const { return _choiceVariable->GetCancelChoice(); }

 private:
  Ref<ButtonChoiceVariable> _choiceVariable;
};

/// A question with a button for each answer. One answer counts, however many are pressed.
class UIConfirmationView : public View<UIConfirmationModel> {
  ENGINE_CLASS(UIConfirmationView, BaseView)

 public:
  void Invalidate() override;
  void Activate() override;
  void Deactivate() override;
  /// False as soon as it begins to close.
  bool IsOpen() const { return !IsDeactive; }

 private:
  void PostAwake() override;
  void OnUpdate() override;
  void Appear();
  void TakeInput();
  Routine SelectFirstButton();
  void SetButtonsInteractable(bool isInteractable);
  void Choose(int index);
  void Answer(Callback<void()> action);
  void Cancel();
  void OnPause();

  Ref<CanvasGroup> _canvasGroup;
  List<Ref<Button>> _choiceButton;
  Ref<Label> _description;
  Ref<UINavigatorSetter> _navigattorSetter;
  Ref<LumapanePopupElement> _popupElement;

  bool reaction = false;  // not while it pops in
  bool IsDeactive = true;
};

/// Shows whatever ButtonChoiceVariable::ShowConfirmation asks.
class UIConfirmationController : public Component {
  ENGINE_CLASS(UIConfirmationController, Component)

 public:
  void Open();
  /// Without an answer.
  static void ForceClose();
  static bool IsOpen();

 private:
  ASSET(SceneObject, ViewTemplate, "/UI/Global/Prefab_UI_Confirmation");

  void OnWake() override;
  void Close();

  static inline GameLocal<Ref<UIConfirmationController>> _instance;  // the last to wake; the others keep still
  Ref<UIConfirmationView> _view;
};

}  // namespace gearlock
