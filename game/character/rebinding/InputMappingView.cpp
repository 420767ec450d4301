/*
 * Shows the mappings of one category at a time and decides when a press may go further. A redraw
 * refills the rows from the model, hides the waiting window and clears the note. Cancel and
 * sideways input are read each frame, but only while the view has control, which it gives up while
 * a key is awaited or a question is open. Apply and back are checked against the model before
 * their callbacks run. SetupButton has to come before the first redraw, because new rows take
 * their click handler from it.
 */
#include "game/character/rebinding/InputMappingView.h"

#include "engine/animation/Animator.h"
#include "engine/scene/Activity.h"
#include "engine/ui/Button.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/EventSystem.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "game/presentation/text/GameTextManager.h"
#include "game/presentation/widgets/MenuInput.h"
#include "game/presentation/widgets/UIStaticFunction.h"

namespace gearlock {

DESCRIBE(InputMappingView) {
  FIELDS(_templateItem, _currentCategoryTitle, _receivingInputWindow, _receivingInputInformation, _note, _applyButton,
         _defaultButton, _backButton, _leftArrow, _rightArrow, _arrowInactiveColor, _animator);
  REQUIRED(_templateItem, _currentCategoryTitle, _receivingInputWindow, _receivingInputInformation, _note, _applyButton,
           _defaultButton, _backButton, _leftArrow, _rightArrow, _animator);
  REQUIRES(CanvasGroup);
  OPERATIONS(TurnCategory);
}

void InputMappingView::SetupButton(InputMappingItemView::OnClick onClick, Callback<void()> onApply,
                                   Callback<void()> onDefault, Callback<void()> onBack) {
  _onClickAction = std::move(onClick);
  _onApply = std::move(onApply);
  _onBack = std::move(onBack);
  // Apply and back go through a check here first; default goes straight to its callback.
  _applyButton->onClick += {this, &Self::CheckApply};
  _defaultButton->onClick += std::move(onDefault);
  _backButton->onClick += {this, &Self::CheckBack};
}

void InputMappingView::Invalidate() {
  if (!Model()) return;
  _receivingInputWindow->SetActive(false);
  ShowNote("");
  const List<FieldData> fields = Model()->GetFieldFromCurrentCategory();
  // Rows are added but not removed. After a category of 8, one of 5 makes no new rows: the first 5
  // are filled again and the last 3 are switched off.
  while (_createdFields.Count() < fields.Count()) {
    _createdFields.Add(Copy(_templateItem, {.parent = _templateItem->GetObject().Parent()}));
    _createdFields.Last()->SetupOnClick(_onClickAction);
  }
  for (int i = 0; i < _createdFields.Count(); ++i) {
    _createdFields[i]->SetActive(i < fields.Count());
    if (i < fields.Count()) _createdFields[i]->Init(Model(), fields[i]._actionName);
  }
  if (!fields.IsEmpty()) _currentCategoryTitle->SetText(GameTextManager::GetText(fields.First()._category));
  // The arrows turn pale at the ends, although turning from there still goes round.
  _leftArrow->SetColor(Model()->IsPrevCategoryAvailable() ? Color::White() : _arrowInactiveColor);
  _rightArrow->SetColor(Model()->IsNextCategoryAvailable() ? Color::White() : _arrowInactiveColor);
  BaseView::Invalidate();
}

void InputMappingView::SelectFirstButton() {
  // Rows are filled from the front, so the first one is on show whenever the category has a field.
  if (!_createdFields.IsEmpty()) Select(_createdFields.First());
}

void InputMappingView::Select(Ref<Component> control) { UIStaticFunction::SelectQuietly(control); }

void InputMappingView::SetControlable(bool isControlable) {
  _controlable = isControlable;
  // Sideways input is released as well, even if a category turn was still holding it.
  _skipInput = false;
  Find<CanvasGroup>()->SetInteractable(isControlable);
  if (!isControlable) EventSystem::ClearFocus();
}

void InputMappingView::ShowReceivingInputWindow(const InputMappingItemView& item) {
  _receivingInputInformation->SetText(
      FormatPattern(GameTextManager::GetText("mapping-press"), item.FieldName(), item.KeyboardKey()));
  _receivingInputWindow->SetActive(true);
}

void InputMappingView::ShowNote(const std::string& note) { _note->SetText(note); }

void InputMappingView::OnUpdate() {
  if (!_controlable || !Model()) return;
  if (MenuInput::TakePress(InputButtons::UICancel)) return CheckBack();
  const int direction = MenuInput::Direction(InputButtons::UIHorizontal, 0.3f);
  // Only a selected row lets sideways input turn the category; on the buttons for apply, default
  // and back it does nothing here.
  if (direction != 0 && !_skipInput && IsAnItemSelected()) TurnCategory(direction);
}

bool InputMappingView::IsAnItemSelected() const {
  const Ref<EventSystem> events = EventSystem::Current();
  return events && events->Selected() && events->Selected()->Find<InputMappingItemView>();
}

void InputMappingView::TurnCategory(int direction) {
  // Content can call this directly, without passing the check in OnUpdate, so control is checked
  // here too.
  if (!_controlable) return;
  if (direction > 0)
    Model()->NextCategory();
  else
    Model()->PreviousCategory();
  _animator->SetTrigger(direction > 0 ? "toRight" : "toLeft");
  UIStaticFunction::OnButtonSelect();
  _turning.Stop();  // two quick clicks
  _turning = StartRoutine(CategoryUpdated());
}

Routine InputMappingView::CategoryUpdated() {
  Invalidate();
  Activity turn(*this);
  // Holds sideways input for 1 + 24 = 25 frames, so that a direction kept down doesn't race
  // through the categories.
  turn.Set(this, &Self::_skipInput, true);
  EventSystem::ClearFocus();
  co_await NextFrame();
  SelectFirstButton();
  co_await Frames(24);
}

void InputMappingView::CheckApply() {
  if (Model()->IsAllAssigned()) {
    UIStaticFunction::OnButtonConfirm();
    return _onApply();
  }
  // The model doesn't save while a mapping has no key, so the only answer leads back to the
  // screen.
  const Callback<void()> stay{this, [this] { TakeBackControl(_applyButton); }};
  Ask("MappingNotAssignedError", {{stay, GameTextManager::GetText("confirmation-ok")}});
}

void InputMappingView::CheckBack() {
  if (!Model()->IsDirty) {
    UIStaticFunction::OnButtonConfirm();
    return _onBack();
  }
  const Callback<void()> stay{this, [this] { TakeBackControl(_backButton); }};
  // Yes closes the screen with its controls still off; they are switched on at the next opening.
  Ask("MappingRevertAll",
      {{stay, GameTextManager::GetText("confirmation-no")}, {_onBack, GameTextManager::GetText("confirmation-yes")}});
}

void InputMappingView::Ask(const std::string& textId, List<ChoiceData> choices) {
  // Control goes first, so that a press meant for the question is not also read as cancel by this
  // view.
  SetControlable(false);
  UIStaticFunction::OnButtonNegative();
  ButtonChoiceVariable::Get()->ShowConfirmation(GameTextManager::GetText(textId), std::move(choices), 0);
}

void InputMappingView::TakeBackControl(Ref<Button> selected) {
  // Every answer that stays on the screen has to come through here, or the view would go on
  // ignoring input.
  SetControlable(true);
  Select(selected);
}

}  // namespace gearlock
