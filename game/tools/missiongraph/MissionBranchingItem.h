#pragma once
#include <limits>

#include "game/core/Core.h"

namespace gearlock {

class GameplayEventValueGetter;
class MissionSingle;

/// One mission in the graph.
class MissionBranchingItem : public Record {
 public:
  explicit MissionBranchingItem(Ref<MissionSingle> mission) : missionSingle(mission) {}

  /// The asset's name without "Mission_".
  std::string ShortName() const;
  /// As requirements name it.
  std::string GetMQName() const { return "MQ-" + ShortName(); }
  /// One reached on several ways counts for each. Links that lead back are not followed.
  int GetUnlockedMissionCount() const;
  bool ComesAfter(const MissionBranchingItem& other) const { return layer > other.layer; }

  Ref<MissionSingle> missionSingle;
  List<Ref<MissionBranchingItem>> nextItems;  // one for each requirement that names this mission
  List<std::string> prevInfos;                // its own note and those of the missions before it
  float minimumMinutesPlayTimeUntilThisMissionCompleted = std::numeric_limits<float>::infinity();
  int layer = -1;  // the missions that have to be done before it, at least; -1 if it never opens
};

}  // namespace gearlock
