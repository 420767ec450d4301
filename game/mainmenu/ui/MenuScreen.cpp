#include "game/mainmenu/ui/MenuScreen.h"

#include "engine/object/Describe.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/EventSystem.h"
#include "engine/ui/ScreenLock.h"
#include "engine/ui/Selectable.h"
#include "game/presentation/text/GameTextManager.h"
#include "game/presentation/widgets/UIStaticFunction.h"

namespace gearlock {

DESCRIBE(MenuScreen) {
  FIELDS(_canvasGroup, _firstSelected);
  REQUIRED(_canvasGroup);
  OPERATIONS(SetActiveControl, ActivateInteractable, DeactivateInteractable, SelectFirstItem, SelectLastButton);
}

static bool CanUse(const Ref<Selectable>& control) {
  return control && control->IsActiveAndEnabled() && control->IsInteractable();
}

static Ref<Selectable> SelectedControl() {
  const Ref<EventSystem> events = EventSystem::Current();
  return events && events->Selected() ? events->Selected()->Find<Selectable>() : nullptr;
}

void MenuScreen::SetActiveControl(bool isActive) {
  if (const Ref<Selectable> selected = SelectedControl(); !isActive && Owns(selected)) {
    _lastSelectedButton = selected;
    EventSystem::ClearFocus();
  }
  _canvasGroup->SetInteractable(isActive);
  _canvasGroup->SetBlocksPointer(isActive);
}

bool MenuScreen::TakesInput() const {
  return IsActiveAndEnabled() && CanvasGroup::AllowsInput(_canvasGroup->GetObject()) &&
         !ScreenLock::IsLockedOut(GetObject());
}

void MenuScreen::OnLateUpdate() {
  if (!TakesInput()) return;
  const Ref<Selectable> selected = SelectedControl();
  if (!CanUse(selected))
    SelectLastButton();
  else if (Owns(selected))
    _lastSelectedButton = selected;
}

void MenuScreen::SelectFirstItem() {
  // Either would win over the first while that can't be used yet.
  _lastSelectedButton = nullptr;
  if (Owns(SelectedControl())) EventSystem::ClearFocus();
  SelectLastButton();
}

void MenuScreen::SelectLastButton() {
  if (CanUse(_lastSelectedButton)) return UIStaticFunction::SelectQuietly(_lastSelectedButton);
  if (CanUse(_firstSelected)) return UIStaticFunction::SelectQuietly(_firstSelected);
  for (const Ref<Selectable>& control : GetObject().FindAllBelow<Selectable>())
    if (CanUse(control) && Owns(control)) return UIStaticFunction::SelectQuietly(control);
}

bool MenuScreen::Owns(const Ref<Selectable>& control) const {
  return control && control->FindAbove<MenuScreen>(true) == this;
}

void MenuScreen::Ask(YesNoQuestion question) {
  SetActiveControl(false);
  question.OnYes = Unlocking(std::move(question.OnYes));
  question.OnNo = Unlocking(std::move(question.OnNo));
  ButtonChoiceVariable::Get()->Ask(std::move(question));
}

void MenuScreen::Tell(const std::string& message, Callback<void()> onOk) {
  SetActiveControl(false);
  ButtonChoiceVariable::Get()->ShowConfirmation(
      message, {{Unlocking(std::move(onOk)), GameTextManager::GetText("confirmation-ok")}}, 0);
}

Callback<void()> MenuScreen::Unlocking(Callback<void()> action) {
  return {this, [this, action] {
            SetActiveControl(true);
            SelectLastButton();
            action();
          }};
}

}  // namespace gearlock
