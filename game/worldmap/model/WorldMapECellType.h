#pragma once
#include "engine/object/Enum.h"

namespace gearlock {

/// The tank drives on roads only; empty cells carry terrain and decorations.
ENGINE_ENUM(WorldMapECellType, Empty, Road, Enemy);

}  // namespace gearlock
