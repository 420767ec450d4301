/*
 * Shows one question at a time and runs the action of the chosen answer. The controller binds a
 * fresh model to a view that it copies once and reuses; the view fills its buttons, pops in and
 * accepts answers only once `reaction` is set. `IsDeactive` turns true as closing begins, before
 * the pop-out ends, and guards against callbacks and a routine that may still arrive. A pause
 * takes input away from an open question and gives it back afterwards.
 */
#include "game/presentation/screens/UIConfirmationController.h"

#include "engine/object/Describe.h"
#include "engine/ui/Button.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/EventSystem.h"
#include "engine/ui/Label.h"
#include "game/core/input/InputButtons.h"
#include "game/core/observable/Variables.h"
#include "game/core/tweens/LumapanePopupElement.h"
#include "game/core/util/Singleton.h"
#include "game/data/registry/PauseExtension.h"
#include "game/data/registry/PlayerDataSet.h"
#include "game/data/registry/VariableGetter.h"
#include "game/presentation/widgets/UINavigatorSetter.h"
#include "game/presentation/widgets/UIStaticFunction.h"

namespace gearlock {

static BoolVariable& IsPaused() { return *PauseExtension::GetPauseVariable(); }

DESCRIBE(UIConfirmationView) {
  FIELDS(_canvasGroup, _choiceButton, _description, _navigattorSetter, _popupElement);
  REQUIRED(_canvasGroup, _choiceButton, _description, _navigattorSetter);
  OPERATIONS(Cancel);
}

void UIConfirmationView::PostAwake() {
  // `i` is copied into each handler, so a button keeps its own index into the choices.
  for (int i = 0; i < _choiceButton.Count(); ++i) _choiceButton[i]->onClick += {this, [this, i] { Choose(i); }};
}

/// The press that has opened the question doesn't answer it.
void UIConfirmationView::Choose(int index) {
  if (reaction) Answer(Model()->GetChoices()[index].Action);
}

void UIConfirmationView::Invalidate() {
  if (!Model()) return;
  _description->SetText(Model()->GetDescription());
  const List<ChoiceData>& choices = Model()->GetChoices();
  for (int i = 0; i < _choiceButton.Count(); ++i) {
    Button& button = *_choiceButton[i];
    // With three buttons and two choices, the third is hidden and its labels are left alone.
    button.SetActive(i < choices.Count());
    if (i >= choices.Count()) continue;
    for (const Ref<Label>& label : button.GetObject().FindAllBelow<Label>(true)) label->SetText(choices[i].Text);
  }
  BaseView::Invalidate();
}

void UIConfirmationView::Activate() {
  // An answer may ask the next question while this view still pops out; that movement is ended
  // before a new one begins.
  if (_popupElement) _popupElement->ForceComplete();
  // Activating an open view again must not subscribe to the pause a second time.
  if (std::exchange(IsDeactive, false)) IsPaused().SetOnValueChange({this, &Self::OnPause});
  reaction = false;
  // A question closed during a pause has left the group without input.
  _canvasGroup->SetInteractable(true);
  _canvasGroup->SetBlocksPointer(true);
  if (_popupElement) {
    _popupElement->PopIn({this, &Self::Appear}, {this, &Self::TakeInput});
    return;
  }
  Appear();
  TakeInput();
}

void UIConfirmationView::Appear() {
  BaseView::Activate();
  StartRoutine(SelectFirstButton());
}

Routine UIConfirmationView::SelectFirstButton() {
  co_await NextFrame();
  // The question may have been closed during the frame's wait.
  if (IsDeactive || !Model() || Model()->GetChoices().IsEmpty()) co_return;
  // While the view still pops in, the buttons can be selected, but Choose ignores a press until
  // TakeInput.
  SetButtonsInteractable(true);
  _navigattorSetter->SetNavigation();
  UIStaticFunction::SelectQuietly(_choiceButton.First());
}

void UIConfirmationView::TakeInput() {
  if (IsDeactive) return;
  SetButtonsInteractable(true);
  _navigattorSetter->SetNavigation();
  reaction = true;
}

void UIConfirmationView::SetButtonsInteractable(bool isInteractable) {
  for (const Ref<Button>& button : _choiceButton) button->SetInteractable(isInteractable);
}

void UIConfirmationView::OnUpdate() {
  if (reaction && VariableGetter::GetActivePlayerDataSet()->TakePress(InputButtons::UICancel)) Cancel();
}

void UIConfirmationView::Cancel() {
  if (!reaction || IsPaused().Value() || !Model()) return;
  // Without a cancel choice the press does nothing and the question stays.
  if (const std::optional<ChoiceData> choice = Model()->GetCancelChoice()) Answer(choice->Action);
}

/// Closes first, so that the answer may ask the next question.
void UIConfirmationView::Answer(Callback<void()> action) {
  if (IsDeactive) return;
  Deactivate();
  // The copy held in `action` stays valid even if the next question replaces the choices.
  action();
}

void UIConfirmationView::Deactivate() {
  if (std::exchange(IsDeactive, true)) return;
  IsPaused().UnsetOnValueChange({this, &Self::OnPause});
  reaction = false;
  SetButtonsInteractable(false);
  if (_popupElement)
    _popupElement->PopOut({}, {this, [this] { BaseView::Deactivate(); }});
  else
    BaseView::Deactivate();
}

void UIConfirmationView::OnPause() {
  const bool takesInput = !IsPaused().Value();
  _canvasGroup->SetInteractable(takesInput);
  _canvasGroup->SetBlocksPointer(takesInput);
  if (takesInput) EventSystem::Focus(&_choiceButton.First()->GetObject());
}

DESCRIBE(UIConfirmationController) { OPERATIONS(Open, Close); }

void UIConfirmationController::OnWake() {
  if (!_instance) KeepAcrossLoadsIfRoot(GetObject());
  _instance = this;
}

void UIConfirmationController::Open() {
  if (!_instance) _instance = this;
  // Of several controllers told to open, only the instance shows the question.
  if (_instance.Get() != this) return;
  if (!_view) _view = Copy(ViewTemplate(), {.parent = &GetObject()})->Find<UIConfirmationView>();
  _view->Bind(Make<UIConfirmationModel>(ButtonChoiceVariable::Get()));
  _view->Activate();
}

void UIConfirmationController::Close() {
  if (_view) _view->Deactivate();
}

void UIConfirmationController::ForceClose() {
  if (_instance) _instance->Close();
}

bool UIConfirmationController::IsOpen() { return _instance && _instance->_view && _instance->_view->IsOpen(); }

}  // namespace gearlock
