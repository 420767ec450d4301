/*
 * Routes selection and navigation of a button through the event system of a provider, so that
 * several selections can exist side by side. OnWake finds the provider, and the four Find methods
 * prefer its neighbours over those of the plain button.
 */
#include "game/presentation/widgets/MultiButton.h"

#include "engine/object/Describe.h"
#include "game/core/input/SablewickEventSystem.h"

namespace gearlock {

DESCRIBE(MultiButton) { FIELDS(eventSystem); }

void MultiButton::OnWake() {
  Button::OnWake();
  _provider = Find<SablewickEventSystemProvider>();
  // Overrides the field's own value. Without a provider that value stays.
  if (_provider) eventSystem = _provider->eventSystem;
}

void MultiButton::Select() {
  // A selection already under way in this event system isn't interrupted by a second one.
  if (eventSystem && !eventSystem->IsSelecting()) eventSystem->Select(&GetObject());
}

void MultiButton::OnPointerDown(const PointerEvent& event) {
  if (event.button != PointerButton::Left) return;
  // The button is selected in its own event system before the base class handles the press.
  if (IsInteractable() && navigation.mode != NavigationMode::None && eventSystem)
    eventSystem->Select(&GetObject(), event);
  Button::OnPointerDown(event);
}

Ref<Selectable> MultiButton::FindSelectableOnUp() {
  // The provider's neighbour wins even where the button has a link of its own.
  return _provider && _provider->upSelectable ? _provider->upSelectable : Button::FindSelectableOnUp();
}

Ref<Selectable> MultiButton::FindSelectableOnDown() {
  return _provider && _provider->downSelectable ? _provider->downSelectable : Button::FindSelectableOnDown();
}

Ref<Selectable> MultiButton::FindSelectableOnLeft() {
  return _provider && _provider->leftSelectable ? _provider->leftSelectable : Button::FindSelectableOnLeft();
}

Ref<Selectable> MultiButton::FindSelectableOnRight() {
  return _provider && _provider->rightSelectable ? _provider->rightSelectable : Button::FindSelectableOnRight();
}

}  // namespace gearlock
