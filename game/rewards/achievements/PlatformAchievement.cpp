/*
 * Appends one line to a text for every progress reported, and that text is emptied in the late
 * update, so it covers one frame.
 */
#include "game/rewards/achievements/PlatformAchievement.h"

#include "engine/data/Text.h"
#include "engine/object/Describe.h"

namespace gearlock {

DESCRIBE(PlatformAchievement) {}
DESCRIBE(GenericAchievementController) {}
DESCRIBE(PS4AchievementController) {}
DESCRIBE(XboxAchievementController) {}

void PlatformAchievement::SetAchievementProgress(const std::string& stringId, int, float progress) {
  debugs += FormatPattern("Achievement progress {0} {1}\n", stringId, progress);
}

}  // namespace gearlock
