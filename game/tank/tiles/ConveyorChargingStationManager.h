#pragma once
#include "game/core/Core.h"

namespace gearlock {

/// Scatters the stations on which belts are repaired.
class ConveyorChargingStationManager : public Component {
  ENGINE_CLASS(ConveyorChargingStationManager, Component)

 public:
  void RandomizeStation();

 private:
  Ref<SceneObject> template_;
  int numberOfStation = 4;
};

}  // namespace gearlock
