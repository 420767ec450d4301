/*
 * Declares the settings screen and the model between it and the saved settings. The model reads
 * the live settings and keeps one copy of them for going back, while the view holds the controls
 * and writes each change through the model. The expected order is to set up the events, bind a
 * model, take the copy and then activate the view.
 */
#pragma once
#include "game/core/ui/BaseView.h"
#include "game/data/save/SaveGameSettingVariable.h"

namespace engine {
class Animator;
class Button;
class Toggle;
}  // namespace engine

namespace gearlock {

class DifficultySelectionController;
class DisplaySelector;
class GameTextLektReplacer;
class LanguageSelectionController;
class UINavigatorSetter;
class UIPercentageSlider;

// Holds no settings of its own apart from the copy: the getters read the saved data anew at each
// call, so they show what ApplyData has just written.
class UISettingModel : public IBaseModel {
 public:
  // A channel that is off has the volume 0.
  float BGMVolume() const { return Saved().BGM ? Saved().BGM_Volume : 0; }
  float SFXVolume() const { return Saved().SFX ? Saved().SFX_Volume : 0; }
  std::string LanguageActive() const { return Saved().Language; }
  int DifficultyActive() const { return Saved().DifficultyType; }
  // Takes the press through MenuInput, so ask just when the answer will be used.
  bool IsBackPressed() const;

  void ApplyData(float musicVolume, float effectsVolume, const std::string& language, int difficulty);
  // Call it before the screen can change anything; a later call would make the changes themselves
  // the state that Revert returns to.
  void CopySettingData() { _copiedData = Saved(); }
  /// To the last copy.
  void Revert() { SaveGameSettingVariable::Get()->SetData(_copiedData); }

 private:
  static const SettingData& Saved() { return SaveGameSettingVariable::Get()->Data(); }

  // Holds default values until CopySettingData runs, so Revert must not come before it.
  SettingData _copiedData;
};

/// The settings screen. Every change takes effect at once.
class UISettingView : public View<UISettingModel> {
  ENGINE_CLASS(UISettingView, BaseView)

 public:
  // Meant to be called once per view: the button handlers are added to those already there, so a
  // second call would open each screen twice.
  void SetupEvent(Callback<void()> onBack);
  void Activate() override;
  void Invalidate() override;
  void Deactivate() override;

  void ApplyChanges();
  void Back();
  /// Shows language and difficulty as the model has them again.
  void Revert();
  void OpenAdjustScreen();
  void OpenRemapping();
  // Without focus the screen stays visible but takes neither clicks nor the back button.
  void SetFocus(bool hasFocus);
  void SelectRemappingButton();

  void SetLanguageActive(bool active);
  void SetRemappingActive(bool active);
  void SetDifficultyActive(bool active);

  // For switches that content adds.
  void ChangeToggle(Ref<Toggle> toggle);
  void SetToggleValue(bool status, Ref<GameTextLektReplacer> label, Ref<Animator> animator);
  void SetStartToggleAnimation(bool status, Ref<Animator> animator);

  // Set by OnChange and cleared by Activate; the owner reads it to decide whether closing needs a
  // save.
  bool Changed = false;  // since it opened

 private:
  void OnUpdate() override;
  void OnDisabled() override;
  void OnChange();
  Routine SelectFirst();
  Routine ReturnFromAdjustScreen();

  Ref<Button> _adjustScreenButton, _remappingButton;
  Ref<UIPercentageSlider> _bgmSlider, _sfxSlider;
  Ref<SceneObject> _languageSettingContainer, _remappingContainer;
  Ref<UINavigatorSetter> _navigatorView;
  Ref<LanguageSelectionController> _languageSettingController;
  Ref<DifficultySelectionController> _difficultySettingController;
  List<Ref<DisplaySelector>> _displaySelectors;  // hidden on phones

  Callback<void()> _onBack;
  // True from the first request to go back until the next Activate, which keeps _onBack from
  // running twice.
  bool _isBackOnConfirmation = false;
};

}  // namespace gearlock
