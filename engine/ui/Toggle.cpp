/*
 * Flips a boolean on a left click or a submit while the control is interactable, and shows the
 * matching object. SetOn stores and shows the value before listeners hear of it.
 */
#include "engine/ui/Toggle.h"

#include "engine/object/Describe.h"

namespace engine {

DESCRIBE(Toggle) {
  FIELDS(isOn, mark, offMark, onValueChanged);
  OPERATIONS(SetOn, SetOnWithoutNotice);
}

void Toggle::OnEnabled() {
  Super::OnEnabled();
  Show();
}
void Toggle::Show() {
  if (mark) mark->SetActive(isOn);
  if (offMark) offMark->SetActive(!isOn);
}
void Toggle::SetOnWithoutNotice(bool value) {
  isOn = value;
  Show();
}
void Toggle::SetOn(bool value) {
  // Setting the value it already has tells nobody.
  if (isOn == value) return;
  SetOnWithoutNotice(value);
  onValueChanged.Invoke(isOn);
}
void Toggle::OnPointerClick(const PointerEvent& event) {
  if (event.button == PointerButton::Left) OnSubmit(event);
}
bool Toggle::OnSubmit(const UiEvent&) {
  if (!IsInteractable()) return false;
  SetOn(!isOn);
  return true;
}

}  // namespace engine
