#pragma once
#include "game/core/Core.h"

namespace gearlock {

class GameStageData;

/// One room of play: the tank's floor and what stands on it. Enabled, it is the current stage.
class GameStage : public Component {
  ENGINE_CLASS(GameStage, Component)

 public:
  void ActivateStage();
  /// Unfinished: a stage has no camera limits yet, so every position is allowed.
  Vector3 GetStageCameraPositionCorrection(Vector3 cameraPosition, float camYOverride, float orthoSizeOverride) const {
    return cameraPosition;
  }

  Ref<GameStageData> data;

 private:
  void OnEnabled() override;
  void OnDisabled() override;
};

}  // namespace gearlock
