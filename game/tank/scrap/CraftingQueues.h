#pragma once
#include "game/tank/scrap/ScrapColorQueue.h"

namespace gearlock {

struct QueuedBlueprint {
  std::string projectileID;
  List<int> recipe;

  bool operator==(const QueuedBlueprint&) const = default;
  ENGINE_STRUCT(QueuedBlueprint, projectileID, recipe)
};

/// What can be made and what is in the recycler, as the host tells it to the clients.
struct CraftingQueues {
  List<QueuedBlueprint> blueprints;
  List<QueuedScrap> scraps;

  bool operator==(const CraftingQueues&) const = default;
  ENGINE_STRUCT(CraftingQueues, blueprints, scraps)
};

}  // namespace gearlock
