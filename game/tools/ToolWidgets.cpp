/*
 * Helpers shared by the tools' screens: captions, copied buttons, drop-down options, keyboard
 * motion and a question before an action.
 */
#include "game/tools/ToolWidgets.h"

#include "engine/input/Input.h"
#include "engine/ui/Button.h"
#include "engine/ui/DropDown.h"
#include "engine/ui/Label.h"
#include "game/data/definitions/ButtonChoiceVariable.h"

namespace gearlock {

DESCRIBE(ConfirmedAction) {
  FIELDS(_question, _onConfirmed);
  OPERATIONS(Ask);
}
DESCRIBE(SceneLink) { OPERATIONS(Open); }

void SetCaption(const Component& control, const std::string& text) {
  // A control without a label is left as it is.
  if (const Ref<Label> label = control.FindBelow<Label>(true)) label->SetText(text);
}

Ref<Button> AddButton(const Ref<Button>& original, const std::string& caption, Callback<void()> onClick) {
  const Ref<Button> button = CopyBeside(original);
  button->GetObject().SetName(caption);
  SetCaption(*button, caption);
  button->onClick += std::move(onClick);
  return button;
}

void SetOptions(DropDown& dropDown, const List<std::string>& texts) {
  dropDown.ClearOptions();
  dropDown.AddOptions(texts);
}

Vector2 KeyboardMotion() {
  const auto axis = [](KeyCode less, KeyCode more) {
    if (Input::Current().GetKey(less)) return -1.0f;
    return Input::Current().GetKey(more) ? 1.0f : 0.0f;
  };
  // Each axis is worked out alone and the diagonal is not shortened: D and W with Left Shift give
  // (2, 2), a length of about 2.8.
  return Vector2(axis(KeyCode::A, KeyCode::D), axis(KeyCode::S, KeyCode::W)) * KeyboardHaste();
}

float KeyboardHaste() { return Input::Current().GetKey(KeyCode::LeftShift) ? 2 : 1; }

// Only OnYes is given, so any other answer leaves _onConfirmed unraised. The event is read when
// the answer comes, not when the question is asked.
void ConfirmedAction::Ask() {
  const Callback<void()> confirm{this, [this] { _onConfirmed(); }};
  ButtonChoiceVariable::Get()->Ask({.Text = _question, .OnYes = confirm});
}

}  // namespace gearlock
