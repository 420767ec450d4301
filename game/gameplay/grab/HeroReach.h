#pragma once
#include "engine/net/Player.h"
#include "game/core/Core.h"

namespace gearlock {

/// Whether that peer may take, repair, hit or go through something at one of these places. A client needs its hero
/// there, and not for a single frame.
bool MayReach(PlayerRef sender, const List<Vector3>& places);
inline bool MayReach(PlayerRef sender, const Vector3& place) { return MayReach(sender, List<Vector3>{place}); }

}  // namespace gearlock
