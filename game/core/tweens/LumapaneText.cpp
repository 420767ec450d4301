/*
 * Writes a text or a counting number into its label and runs a callback once the value shows. A
 * text is written at once with a short swell, while a number is tweened through ShowNumber. Both
 * end in CompleteAnimation, which shows the target and empties the callback before running it, so
 * that the callback may set a new value.
 */
#include "game/core/tweens/LumapaneText.h"

#include "game/presentation/widgets/LektExtenstions.h"

namespace gearlock {

DESCRIBE(LumapaneLabel) {
  FIELDS(DurationTextChange);
  OPERATIONS(CompleteAnimation);
}
DESCRIBE(LumapaneText) { OPERATIONS(SetText); }
DESCRIBE(LumapaneTextInt) {
  FIELDS(ChangeEase);
  OPERATIONS(SetImmediateValue, SetNumber);
}

void LumapaneLabel::CompleteAnimation(bool showTarget) {
  if (showTarget) ShowTarget();
  std::exchange(_onCompleteAction, {})();
}

void LumapaneLabel::Show(const std::string& text) { LektExtenstions::DuplicatedSetText(DisplayText(), text); }

void LumapaneLabel::Pop(float seconds) {
  _pop.Kill();
  _pop = Tween::Scale(this, 1, seconds).SetFrom(Vector3(1.2f, 1.2f, 1)).SetEase(Ease::InQuad);
}

void LumapaneLabel::OnDisabled() {
  // Hiding the label jumps to the target and releases the waiting callback. Before a first value
  // there is no target, so the label keeps its text.
  if (_hasInitialized && !IsBeingDestroyed()) CompleteAnimation(true);
}

void LumapaneText::SetValue(const std::string& value, Callback<void()> onComplete) {
  // AnimatesChange comes first, so that an unchanged text also counts as the first value.
  if (AnimatesChange() && value != _currentText) Pop(0.2f);
  _currentText = value;
  _onCompleteAction = std::move(onComplete);
  CompleteAnimation(true);
}

void LumapaneTextInt::SetImmediateValue(int value) {
  _hasInitialized = true;
  _currentTargetValue = value;
  _pop.Kill();
  GetObject().SetLocalScale({1, 1, 1});
  CompleteAnimation(true);
}

void LumapaneTextInt::SetValue(int value, Callback<void()> onComplete) {
  // Releases the earlier callback without jumping to the old target: a count from 0 to 100 that
  // stands at 60 goes on from 60 to the new number.
  CompleteAnimation(false);
  _onCompleteAction = std::move(onComplete);
  // A screen that redraws every frame must not start the same count anew each time.
  if (_activeTween.IsActive() && value == _currentTargetValue) return;

  _currentTargetValue = value;
  if (!AnimatesChange() || value == _currentDisplayedValue) return CompleteAnimation(true);
  _activeTween.Kill();
  _activeTween = Tween::To(this, &Self::_currentDisplayedValue, &Self::ShowNumber, value, DurationTextChange)
                     .SetEase(ChangeEase)
                     .OnEnd({this, [this] { CompleteAnimation(true); }});
  Pop(DurationTextChange);
}

void LumapaneTextInt::ShowTarget() {
  // A count left running would overwrite the target with its next step.
  _activeTween.Kill();
  ShowNumber(_currentTargetValue);
}

void LumapaneTextInt::ShowNumber(int value) {
  _currentDisplayedValue = value;
  Show(std::to_string(value));
}

}  // namespace gearlock
