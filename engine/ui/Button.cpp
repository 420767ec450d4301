#include "engine/ui/Button.h"

#include "engine/object/Describe.h"

namespace engine {

DESCRIBE(Button) {
  FIELDS(onClick);
  OPERATIONS(Click);
}

void Button::Click() {
  if (IsActiveAndEnabled() && IsInteractable()) onClick.Invoke();
}
void Button::OnPointerClick(const PointerEvent& event) {
  if (event.button == PointerButton::Left) Click();
}
void Button::OnSubmit(const UiEvent&) { Click(); }

}  // namespace engine
