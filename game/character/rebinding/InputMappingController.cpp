/*
 * Runs the screen for changing keys. Opening it restarts the model, so the player works on a fresh
 * copy of the saved keys, and the view reports presses back to here. Pressing a row starts a
 * routine that takes control from the view, waits for one key and puts it into the working copy.
 * Nothing reaches the save or the live keyboard until apply is pressed.
 */
#include "game/character/rebinding/InputMappingController.h"

#include "engine/input/Input.h"
#include "engine/scene/Activity.h"
#include "game/character/rebinding/InputMappingView.h"
#include "game/core/events/GameEvent.h"
#include "game/core/observable/Variables.h"
#include "game/data/registry/PauseExtension.h"
#include "game/data/registry/VariableGetter.h"
#include "game/presentation/text/GameTextManager.h"
#include "game/presentation/widgets/MenuInput.h"
#include "game/presentation/widgets/UIStaticFunction.h"

namespace gearlock {

DESCRIBE(InputMappingController) { OPERATIONS(Show, InitializeToSave); }

const Shared<InputMappingModel>& InputMappingController::GetModel() {
  // Made on first use, because the saved keys may be put in force long before the screen is
  // opened.
  if (!_model) _model = Make<InputMappingModel>();
  return _model;
}

void InputMappingController::Open(Callback<void()> onClose) {
  _onClose = std::move(onClose);
  GetModel()->RestartModel();
  // The view is kept between openings and wired once; wiring it again would add a second handler
  // to each button.
  if (!_view) {
    _view = Copy(ViewTemplate(), {.parent = &GetObject()})->Find<InputMappingView>();
    _view->SetupButton({this, &Self::OnFieldButtonPressed}, {this, &Self::OnApplyPressed},
                       {this, &Self::OnDefultPressed}, {this, &Self::OnBackPressed});
  }
  _view->Activate();
  _view->Bind(_model);
  _view->SetControlable(true);
  _view->SelectFirstButton();
}

void InputMappingController::OnDisabled() {
  // The view hangs under this object, so while this one is being destroyed the view is left alone.
  if (_view && !IsBeingDestroyed()) _view->Deactivate();
}

void InputMappingController::OnApplyPressed() { _model->SaveMapping(); }

void InputMappingController::OnDefultPressed() {
  // This changes the working copy only; the player still has to apply it.
  _model->SetAssignmentToDefault();
  _view->Invalidate();
}

void InputMappingController::OnBackPressed() {
  _view->Deactivate();
  VariableGetter::GetInputMappingUIClosedEvent()->Raise();
  _onClose();
}

void InputMappingController::OnFieldButtonPressed(Ref<InputMappingItemView> item) { StartRoutine(ReceiveKey(item)); }

Routine InputMappingController::ReceiveKey(Ref<InputMappingItemView> item) {
  Activity listening(*this);
  listening.Switch(_view, &InputMappingView::SetControlable, false);
  _view->ShowReceivingInputWindow(*item);
  co_await NextFrame();  // the key that asked is no answer
  KeyCode key = KeyCode::None;
  // Whoever has no keyboard gets out by cancelling, or by a tap.
  for (bool givesUp = false; key == KeyCode::None && !givesUp;) {
    co_await NextFrame();
    if (PauseExtension::GetIsControllerDisconnectedVariable()->Value()) continue;  // its notice takes all answers
    key = PollKeyboardForAssignment();
    givesUp = MenuInput::TakePress(InputButtons::UICancel) || Input::Current().GetMouseButtonDown(0);
  }
  // Giving up leaves the key at None, which changes no mapping and shows no note.
  const std::string note = key == KeyCode::None ? "" : ChangeButton(item->Id(), key);
  // Redrawing hides the waiting window and also clears the note, so the new note has to come after
  // it.
  _view->Invalidate();
  _view->ShowNote(note);

  // The new key may also be one that moves the selection.
  co_await Frames(10);
  while (Input::Current().GetKey(key)) co_await NextFrame();
  // Control comes back before the row is selected, since losing it had cleared the focus.
  listening.End();
  _view->Select(item);
}

KeyCode InputMappingController::PollKeyboardForAssignment() {
  for (const KeyCode key : Input::Current().KeysDown())
    if (key != KeyCode::AltGr) return key;
  return KeyCode::None;
}

std::string InputMappingController::ChangeButton(const std::string& fieldName, KeyCode key) {
  // A refused key leaves the assignments untouched and gives a text to show. An accepted one gives
  // an empty text even if another mapping lost its key to it; the redrawn list shows that.
  if (!_model->CanBind(key)) {
    UIStaticFunction::OnButtonNegative();
    return FormatPattern(GameTextManager::GetText("mapping-reserved"), KeyName(key), KeyName(KeyCode::Z));
  }
  UIStaticFunction::OnButtonPositive();
  _model->ChangeMapping(fieldName, key);
  return {};
}

}  // namespace gearlock
