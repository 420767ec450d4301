/*
 * Keeps a share from 0 to 1 and shows it as a bar and a percentage. Stick and swipe both pass
 * through Step to SetValue, which redraws before it calls OnValueChanged. OnUpdate polls the stick
 * only while the object is selected, and tells the swipe detector whether to listen.
 */
#include "game/presentation/widgets/UIPercentageSlider.h"

#include "engine/object/Describe.h"
#include "engine/ui/EventSystem.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "engine/ui/Rectangle.h"
#include "game/core/input/InputButtons.h"
#include "game/core/input/SwipeTouchInputDetect.h"
#include "game/presentation/widgets/MenuInput.h"
#include "game/presentation/widgets/UIStaticFunction.h"

namespace gearlock {

constexpr float kStepsInAll = 10, kStepSeconds = 0.15f, kDeadZone = 0.3f;

DESCRIBE(UIPercentageSlider) {
  FIELDS(_fillContainerRT, _fillRT, _minimumFillWidth, _tmpFillText, _touchInputHandler, _highlight);
  REQUIRED(_fillContainerRT, _fillRT, _tmpFillText);
  OPERATIONS(SetValue, UpdateVisual, SelectedCheck, DetectTouchInput, OnSwipeTouchAction, SelectQuietly);
}

void UIPercentageSlider::SetValue(float value) {
  UpdateVisual(value);
  // Comes last, so that a listener reading Value gets the new share.
  OnValueChanged();
}

void UIPercentageSlider::UpdateVisual(float value) {
  _currentValue = value;
  // With a minimum of 10 and a container 210 wide, 0.5 gives 110. Zero skips the minimum and
  // empties the bar, while the smallest share above it still shows.
  _fillRT->SetWidth(value > 0 ? LerpUnclamped(_minimumFillWidth, _fillContainerRT->Width(), value) : 0);
  _tmpFillText->SetText(std::to_string(RoundToInt(value * 100)) + "%");
}

bool UIPercentageSlider::IsSelected() const {
  return EventSystem::Current() && EventSystem::Current()->Selected() == &GetObject();
}

void UIPercentageSlider::SelectQuietly() { UIStaticFunction::SelectQuietly(this); }

void UIPercentageSlider::SelectedCheck() {
  if (_highlight) _highlight->Find<Image>()->SetEnabled(IsSelected());
}

void UIPercentageSlider::OnUpdate() {
  // These two run before the return below, so that losing the selection also turns off highlight
  // and swipes.
  SelectedCheck();
  DetectTouchInput(IsSelected());
  if (!IsSelected()) return;
  // Holding the stick repeats the step at this pace instead of once a frame. Real time is counted,
  // so the slider also works while game time is stopped. The frame that ends the delay doesn't
  // step yet.
  if (_inputDelay > 0) {
    _inputDelay -= Time::UnscaledDelta();
    return;
  }
  const int direction = MenuInput::Direction(InputButtons::UIHorizontal, kDeadZone);
  if (direction == 0) return;
  UIStaticFunction::OnButtonSelect();
  _inputDelay = kStepSeconds;
  Step(static_cast<float>(direction));
}

// Only the sign of the swipe counts, not its length: each call is one step.
void UIPercentageSlider::OnSwipeTouchAction(float axis) { Step(axis > 0 ? 1 : -1); }

void UIPercentageSlider::Step(float direction) {
  // Steps are relative and don't snap to tenths: 0.25 goes to 0.35. At either end the value stays,
  // but OnValueChanged is still called.
  const float next = Clamp01(_currentValue + direction / kStepsInAll);
  SetValue(next < 0.001f ? 0 : next);  // tenths don't add up exactly, and 0 means "off"
}

void UIPercentageSlider::DetectTouchInput(bool detect) {
  if (_touchInputHandler) _touchInputHandler->SetDetectInput(detect);
}

void UIPercentageSlider::RegisterTouchInput() {
  if (_touchInputHandler) _touchInputHandler->RegisterSwipeAction({this, &Self::OnSwipeTouchAction});
}

void UIPercentageSlider::UnregisterTouchInput() {
  if (_touchInputHandler) _touchInputHandler->UnregisterSwipeAction({this, &Self::OnSwipeTouchAction});
}

}  // namespace gearlock
