#pragma once
#include "game/core/AssetPath.h"

namespace gearlock {

class ItemResourceData;

/// Projectile kinds by id.
class ProjectileExtension {
 public:
  static Ref<ItemResourceData> GetDefaultProjectile();
  /// The default projectile for an unknown id.
  static Ref<ItemResourceData> GetProjectile(const std::string& projectileID);
  static bool TryGetProjectile(const std::string& projectileID, Ref<ItemResourceData>& retval);

  // clang-format off
  ASSET(ProjectileDatabase, GetProjectileDatabase, "Variable/Projectile/Database_Projectile");
  // clang-format on
};

}  // namespace gearlock
