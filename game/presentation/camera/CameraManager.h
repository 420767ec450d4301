#pragma once
#include "game/core/Core.h"

namespace engine {
class CameraBrain;
class CameraNoise;
class TargetGroup;
class VirtualCamera;
}  // namespace engine

namespace gearlock {

class StageDataVariable;

/// Owns the view of the battle: a camera that follows, one that stands still, and the shaking of both.
/// Unfinished: it can't go back to an earlier camera state yet.
class CameraManager : public Component {
  ENGINE_CLASS(CameraManager, Component)

 public:
  /// Clients shake only when the host says so.
  void AddTrauma(float delta);
  void AddTraumaFromRPC(float trauma) { screenShakeTrauma = trauma > 0 ? std::min(trauma, maximumTrauma) : 0; }
  float ScreenShakeTrauma() const { return screenShakeTrauma; }
  /// One member for each active character.
  void SetupTargetGroup();

  /// Off leaves the view to whatever other virtual camera there is.
  void ToggleLensrig(bool isActive);
  /// What is not given is taken from the following camera.
  void SwitchToStationary(std::optional<Vector3> position = {}, std::optional<float> orthoSize = {});
  void SwitchToFollow();
  void SetLensrigBlendTime(float blendTime);
  void SetFollowCamOrthoSize(float orthoSize);
  void OnGameStageActivated();

 private:
  void OnEnabled() override;
  void OnStart() override;
  void OnUpdate() override;
  void OnDisabled() override;
  Ref<CameraBrain> brain() const;
  void Switch(Ref<VirtualCamera> from, Ref<VirtualCamera> to);

  Ref<VirtualCamera> followVCamera, lockedVCamera;
  Ref<TargetGroup> targetGroup;
  float traumaDecayRate = 6;  // a second
  float traumaAdditiveMultiplier = 2;
  float maximumTrauma = 1;
  float traumaToShakeMultiplier = 2;
  float minimunShakeFreq = 1;  // added to the amplitude of any shake
  Ref<StageDataVariable> currentStageData;

  float screenShakeTrauma = 0;
  Ref<CameraNoise> screenShaker;  // of the camera in use
};

}  // namespace gearlock
