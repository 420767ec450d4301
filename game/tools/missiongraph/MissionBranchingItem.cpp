/*
 * Works out a mission's short name and how many missions lie behind it in the graph.
 */
#include "game/tools/missiongraph/MissionBranchingItem.h"

#include "game/data/definitions/MissionSingle.h"

namespace gearlock {

std::string MissionBranchingItem::ShortName() const {
  constexpr std::string_view kPrefix = "Mission_";
  const std::string& name = missionSingle->Name();
  return name.starts_with(kPrefix) ? name.substr(kPrefix.size()) : name;
}

// If A leads to B and C, and both lead to D, A gets 2 + 1 + 1 = 4. Since followed links always go
// to a higher layer, the recursion ends.
int MissionBranchingItem::GetUnlockedMissionCount() const {
  int count = nextItems.Count();
  for (const Ref<MissionBranchingItem>& next : nextItems)
    if (next->ComesAfter(*this)) count += next->GetUnlockedMissionCount();
  return count;
}

}  // namespace gearlock
