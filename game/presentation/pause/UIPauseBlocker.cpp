/*
 * Answers whether pausing is blocked: for a client, or while `_activeBlocker` holds anything.
 */
#include "game/presentation/pause/UIPauseBlocker.h"

#include "engine/object/Describe.h"
#include "game/session/Role.h"

namespace gearlock {

DESCRIBE(UIPauseBlocker) {}

bool UIPauseBlocker::IsPauseCurrentlyBlocked() { return Role::IsClient() || !_activeBlocker->IsEmpty(); }

}  // namespace gearlock
