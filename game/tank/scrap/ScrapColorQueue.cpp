#include "game/tank/scrap/ScrapColorQueue.h"

#include "engine/object/Describe.h"

namespace gearlock {

DESCRIBE(ScrapColorQueue) { OPERATIONS(Clear); }

void ScrapColorQueue::AddItem(QueuedScrap scrap) {
  _scraps.Add(scrap);
  onValueChange();
}

void ScrapColorQueue::Clear() {
  _scraps.Clear();
  onValueChange();
}

}  // namespace gearlock
