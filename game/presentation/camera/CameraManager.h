#pragma once
#include "game/core/Core.h"

namespace engine {
class VirtualCamera;
class TargetGroup;
}  // namespace engine

namespace gearlock {

/// Owns the view of the battle, and shakes it.
class CameraManager : public Component {
  ENGINE_CLASS(CameraManager, Component)

 public:
  /// Clients shake only when the host says so.
  void AddTrauma(float delta);
  void AddTraumaFromRPC(float trauma) { screenShakeTrauma = trauma; }
  /// One member for each active character.
  void SetupTargetGroup();

 private:
  void OnEnabled() override;
  void OnUpdate() override;
  void OnDisabled() override;

  Ref<VirtualCamera> followVCamera;
  Ref<TargetGroup> targetGroup;
  float traumaDecayRate = 6;  // a second
  float traumaAdditiveMultiplier = 2;
  float maximumTrauma = 1;
  float traumaToShakeMultiplier = 2;
  float minimunShakeFreq = 1;

  float screenShakeTrauma = 0;
};

}  // namespace gearlock
