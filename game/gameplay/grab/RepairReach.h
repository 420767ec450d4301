#pragma once
#include "engine/net/Player.h"
#include "game/core/Core.h"

namespace gearlock {

/// On the host: whether that peer may speak of a repair at this place. A client needs its hero there.
bool MayRepair(PlayerRef sender, const Vector3& place);

}  // namespace gearlock
