#pragma once
#include "engine/net/NetworkBehaviour.h"
#include "game/core/Core.h"

namespace gearlock {

/// The cell on which a scan station projects its belt. A cannon keeps its entrance on that side open.
/// Unfinished: it projects nothing yet.
class ConveyorHologramResultBox : public NetworkBehaviour {
  ENGINE_CLASS(ConveyorHologramResultBox, NetworkBehaviour)
};

}  // namespace gearlock
