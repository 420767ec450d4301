/*
 * Finds projectile kinds by id in the projectile database, and falls back to a default kind with a
 * logged warning.
 */
#include "game/data/registry/ProjectileExtension.h"

#include "game/data/definitions/ProjectileDatabase.h"

namespace gearlock {

Ref<ItemResourceData> ProjectileExtension::GetDefaultProjectile() {
  Logger::Log("WARNING: Using default projectile");
  return GetProjectileDatabase()->GetDefaultProjectile();
}

Ref<ItemResourceData> ProjectileExtension::GetProjectile(const std::string& projectileID) {
  Ref<ItemResourceData> projectile;
  return TryGetProjectile(projectileID, projectile) ? projectile : GetDefaultProjectile();
}

// Writes retval on failure too: it is null then, whatever it held before.
bool ProjectileExtension::TryGetProjectile(const std::string& projectileID, Ref<ItemResourceData>& retval) {
  retval = GetProjectileDatabase()->Get(projectileID);
  return static_cast<bool>(retval);
}

}  // namespace gearlock
