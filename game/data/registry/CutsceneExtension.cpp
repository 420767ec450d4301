/*
 * Passes each question on to the current CutscenePlayer; && tests the instance first, so a missing
 * one is not called.
 */
#include "game/data/registry/CutsceneExtension.h"

#include "game/story/cutscene/CutscenePlayer.h"

namespace gearlock {

bool CutsceneExtension::IsCutscenePlaying() {
  return CutscenePlayer::instance && CutscenePlayer::instance->IsCutscenePlaying();
}

bool CutsceneExtension::HasControls() { return CutscenePlayer::instance && CutscenePlayer::instance->HasControls(); }

}  // namespace gearlock
