#pragma once
#include "engine/net/NetworkBehaviour.h"
#include "game/core/ui/BaseController.h"

namespace gearlock {

class GameEvent;
class GameStage;
class StageDataVariable;

/// Tells clients which stage the host has built. It stands in the battle's scene, so no earlier battle's name is left.
class StageNameNetwork : public NetworkBehaviour {
  ENGINE_CLASS(StageNameNetwork, NetworkBehaviour)

 public:
  void SentArenaName(const std::string& name);
  /// Empty until the host has chosen.
  std::string HostsChoice() const { return IsSpawned() ? ArenaName.Get().Text() : ""; }

 private:
  void OnSpawned() override { SentArenaName(_chosen); }

  std::string _chosen;
  Replicated<NetworkText<64>> ArenaName;
};

/// Builds the stage of a battle below itself, the same one on every peer.
class GameStageController : public BaseControllerScenebound {
  ENGINE_CLASS(GameStageController, BaseControllerScenebound)

 public:
  void GenerateStage();
  void SetFalseObject();

 private:
  void SetGenerateStage();
  Routine WaitingArenaName();
  void Build(const std::string& stageName);
  Routine WaitToRaiseStageCreated();

  Ref<StageDataVariable> _stageVar;
  Ref<StageNameNetwork> _relay;
  Ref<GameEvent> _stageCreatedEvent;
  Ref<SceneObject> _stageNameText;  // shown until there is a stage

  Ref<GameStage> _view;
  std::string nextArenaName;
};

}  // namespace gearlock
