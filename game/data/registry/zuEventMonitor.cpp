/*
 * Records tutorial progress for other code to read: an input lock and a set of research flags.
 * Both are only ever set here, not reset.
 */
#include "game/data/registry/zuEventMonitor.h"

#include "game/data/registry/TutorialExtension.h"

namespace gearlock {

void zuEventMonitor::SetInputLock() {
  const std::string playing = TutorialExtension::GetPlayingTutorial();
  if (playing == "Tutorial_Opening_1" || playing == "Tutorial_Opening_2") InputLock = true;
}

void zuEventMonitor::SetResearchEventFlag(std::string_view eventName) {
  if (eventName == "Trigger_Tutorial_Research_TabletCutscene_End")
    *Search_Tutrial_Event_Moniter |= kTabletCutsceneEnded;
  else if (eventName == "Trigger_Tutorial_Research_BoughtItemCutscene_End")
    *Search_Tutrial_Event_Moniter |= kBoughtItemCutsceneEnded;
}

}  // namespace gearlock
