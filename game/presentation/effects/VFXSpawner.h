#pragma once
#include "game/presentation/effects/VFXSpawnerData.h"

namespace gearlock {

/// Hangs effects on its object and takes them off again, at the latest when it is disabled.
/// In a session only the host does; clients see mirrors.
class VFXSpawner : public Component {
  ENGINE_CLASS(VFXSpawner, Component)

 public:
  /// Gives the order to every enabled spawner that answers to its id.
  static void ExecuteVFXSpawnerData(Shared<VFXSpawnerData> data);
  static Ref<SceneObject> TryGetVFXResourceByPath(const std::string& path) {
    return AssetStore::Load<SceneObject>(path);
  }

  void ExecuteSpawnerData(Shared<VFXSpawnerData> spawnData);
  void SetNewID(const List<std::string>& ids) { _IDs = ids; }

 private:
  void OnEnabled() override;
  void OnDisabled() override;
  void Spawn(Ref<SceneObject> effect, Ref<SceneObject> parent, const VFXSpawnerData& spawnData);

  static inline GameLocal<List<Ref<VFXSpawner>>> activeSpawners;

  List<std::string> _IDs;
  List<Ref<SceneObject>> _managedVFX;
};

}  // namespace gearlock
