#pragma once
#include "game/core/Core.h"

namespace engine {
class NetworkObject;
}

namespace gearlock {

class GameStageData;

/// One room of play: the tank's floor and what stands on it. Enabled, it is the current stage.
class GameStage : public Component {
  ENGINE_CLASS(GameStage, Component)

 public:
  void ActivateStage();
  /// For what modifiers spawn into it.
  void AddNetworkSpawnToList(Ref<NetworkObject> networkObject) { networkObjectSpawnedList.Add(networkObject); }
  /// Unfinished: a stage has no camera limits yet, so every position is allowed.
  Vector3 GetStageCameraPositionCorrection(Vector3 cameraPosition, float camYOverride, float orthoSizeOverride) const {
    return cameraPosition;
  }
  /// Unfinished: there are no portals between stages yet.
  void TogglePortals(bool) {}

  // The figures that cutscenes direct, by GameCharacterManager::FormatObjectName.
  bool TryGetNPC(const std::string& name, Ref<SceneObject>& npc) const;
  /// A copy at the world's origin.
  Ref<SceneObject> AddNPC(const Ref<SceneObject>& npcTemplate, int id);
  void AddExistingNPC(const Ref<SceneObject>& npc, int id);

  Ref<GameStageData> data;
  Ref<SceneObject> stageEdgeColliders;  // four boxes around the stage

 private:
  void OnEnabled() override;
  void OnDisabled() override;

  Map<std::string, Ref<SceneObject>> _npcs;
  List<Ref<NetworkObject>> networkObjectSpawnedList;
};

}  // namespace gearlock
