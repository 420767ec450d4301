#pragma once
#include "game/core/Core.h"

namespace gearlock {

/// Scatters the stations on which belts are repaired. In a session the host does, so their template is a network
/// object.
class ConveyorChargingStationManager : public Component {
  ENGINE_CLASS(ConveyorChargingStationManager, Component)

 public:
  void RandomizeStation();

 private:
  Ref<SceneObject> template_;
  int numberOfStation = 4;
};

}  // namespace gearlock
