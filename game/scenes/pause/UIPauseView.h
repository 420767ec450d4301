#pragma once
#include "game/core/ui/BaseView.h"

namespace engine {
class Button;
class Label;
}  // namespace engine

namespace gearlock {

class GameTextLektReplacer;
class LumapanePopupElement;

/// Go on, settings, quit.
class UIPauseView : public BaseView {
  ENGINE_CLASS(UIPauseView, BaseView)

 public:
  void SetupEvent(Callback<void()> onResume, Callback<void()> onSettingSelected, Callback<void()> onQuit);
  void Activate() override;
  void Deactivate() override;
  void SelectSetting();
  void SetExitable(bool exitable);
  /// Whether to give up.
  bool IsAsking() const;
  void DropQuestion();
  void OpenSound();

 protected:
  void ClearSelection();

 private:
  void OnDisabled() override;

  Ref<Button> _resumeButton, _settingButton, _quitButton;
  // Where quitting loses a run, the quit button is the "yes" of a question, and the offer is the button that asks it.
  Ref<SceneObject> _quitOffer, _quitQuestion;
};

class UICompletePauseModel : public IBaseModel {
 public:
  int CurrentMoney() const;
  /// The mission, and how far the crew has come.
  std::string Route() const;
};

/// The pause of a run: it also shows the money and what the crew owns.
class UICompletePauseView : public View<UICompletePauseModel, UIPauseView> {
  ENGINE_CLASS(UICompletePauseView, UIPauseView)

 public:
  void Invalidate() override;
  void Activate() override;
  void Deactivate() override;

 private:
  Ref<Label> _moneyText;
  Ref<LumapanePopupElement> _popUpElement;
  Ref<Label> RouteObj;
  Ref<GameTextLektReplacer> _titleText;
  // A lesson is left, a run is given up.
  Ref<GameTextLektReplacer> _quitOfferText, _quitQuestionText;
};

}  // namespace gearlock
