/*
 * Keeps a list of scrap pieces, tells listeners after it was set, added to or removed from, and
 * finds the piece nearest to a point.
 */
#include "game/data/registry/ProjectileScrapSet.h"

#include "engine/object/Describe.h"
#include "game/data/registry/SetQueries.h"
#include "game/tank/scrap/ProjectileScrapController.h"

namespace gearlock {

DESCRIBE(ProjectileScrapSet) {
  FIELDS(onValueChange);
  OPERATIONS(Clear, ClearNull);
}

void ProjectileScrapSet::SetScraps(const List<Ref<ProjectileScrapController>>& scraps) {
  _scraps = scraps;
  onValueChange.Invoke();
}

void ProjectileScrapSet::AddItem(Ref<ProjectileScrapController> scrap) {
  _scraps.Add(scrap);
  onValueChange.Invoke();
}

// Notifies even when the piece wasn't listed.
void ProjectileScrapSet::RemoveItem(Ref<ProjectileScrapController> scrap) {
  _scraps.Remove(scrap);
  onValueChange.Invoke();
}

// Until this runs, ScrapCount may include destroyed pieces.
void ProjectileScrapSet::ClearNull() { _scraps = members::Living(_scraps); }

Ref<ProjectileScrapController> ProjectileScrapSet::GetNearestScrapOnGroundFrom(const Vector3& initialPosition) const {
  // Distance alone decides; null when no living piece is listed.
  return members::Nearest(_scraps, initialPosition);
}

}  // namespace gearlock
