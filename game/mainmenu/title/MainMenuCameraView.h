#pragma once
#include "game/core/Core.h"

namespace gearlock {

/// Glides to whatever the menu points at.
class MainMenuCameraView : public Component {
  ENGINE_CLASS(MainMenuCameraView, Component)

 public:
  /// None leads back to the default position.
  void SetFocusOn(Ref<SceneObject> marker) { focusedCam = marker; }
  /// For the enabled one, if there is one.
  static void SetFocusOnCam(Ref<SceneObject> marker);

 private:
  static inline GameLocal<Ref<MainMenuCameraView>> _instance;

  void OnEnabled() override { _instance = this; }
  void OnDisabled() override;
  void OnUpdate() override;

  float moveDuration = 0.2f;
  Vector3 defaultPosition;

  Ref<SceneObject> focusedCam, lastFocusedCam;
  float cameraTimer = 0;  // seconds left of the glide
};

}  // namespace gearlock
