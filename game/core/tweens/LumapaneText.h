#pragma once
#include "engine/tween/Tween.h"
#include "engine/ui/Label.h"
#include "game/core/Core.h"

namespace gearlock {

/// A label that swells for a moment when its value changes. The first value, and those set while it is hidden, just
/// show.
class LumapaneLabel : public Component {
  ENGINE_CLASS(LumapaneLabel, Component)

 public:
  Ref<Label> DisplayText() const { return Find<Label>(); }
  /// Runs the waiting callback; with the flag the value that it is on its way to shows at once.
  virtual void CompleteAnimation(bool showTarget);

  float DurationTextChange = 0.5f;  // scaled seconds of a count

 protected:
  virtual void ShowTarget() {}
  /// False for the first value and while it is hidden.
  bool AnimatesChange() { return std::exchange(_hasInitialized, true) && GetObject().IsActiveInHierarchy(); }
  void Show(const std::string& text);
  void Pop(float seconds);

  Callback<void()> _onCompleteAction;
  bool _hasInitialized = false;
  Tween _pop;

 private:
  void OnDisabled() override;
};

class LumapaneText : public LumapaneLabel {
  ENGINE_CLASS(LumapaneText, LumapaneLabel)

 public:
  virtual void SetValue(const std::string& value, Callback<void()> onComplete = {});

 private:
  void ShowTarget() override { Show(_currentText); }
  void SetText(const std::string& value) { SetValue(value); }

  std::string _currentText;
};

/// Counts to a new number.
class LumapaneTextInt : public LumapaneLabel {
  ENGINE_CLASS(LumapaneTextInt, LumapaneLabel)

 public:
  virtual void SetImmediateValue(int value);
  /// Takes over from a running count. `onComplete` runs when the number shows, or the next one is set.
  virtual void SetValue(int value, Callback<void()> onComplete = {});

  Ease ChangeEase = Ease::OutExpo;

 private:
  void ShowTarget() override;
  void ShowNumber(int value);
  void SetNumber(int value) { SetValue(value); }

  int _currentDisplayedValue = 0, _currentTargetValue = 0;
  Tween _activeTween;
};

}  // namespace gearlock
