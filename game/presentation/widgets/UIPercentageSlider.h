#pragma once
#include "game/core/Core.h"

namespace engine {
class Label;
class Rectangle;
}  // namespace engine

namespace gearlock {

class SwipeTouchInputDetect;

/// A share from 0 to 1 that moves in tenths, by stick or swipe, while its object is selected.
class UIPercentageSlider : public Component {
  ENGINE_CLASS(UIPercentageSlider, Component)

 public:
  float Value() const { return _currentValue; }
  void SetValue(float value);
  /// Like SetValue, but nobody is told.
  void UpdateVisual(float value);
  void SelectedCheck();
  /// For a press beside it that has a sound of its own.
  void SelectQuietly();
  void OnSwipeTouchAction(float axis);
  void DetectTouchInput(bool detect);
  void RegisterTouchInput();
  void UnregisterTouchInput();

  Callback<void()> OnValueChanged;

 private:
  void OnEnabled() override { RegisterTouchInput(); }
  void OnDisabled() override { UnregisterTouchInput(); }
  void OnUpdate() override;
  bool IsSelected() const;
  void Step(float direction);

  Ref<Rectangle> _fillContainerRT, _fillRT;
  float _minimumFillWidth = 10;
  Ref<Label> _tmpFillText;
  Ref<SwipeTouchInputDetect> _touchInputHandler;
  Ref<SceneObject> _highlight;

  float _inputDelay = 0;  // real seconds until the next step
  float _currentValue = 0;
};

}  // namespace gearlock
