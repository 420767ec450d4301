#include "engine/ui/Button.h"

#include "engine/object/Describe.h"

namespace engine {

DESCRIBE(Button) {
  FIELDS(onClick);
  OPERATIONS(Click);
}

void Button::Click() { OnSubmit({}); }
void Button::OnPointerClick(const PointerEvent& event) {
  if (event.button == PointerButton::Left) Click();
}
bool Button::OnSubmit(const UiEvent&) {
  if (!IsActiveAndEnabled() || !IsInteractable()) return false;
  onClick.Invoke();
  return true;
}

}  // namespace engine
