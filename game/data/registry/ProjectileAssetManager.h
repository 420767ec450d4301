/*
 * Holds two sprite atlases in one shared asset and offers the names of their sprites through
 * static methods.
 */
#pragma once
#include "engine/render/Sprite.h"
#include "game/core/AssetPath.h"

namespace gearlock {

/// The pictures of projectiles.
class ProjectileAssetManager : public DataAsset {
  ENGINE_CLASS(ProjectileAssetManager, DataAsset)

 public:
  ASSET(ProjectileAssetManager, instance, "/ProjectileAssetManager");

  Ref<SpriteAtlas> inTankProjectileAtlas, midAirProjectileAtlas;

  // Takes whichever atlas it is given, which must not be null; the two below pass the instance's
  // own.
  static List<std::string> GetAllSpriteNameFromAtlas(const Ref<SpriteAtlas>& atlas);
  static List<std::string> GetInTankProjectilesAssetName();
  static List<std::string> GetMidAirProjectilesAssetName();
};

}  // namespace gearlock
