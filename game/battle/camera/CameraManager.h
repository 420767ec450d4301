#pragma once
#include "game/core/Core.h"

namespace engine {
class Activity;
class CameraBrain;
class CameraNoise;
class TargetGroup;
class VirtualCamera;
}  // namespace engine

namespace gearlock {

class GameEvent;
class StageDataVariable;

/// Owns the view of the battle: a camera that follows, one that stands still, and the shaking of both.
class CameraManager : public Component {
  ENGINE_CLASS(CameraManager, Component)

 public:
  /// Clients shake only when the host says so.
  void AddTrauma(float delta);
  void AddTraumaFromRPC(float trauma) { screenShakeTrauma = trauma > 0 ? std::min(trauma, maximumTrauma) : 0; }
  float ScreenShakeTrauma() const { return screenShakeTrauma; }
  /// One member for each active character.
  void SetupTargetGroup();

  /// Off makes the view stand still, until each who has switched it off has switched it on again.
  void ToggleLensrig(bool isActive);
  /// The battle's view stands still until this ends. Without a battle there is none.
  static void StandStillDuring(Activity& scene);
  /// What is not given is taken from the following camera.
  void SwitchToStationary(std::optional<Vector3> position = {}, std::optional<float> orthoSize = {});
  void SwitchToFollow();
  void SetLensrigBlendTime(float blendTime);
  void SetFollowCamOrthoSize(float orthoSize);
  void OnGameStageActivated();

  /// Back to the following camera, by a cut or a blend. `onComplete` runs when that camera has come to rest.
  void RestoreCameraState(bool isInstantSnapping, Callback<void()> onComplete = {});
  /// Where the camera stands when it has this point of the floor in the middle of its picture.
  Vector3 GetWorldPositionOnScreenCenter(Vector3 center) const;
  Vector3 GetCameraPositionOnTargetGroup() const;

  Ref<GameEvent> eventCameraLockAreaTransitionStart, eventCameraLockAreaTransitionEnd;  // arenas raise these

 private:
  static constexpr float DEFAULT_LENSRIG_BLEND_TIME = 2;

  Routine CameraRepositionCoroutine(bool isInstantSnapping, Callback<void()> onComplete);
  void OnWake() override;
  void OnEnabled() override;
  void OnStart() override;
  void OnUpdate() override;
  Ref<CameraBrain> brain() const;
  void Use(Ref<VirtualCamera> camera);
  void SwitchCameras();

  Ref<VirtualCamera> followVCamera, lockedVCamera;
  Ref<TargetGroup> targetGroup;
  float traumaDecayRate = 6;  // a second
  float traumaAdditiveMultiplier = 2;
  float maximumTrauma = 1;
  float traumaToShakeMultiplier = 2;
  float minimunShakeFreq = 1;  // added to the amplitude of any shake
  Ref<StageDataVariable> currentStageData;
  Ref<GameEvent> eventCameraCorrectionStart, eventCameraCorrectionFinish;

  float defaultCameraY = 0;
  Vector3 _dampingOffset;
  float screenShakeTrauma = 0;
  Ref<VirtualCamera> _used;                // the following one until somebody switches
  Ref<CameraNoise> screenShaker;           // of the camera in use
  int _standstills = 0, _repositions = 0;  // that have begun and not ended
};

}  // namespace gearlock
