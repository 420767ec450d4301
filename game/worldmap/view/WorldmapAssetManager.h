#pragma once
#include "game/core/Core.h"

namespace gearlock {

/// The templates of the world map's decorations, loaded ahead of their use.
class WorldmapAssetManager {
 public:
  /// By decoration name; a missing template is kept as none.
  static inline GameLocal<Map<std::string, Ref<SceneObject>>> CachedItemPrefabs;

  static void PreloadDecorationPrefab(const std::string& name) {
    if (!CachedItemPrefabs->Contains(name)) CachedItemPrefabs->Add(name, Load(name));
  }
  static void ClearChacedPrefabResource() { CachedItemPrefabs->Clear(); }
  static Ref<SceneObject> PreloadedPassItemPrefab() { return Load("Deco_MissionItem"); }

  /// None for an unknown name.
  static Ref<SceneObject> Load(const std::string& name) {
    return AssetStore::Load<SceneObject>("World/Decorations/" + name);
  }
};

}  // namespace gearlock
