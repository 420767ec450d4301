#pragma once
#include "engine/net/Player.h"
#include "game/core/Core.h"

namespace gearlock {

/// On the host: whether that peer may repair, hit or go through something at this place. A client needs its hero there.
bool MayReach(PlayerRef sender, const Vector3& place);

}  // namespace gearlock
