/*
 * Turns arrow clicks, swipes and horizontal menu input into single steps through a list of
 * choices. All three routes meet in OnSwipeTouchAction, which restarts the repeat delay, lets the
 * subclass move in Step, has the text rewritten and then calls _onChanged. Menu input and swipe
 * detection depend on the control being selected, which OnUpdate checks in each frame.
 */
#include "game/scenes/settings/StepSelector.h"

#include "engine/ui/Image.h"
#include "game/core/events/GameEvent.h"
#include "game/core/input/SwipeTouchInputDetect.h"
#include "game/presentation/widgets/MenuInput.h"
#include "game/presentation/widgets/UIStaticFunction.h"

namespace gearlock {

DESCRIBE(StepSelector) {
  FIELDS(_touchInputHandler, _highlight, _lessArrow, _moreArrow);
  OPERATIONS(OnSwipeTouchAction, SelectedCheck, DetectTouchInput);
}

void StepSelector::OnStart() {
  const auto wire = [this](const Ref<ControlEvents>& arrow, float step) {
    if (!arrow) return;
    arrow->onPointerDown += {this, [this] { UIStaticFunction::SelectQuietly(this); }};  // a swipe may begin there
    arrow->onPointerClick += {this, [this, step] { OnSwipeTouchAction(step); }};
  };
  wire(_lessArrow, -1);
  wire(_moreArrow, 1);
}

void StepSelector::OnEnabled() {
  Selectable::OnEnabled();
  // The text is written again on enabling, because a language change is not heard while the
  // control is disabled.
  GameEventRelayer::OnRelay() += {this, &Self::OnLanguageChange};
  if (_touchInputHandler) _touchInputHandler->RegisterSwipeAction({this, &Self::OnSwipeTouchAction});
  UpdateText();
}

void StepSelector::OnDisabled() {
  Selectable::OnDisabled();
  GameEventRelayer::OnRelay() -= {this, &Self::OnLanguageChange};
  if (_touchInputHandler) _touchInputHandler->UnregisterSwipeAction({this, &Self::OnSwipeTouchAction});
}

void StepSelector::OnUpdate() {
  SelectedCheck();
  DetectTouchInput(IsSelected());
  // A held direction steps at once and then after each 0.3 real seconds; letting go clears the
  // delay, so a new press steps in the same frame.
  _inputDelay -= Time::UnscaledDelta();
  if (!IsSelected() || !IsInteractable()) return;
  const int direction = MenuInput::Direction(InputButtons::UIHorizontal, 0.3f);
  if (direction == 0) _inputDelay = 0;  // quick taps all count
  if (direction == 0 || _inputDelay > 0) return;
  UIStaticFunction::OnButtonSelect();
  OnSwipeTouchAction(static_cast<float>(direction));
}

void StepSelector::OnSwipeTouchAction(float distance) {
  _inputDelay = 0.3f;
  // Just the sign counts: 0.2 and 40 are both one step forward, and 0 is a step back.
  Step(distance > 0 ? 1 : -1);
  UpdateText();
  _onChanged();
}

void StepSelector::SelectedCheck() {
  if (_highlight) _highlight->Find<Image>()->SetEnabled(IsSelected());
}

void StepSelector::DetectTouchInput(bool detect) {
  if (_touchInputHandler) _touchInputHandler->SetDetectInput(detect);
}

void StepSelector::OnLanguageChange(std::string eventName) {
  if (eventName == "Trigger_Language_Changed") UpdateText();
}

}  // namespace gearlock
