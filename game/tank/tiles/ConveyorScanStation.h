#pragma once
#include "game/core/Core.h"

namespace gearlock {

/// Scans a belt that is put on it, which a hologram then repeats elsewhere.
/// Unfinished: it has only its place, for tutorials to point at.
class ConveyorScanStation : public Component {
  ENGINE_CLASS(ConveyorScanStation, Component)
};

}  // namespace gearlock
