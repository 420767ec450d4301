/*
 * Blocks the pause on clients and while at least one blocker is enabled. Blockers list themselves,
 * so disabling one doesn't lift another's block.
 */
#include "game/presentation/widgets/UIPauseBlocker.h"

#include "engine/object/Describe.h"
#include "game/session/Role.h"

namespace gearlock {

DESCRIBE(UIPauseBlocker) {}

bool UIPauseBlocker::IsPauseCurrentlyBlocked() { return Role::IsClient() || !_activeBlocker->IsEmpty(); }

Ref<UIPauseBlocker> UIPauseBlocker::Of(SceneObject& object) {
  const Ref<UIPauseBlocker> blocker = object.Find<UIPauseBlocker>();
  return blocker ? blocker : object.Add<UIPauseBlocker>();
}

}  // namespace gearlock
