/*
 * Raises the UI's sound channels, with a one-time flag that mutes a single selection.
 */
#include "game/presentation/widgets/UIStaticFunction.h"

#include "engine/ui/EventSystem.h"
#include "game/core/events/GameEvent.h"

namespace gearlock {

void UIStaticFunction::OnButtonSelect() {
  // The flag is cleared whether or not it was set.
  if (!std::exchange(*_skipFirstSelect, false)) RaiseIfSet(UISelectTrigger());
}
void UIStaticFunction::OnButtonConfirm() { RaiseIfSet(UIConfirmTrigger()); }
void UIStaticFunction::OnButtonNegative() { RaiseIfSet(UICancelTrigger()); }
void UIStaticFunction::OnButtonPositive() { RaiseIfSet(UIPositiveTrigger()); }

void UIStaticFunction::SelectQuietly(const Ref<Component>& control) {
  SkipFirstSelect();
  EventSystem::Focus(control);
  // Cleared here in case Focus caused no select sound; a leftover flag would mute the next real
  // selection.
  _skipFirstSelect = false;
}

}  // namespace gearlock
