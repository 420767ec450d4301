#pragma once
#include "game/core/Core.h"

namespace engine {
class CameraBrain;
class VirtualCamera;
}  // namespace engine

namespace gearlock {

ENGINE_ENUM(VirtualCam, exploration, boss, vnleft, vnright);

/// The prototype's four cameras, of which one is active.
class Cinemanager : public Component {
  ENGINE_CLASS(Cinemanager, Component)

 public:
  static inline GameLocal<Ref<Cinemanager>> instance;

  void SwitchCam(VirtualCam camera);
  VirtualCam GetCurrentVirtualCamera() const { return currentVCam; }
  /// Puts the two cameras of the panels that far to the sides of the main one.
  void LockVNCam(float offset);
  /// Of the blends to cameras whose names begin with "VN".
  void SetVNBlendTime(float seconds);

 private:
  void OnWake() override { instance = this; }

  Ref<VirtualCamera> explorationCam, bossCam, VNLeftCam, VNRightCam;
  Ref<CameraBrain> mainCamera;

  VirtualCam currentVCam = VirtualCam::exploration;
};

}  // namespace gearlock
