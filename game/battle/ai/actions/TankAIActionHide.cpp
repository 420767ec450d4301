#include "game/battle/ai/actions/TankAIActionHide.h"

#include "game/battle/status/TankShell.h"

namespace gearlock {

DESCRIBE(TankAIActionHide) { FIELDS(_seconds); }

void TankAIActionHide::StartAction(TankAIPatternController&) {
  if (const Ref<TankShell> shell = SceneManager::FindFirst<TankShell>()) shell->Close(_seconds);
}

}  // namespace gearlock
