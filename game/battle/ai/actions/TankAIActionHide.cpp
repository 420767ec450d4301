#include "game/battle/ai/actions/TankAIActionHide.h"

#include "game/battle/ai/TankAIPatternController.h"
#include "game/battle/status/TankShell.h"

namespace gearlock {

DESCRIBE(TankAIActionHide) { FIELDS(_seconds); }

void TankAIActionHide::StartAction(TankAIPatternController&) {
  if (const Ref<TankShell> shell = SceneManager::FindFirst<TankShell>()) shell->Close(_seconds);
}

/// A hit that makes it hide needs no such sign: this is for a tank that has to finish something first.
void TankAIActionHide::Announce(TankAIPatternController& controller) const {
  controller.StartAnimation({EReplaceAnimType::SetOverrideOneTime, "Tank_Ducking"});
}

}  // namespace gearlock
