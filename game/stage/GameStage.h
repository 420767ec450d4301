#pragma once
#include "game/core/Core.h"
#include "game/data/registry/ConnectibleStock.h"

namespace engine {
class Light;
class NetworkObject;
}  // namespace engine

namespace gearlock {

class GameStageData;
class GameStagePortal;

/// One room of play: the tank's floor and what stands on it. Enabled, it is the current stage.
class GameStage : public Component {
  ENGINE_CLASS(GameStage, Component)

 public:
  static constexpr const char* kFallBack = "TankMap-Easy_0";

  /// The template; none for an unknown name.
  static Ref<GameStage> LoadGameStage(const std::string& stageName);
  /// Every peer builds a stage for itself; the network objects in it are shared all the same.
  static Ref<GameStage> Build(const Ref<GameStage>& stageTemplate, const Ref<SceneObject>& parent);

  void ActivateStage();
  void GenerateObjects();
  void SpawnNPCs();
  void SetWeather(Ref<SceneObject> weather);
  void ScatterPresetBelts();
  void SpawnEnemies();
  void ValidateHierarchy();
  void RestoreReferences();

  /// For a camera of that height and size, or else the main camera's own.
  void InitializeCameraBoundaryData(std::optional<float> camYOverride = {},
                                    std::optional<float> orthoSizeOverride = {});
  /// The nearest position from which the camera sees nothing beyond the stage.
  Vector3 GetStageCameraPositionCorrection(Vector3 cameraPosition, std::optional<float> camYOverride = {},
                                           std::optional<float> orthoSizeOverride = {});
  /// The stage's own, or else the scene's.
  Ref<Light> GetDirectionalLight() const;

  void AddNetworkSpawnToList(Ref<NetworkObject> networkObject) { networkObjectSpawnedList.Add(networkObject); }
  void DespawnNetworkObjectSpawnedList();

  /// Inactive ones included.
  List<Ref<GameStagePortal>> Portals() const;
  int GetPortalsCount() const { return Portals().Count(); }
  void TogglePortals(bool isActive);

  // The figures that cutscenes direct, by GameCharacterManager::FormatObjectName.
  bool TryGetNPC(const std::string& name, Ref<SceneObject>& npc) const;
  /// A copy at the world's origin.
  Ref<SceneObject> AddNPC(const Ref<SceneObject>& npcTemplate, int id);
  void AddExistingNPC(const Ref<SceneObject>& npc, int id);
  void ClearNPCList() { npcDict.Clear(); }

  Ref<GameStageData> data;              // none where only a cutscene plays
  Ref<SceneObject> stageEdgeColliders;  // made by its terrain

 private:
  void OnEnabled() override;
  void OnDisabled() override;
  Routine ActivateWithCamera();
  Routine RoomLockCoroutine();
  Ref<SceneObject> Folder(const std::string& name);
  void Place(const Ref<SceneObject>& original, const Vector3& position, const Quaternion& rotation,
             const Vector3& scale);

  List<ConnectibleStock> presetBelts;
  Ref<Light> directionalLight;

  Vector2 bottomLeftStageCamera, topRightStageCamera;  // limits of the camera's x and z
  Map<std::string, Ref<SceneObject>> npcDict;
  List<Ref<NetworkObject>> networkObjectSpawnedList;
  bool isObjectInstantiated = false;
  int _enemiesToClear = 0;
};

}  // namespace gearlock
