#pragma once
#include "game/core/Core.h"

namespace engine {
class Camera;
}  // namespace engine

namespace gearlock {

/// Effects above the screens, drawn by a camera of their own.
class VFXOverlay : public Component {
  ENGINE_CLASS(VFXOverlay, Component)

 public:
  /// The position is in shares of the screen, from its lower left. None when there is no overlay to be had.
  static Ref<SceneObject> SpawnEffect(Ref<SceneObject> effect, Vector2 viewportPosition);

 private:
  void OnUpdate() override;

  static inline GameLocal<Ref<VFXOverlay>> instance;

  Ref<Camera> vfxCamera;
  bool isTestingOn = false;  // each click spawns the tested effect
  Ref<SceneObject> testedVFX;
};

}  // namespace gearlock
