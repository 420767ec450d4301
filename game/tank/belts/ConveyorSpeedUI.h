#pragma once
#include "game/core/Core.h"

namespace gearlock {

class FloatVariable;

/// A dial that shows the belts' speed.
class ConveyorSpeedUI : public Component {
  ENGINE_CLASS(ConveyorSpeedUI, Component)

 private:
  void OnUpdate() override;

  Ref<SceneObject> needle;
  float minRotation = 0, maxRotation = 0;  // degrees
  float minSpeed = 0, maxSpeed = 0;
  Ref<FloatVariable> currentValue;
};

}  // namespace gearlock
