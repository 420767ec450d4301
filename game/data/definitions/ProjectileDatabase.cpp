/*
 * Maps projectile ids to definitions, which are loaded from their paths on request. The listed
 * order matters, as it decides the default and which entry wins for a repeated id.
 */
#include "game/data/definitions/ProjectileDatabase.h"

#include "engine/object/ContentFaults.h"
#include "engine/object/Describe.h"
#include "game/data/registry/VariableGetter.h"
#include "game/gameplay/items/ItemResourceData.h"

namespace gearlock {

DESCRIBE(ProjectileDatabase) {
  FIELDS(_allProjectiles, _buyableProjectiles);
  description.Names("projectile", "_buyableProjectiles", _buyableProjectiles);
}

// Makes "projectile" a checkable kind of name. The database is fetched inside the lambda, at the
// time of a check and not during static initialization.
static const NameKind projectileNames("projectile", [](std::string_view id) {
  return VariableGetter::GetProjectileDatabase()->Get(std::string(id)) != nullptr;
});

// The check goes through Get, so it also catches an id whose path loads nothing.
void ProjectileDatabase::CheckContent(ContentFaults& faults) const {
  for (const Entry& entry : _allProjectiles) faults.ExpectName("projectile", entry.x);
}

Ref<ItemResourceData> ProjectileDatabase::Get(const std::string& id) const {
  for (const Entry& entry : _allProjectiles)
    if (entry.x == id) return AssetStore::Load<ItemResourceData>(entry.y);
  return {};
}

Ref<ItemResourceData> ProjectileDatabase::GetDefaultProjectile() const {
  return _allProjectiles.IsEmpty() ? nullptr : Get(_allProjectiles.First().x);
}

List<std::string> ProjectileDatabase::GetAllData() const {
  List<std::string> ids;
  for (const Entry& entry : _allProjectiles) ids.Add(entry.x);
  return ids;
}

// Skips entries that don't load, so the result can be shorter than GetAllData and positions in the
// two lists needn't match.
List<Ref<ItemResourceData>> ProjectileDatabase::GetAllProjectileItem() const {
  List<Ref<ItemResourceData>> projectiles;
  for (const Entry& entry : _allProjectiles)
    if (auto projectile = AssetStore::Load<ItemResourceData>(entry.y)) projectiles.Add(projectile);
  return projectiles;
}

}  // namespace gearlock
