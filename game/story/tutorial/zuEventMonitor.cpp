/*
 * Records the end of two research cutscenes, recognised by channel name, as separate bits of one
 * value; other names change nothing.
 */
#include "game/story/tutorial/zuEventMonitor.h"

namespace gearlock {

void zuEventMonitor::SetResearchEventFlag(std::string_view eventName) {
  if (eventName == "Trigger_Tutorial_Research_TabletCutscene_End")
    *Search_Tutrial_Event_Moniter |= kTabletCutsceneEnded;
  else if (eventName == "Trigger_Tutorial_Research_BoughtItemCutscene_End")
    *Search_Tutrial_Event_Moniter |= kBoughtItemCutsceneEnded;
}

}  // namespace gearlock
