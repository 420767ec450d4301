/*
 * Lists the sprite names of the two projectile atlases that the shared asset holds.
 */
#include "game/data/registry/ProjectileAssetManager.h"

#include "engine/object/CopyName.h"
#include "engine/object/Describe.h"

namespace gearlock {

DESCRIBE(ProjectileAssetManager) { FIELDS(inTankProjectileAtlas, midAirProjectileAtlas); }

List<std::string> ProjectileAssetManager::GetAllSpriteNameFromAtlas(const Ref<SpriteAtlas>& atlas) {
  List<std::string> names;
  // A missing sprite gives an empty name instead of being skipped, so the names keep the positions
  // of the sprites in the atlas.
  for (const Ref<Sprite>& sprite : atlas->GetSprites()) names.Add(sprite ? OriginalName(sprite->Name()) : "");
  return names;
}

List<std::string> ProjectileAssetManager::GetInTankProjectilesAssetName() {
  return GetAllSpriteNameFromAtlas(instance()->inTankProjectileAtlas);
}

List<std::string> ProjectileAssetManager::GetMidAirProjectilesAssetName() {
  return GetAllSpriteNameFromAtlas(instance()->midAirProjectileAtlas);
}

}  // namespace gearlock
