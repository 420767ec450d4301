#pragma once
#include "engine/ui/Selectable.h"
#include "game/core/Core.h"

namespace gearlock {

class SwipeTouchInputDetect;

/// A control that goes through its choices by left and right, or by swipes, while it is selected.
class StepSelector : public Selectable {
  ENGINE_CLASS(StepSelector, Selectable)

 public:
  /// The next choice for a positive distance, else the one before.
  void OnSwipeTouchAction(float distance);
  void SelectedCheck();
  void DetectTouchInput(bool detect);

 protected:
  /// 1 or -1.
  virtual void Step(int direction) {}
  /// Writes the present choice; also after a change of language.
  virtual void UpdateText() {}
  /// Goes round at both ends.
  static int Wrap(int index, int count) { return count > 0 ? (index % count + count) % count : 0; }

  void OnStart() override;
  void OnEnabled() override;
  void OnDisabled() override;
  void OnUpdate() override;

  Callback<void()> _onChanged;  // after every step

 private:
  void OnLanguageChange(std::string eventName);

  Ref<SwipeTouchInputDetect> _touchInputHandler;
  Ref<SceneObject> _highlight;
  Ref<ControlEvents> _lessArrow, _moreArrow;  // for a mouse or a finger

  float _inputDelay = 0;  // real seconds until the next step: the settings also open during a pause
};

}  // namespace gearlock
