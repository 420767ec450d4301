#include "game/replication/CharacterPosSynch.h"

namespace gearlock {

DESCRIBE(CharacterPosSynch) {}

}  // namespace gearlock
