/*
 * Connects the controls of the settings screen with the saved settings. SetupEvent wires the
 * controls once; each Activate then resets the flags, fills the controls from the model and
 * selects the first button a frame later. A change in a control goes through OnChange, which marks
 * the screen as changed and writes the values of all controls that ApplyData covers. Leaving for
 * the screen adjustment or the key mapping takes the focus away, and with it the handling of the
 * back button, until SetFocus(true) is called.
 */
#include "game/scenes/settings/UISettingView.h"

#include "engine/animation/Animator.h"
#include "engine/online/Application.h"
#include "engine/ui/Button.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/EventSystem.h"
#include "engine/ui/Toggle.h"
#include "game/core/events/GameEvent.h"
#include "game/data/registry/VariableGetter.h"
#include "game/data/registry/zuEventMonitor.h"
#include "game/presentation/screens/ScreenAdjustController.h"
#include "game/presentation/text/GameTextLektReplacer.h"
#include "game/presentation/widgets/MenuInput.h"
#include "game/presentation/widgets/UINavigatorSetter.h"
#include "game/presentation/widgets/UIPercentageSlider.h"
#include "game/presentation/widgets/UIStaticFunction.h"
#include "game/scenes/settings/DifficultySelectionController.h"
#include "game/scenes/settings/DisplaySelector.h"
#include "game/scenes/settings/LanguageSelectionController.h"
#include "game/session/Role.h"

namespace gearlock {

bool UISettingModel::IsBackPressed() const { return MenuInput::TakePress(InputButtons::UICancel); }

void UISettingModel::ApplyData(float musicVolume, float effectsVolume, const std::string& language, int difficulty) {
  SaveGameSettingVariable& settings = *SaveGameSettingVariable::Get();
  // A volume of 0 also turns the channel off: 0.4 is passed on as true and 0.4, 0 as false and 0.
  settings.SetBGM(musicVolume > 0, musicVolume);
  settings.SetSFX(effectsVolume > 0, effectsVolume);
  settings.SetLanguage(language);
  settings.SetDifficulty(difficulty);
}

DESCRIBE(UISettingView) {
  FIELDS(_adjustScreenButton, _remappingButton, _bgmSlider, _sfxSlider, _languageSettingContainer, _remappingContainer,
         _navigatorView, _languageSettingController, _difficultySettingController, _displaySelectors);
  REQUIRED(_adjustScreenButton, _remappingButton, _bgmSlider, _sfxSlider, _languageSettingContainer,
           _remappingContainer, _navigatorView, _languageSettingController, _difficultySettingController);
  REQUIRES(CanvasGroup);
  OPERATIONS(Back, ApplyChanges, ChangeToggle, SetToggleValue, SetStartToggleAnimation);
}

void UISettingView::SetupEvent(Callback<void()> onBack) {
  _onBack = std::move(onBack);
  _bgmSlider->OnValueChanged = _sfxSlider->OnValueChanged = {this, &Self::OnChange};
  _adjustScreenButton->onClick += {this, &Self::OpenAdjustScreen};
  _remappingButton->onClick += {this, &Self::OpenRemapping};
}

void UISettingView::Activate() {
  // Must be reset for each opening: _isBackOnConfirmation is still true after a close by the back
  // button, and Back would then do nothing.
  Changed = _isBackOnConfirmation = false;
  BaseView::Activate();
  SetFocus(true);
  Invalidate();
  StartRoutine(SelectFirst());
  zuEventMonitor::IsUISetting = true;
}

Routine UISettingView::SelectFirst() {
  co_await NextFrame();
  // Has to precede the selection, which is the one to be skipped.
  UIStaticFunction::SkipFirstSelect();
  _navigatorView->SelectFirstButton();
}

void UISettingView::Invalidate() {
  // Checked again at each opening, because Deactivate shows both rows again.
  if (zuEventMonitor::IsLanguageSettingAndRemappingDisable()) {
    SetLanguageActive(false);
    SetRemappingActive(false);
  }
  if (Role::IsClient()) SetDifficultyActive(false);  // the host's counts
  // Hiding rows needs no model, so it is done above; everything below reads from it.
  if (!Model()) return;
  _bgmSlider->UpdateVisual(Model()->BGMVolume());
  _sfxSlider->UpdateVisual(Model()->SFXVolume());
  _languageSettingController->Init({this, &Self::OnChange});
  _difficultySettingController->Init({this, &Self::OnChange});
  const Platform platform = Application::Current().platform;
  for (const Ref<DisplaySelector>& selector : _displaySelectors) {
    selector->Init({this, &Self::OnChange});
    selector->SetActive(platform != Platform::Android && platform != Platform::IOS);
  }
  // Comes after rows and selectors have been shown or hidden, so that the navigation is set for
  // what is on the screen.
  _navigatorView->SetNavigation();
  BaseView::Invalidate();
}

void UISettingView::OnChange() {
  Changed = true;
  ApplyChanges();
}

void UISettingView::ApplyChanges() {
  // Writes all four values whichever control changed, so the controls must have been filled by
  // Invalidate first; otherwise moving one slider would overwrite the other settings with unfilled
  // values.
  Model()->ApplyData(_bgmSlider->Value(), _sfxSlider->Value(), _languageSettingController->GetLanguage(),
                     _difficultySettingController->GetDifficultyValue());
}

void UISettingView::OnUpdate() {
  // The press is asked for last, so that TakePress is not called while the screen is without focus
  // or model.
  if (!Find<CanvasGroup>()->IsInteractable() || !Model() || !Model()->IsBackPressed()) return;
  Back();
}

void UISettingView::Back() {
  // Calls _onBack for the first request alone; more presses before the next Activate are ignored.
  if (!std::exchange(_isBackOnConfirmation, true)) _onBack();
}

void UISettingView::Revert() {
  // Expects the model to be reverted already, since both getters read the saved settings and not
  // the copy.
  _languageSettingController->SetLanguage(Model()->LanguageActive());
  _difficultySettingController->SetDifficulty(Model()->DifficultyActive());
}

void UISettingView::Deactivate() {
  EventSystem::ClearFocus();
  BaseView::Deactivate();
  // Hiding these rows lasts for one opening: whoever wants them hidden has to ask again after the
  // next one.
  SetLanguageActive(true);
  SetRemappingActive(true);
}

// Cleared here and not in Deactivate, so that the flag also falls when the object is disabled in
// another way.
void UISettingView::OnDisabled() { zuEventMonitor::IsUISetting = false; }

void UISettingView::SetFocus(bool hasFocus) {
  // OnUpdate reads this same state, so a screen without focus ignores the back button as well as
  // clicks.
  Find<CanvasGroup>()->SetInteractable(hasFocus);
  Find<CanvasGroup>()->SetBlocksPointer(hasFocus);
  if (!hasFocus) EventSystem::ClearFocus();
}

void UISettingView::OpenAdjustScreen() {
  SetFocus(false);
  FindAbove<ScreenAdjustController>()->StartAdjust({this, [this] { StartRoutine(ReturnFromAdjustScreen()); }});
}

Routine UISettingView::ReturnFromAdjustScreen() {
  // The focus returns a frame after the adjustment ends, so input that ended it is not also taken
  // by this screen in that frame.
  co_await NextFrame();
  SetFocus(true);
  UIStaticFunction::SelectQuietly(_adjustScreenButton);
}

void UISettingView::OpenRemapping() {
  SetFocus(false);
  // No callback is handed over here, unlike in OpenAdjustScreen: the focus and the selected button
  // come back through SetFocus and SelectRemappingButton, called from outside.
  VariableGetter::GetInputMappingUIOpenEvent()->Raise();
}

void UISettingView::SelectRemappingButton() { UIStaticFunction::SelectQuietly(_remappingButton); }

void UISettingView::SetLanguageActive(bool active) { _languageSettingContainer->SetActive(active); }
void UISettingView::SetRemappingActive(bool active) { _remappingContainer->SetActive(active); }
void UISettingView::SetDifficultyActive(bool active) { _difficultySettingController->SetActive(active); }

void UISettingView::ChangeToggle(Ref<Toggle> toggle) {
  toggle->SetOn(!toggle->IsOn());
  // Counts as a change like that of any other control, so that closing the screen leads to a save.
  OnChange();
}

void UISettingView::SetToggleValue(bool status, Ref<GameTextLektReplacer> label, Ref<Animator> animator) {
  label->SetText(status ? "setting-on" : "setting-off");
  animator->SetBool("Status", status);
}

void UISettingView::SetStartToggleAnimation(bool status, Ref<Animator> animator) {
  // Fires a trigger once to bring the switch into its first position, whereas SetToggleValue sets
  // a lasting state.
  animator->SetTrigger(status ? "SetToOn" : "SetToOff");
}

}  // namespace gearlock
