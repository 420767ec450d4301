/*
 * Runs the life of the settings screen, from its creation on first use to its closing. Open copies
 * the saved settings before the view appears, so that Revert has a state to return to. The view
 * reports a wish to go back through CheckClose, which closes at once if nothing changed and
 * otherwise goes through Keep, which also raises the save trigger.
 */
#include "game/scenes/settings/UISettingController.h"

#include "game/core/events/GameEvent.h"
#include "game/data/definitions/ButtonChoiceVariable.h"
#include "game/presentation/text/GameTextManager.h"
#include "game/scenes/settings/UISettingView.h"

namespace gearlock {

DESCRIBE(UISettingController) {
  FIELDS(_openTrigger, _closeTrigger, _saveTrigger);
  OPERATIONS(Open, Close, CheckClose, SetLanguageActive, SetRemappingActive, SetDifficultyActive, EnableFocus,
             SelectRemappingButton);
}

UISettingView& UISettingController::GetView() {
  if (_view) return *_view;
  _view = Copy(ViewTemplate(), {.parent = &GetObject()})->Find<UISettingView>();
  _view->SetupEvent({this, &Self::CheckClose});
  _view->Bind(Make<UISettingModel>());
  return *_view;
}

void UISettingController::Open() {
  RaiseIfSet(_openTrigger);
  // The copy has to come before Activate, since changes on the open screen go straight into the
  // saved settings.
  GetView().Model()->CopySettingData();
  GetView().Activate();
}

/// Changes are kept: the question whether to keep them is left in the shared choice, and answered with yes.
void UISettingController::CheckClose() {
  // The flag is cleared as it is read, so one set of changes is dealt with once.
  if (!std::exchange(GetView().Changed, false)) return Close();
  ButtonChoiceVariable& question = *ButtonChoiceVariable::Get();
  question.Description = GameTextManager::GetText("setting-confirmation");
  question.Choices = {{{this, &Self::Revert}, GameTextManager::GetText("confirmation-no")},
                      {{this, &Self::Keep}, GameTextManager::GetText("confirmation-yes")}};
  Keep();
}

void UISettingController::Revert() {
  // The model goes first, because the view reads language and difficulty back from the restored
  // settings.
  GetView().Model()->Revert();
  GetView().Revert();
  Close();
}

void UISettingController::Keep() {
  Close();
  RaiseIfSet(_saveTrigger);
}

void UISettingController::Close() {
  GetView().Deactivate();
  RaiseIfSet(_closeTrigger);
}

// A session may drive from the map into a battle while its host is in the settings.
void UISettingController::OnDisabled() {
  // Tests _view itself, as GetView would build a screen just to hide it. Neither the close nor the
  // save trigger is raised here.
  if (_view && _view->IsActive() && !IsBeingDestroyed()) _view->Deactivate();
}

void UISettingController::SetLanguageActive(bool) { GetView().SetLanguageActive(false); }
void UISettingController::SetRemappingActive(bool) { GetView().SetRemappingActive(false); }
void UISettingController::SetDifficultyActive(bool active) { GetView().SetDifficultyActive(active); }
void UISettingController::EnableFocus() { GetView().SetFocus(true); }
void UISettingController::SelectRemappingButton() { GetView().SelectRemappingButton(); }

}  // namespace gearlock
