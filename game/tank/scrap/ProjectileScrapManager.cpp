#include "game/tank/scrap/ProjectileScrapManager.h"

#include "engine/object/Describe.h"
#include "game/data/registry/ProjectileScrapSet.h"

namespace gearlock {

DESCRIBE(ProjectileScrapManager) { FIELDS(nullCheckList); }

void ProjectileScrapManager::OnEnabled() {
  for (const Ref<ProjectileScrapSet>& set : nullCheckList) set->ClearNull();
}

}  // namespace gearlock
