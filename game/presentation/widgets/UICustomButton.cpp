/*
 * Turns a button's selection, pointer entry and click into raised game events and calls to
 * listeners. Selection and pointer entry share Announce, and with it the one flag that silences
 * the next of them. Clicks go their own way and ignore that flag.
 */
#include "game/presentation/widgets/UICustomButton.h"

#include "engine/object/Describe.h"
#include "engine/ui/Button.h"
#include "game/core/events/GameEvent.h"
#include "game/presentation/widgets/UIStaticFunction.h"

namespace gearlock {

DESCRIBE(UICustomButton) {
  FIELDS(_onSelects, _eventRaisedOnSelect, _onPointerEnters, _eventRaisedOnEnter, _eventRaisedOnClicked);
  OPERATIONS(PlayDefaultOnSelectSound, SkipNextOnSelect, OnClicked);
}

Ref<Button> UICustomButton::GetButton() const { return Find<Button>(); }

void UICustomButton::OnEnabled() {
  // OnClicked is added once, or each enabling would raise the click channels one more time.
  // Without a button the flag stays false, so the next enabling looks again.
  if (GetButton() && !std::exchange(isInitialized, true)) GetButton()->onClick += {this, &Self::OnClicked};
}

void UICustomButton::AddOnSelect(Callback<void()> action) {
  _onSelects += action;
  _onPointerEnters += action;
}

void UICustomButton::RemoveOnSelect(const Callback<void()>& action) {
  // Undoes both additions of AddOnSelect.
  _onSelects -= action;
  _onPointerEnters -= action;
}

void UICustomButton::PlayDefaultOnSelectSound() { UIStaticFunction::OnButtonSelect(); }

void UICustomButton::OnSelect(const UiEvent&) { Announce(_eventRaisedOnSelect, _onSelects); }
void UICustomButton::OnPointerEnter(const PointerEvent&) { Announce(_eventRaisedOnEnter, _onPointerEnters); }

void UICustomButton::Announce(const List<Ref<GameEvent>>& channels, const WiredEvent<>& listeners) {
  // Reading the flag also clears it, so a skipped call suppresses channels and listeners together,
  // and the one after it is announced.
  if (std::exchange(_skipNextOnSelect, false)) return;
  for (const Ref<GameEvent>& channel : channels) RaiseIfSet(channel);
  listeners();
}

void UICustomButton::OnClicked() {
  for (const Ref<GameEvent>& channel : _eventRaisedOnClicked) RaiseIfSet(channel);
}

}  // namespace gearlock
