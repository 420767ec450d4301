#pragma once
#include "engine/object/LayerMask.h"
#include "game/core/Core.h"

namespace engine {
class Projector;
}  // namespace engine

namespace gearlock {

/// Keeps a disc of shadow on the ground below its object.
class BlobShadowCaster : public Component {
  ENGINE_CLASS(BlobShadowCaster, Component)

 public:
  void SetShadowActive(bool isShadowActive);

 private:
  void OnStart() override;
  void OnLateUpdate() override;
  void OnDestroyed() override;
  void Place();

  float shadowScale = 1;
  Ref<SceneObject> customShadow;
  LayerMask groundLayer;

  Ref<SceneObject> currentShadow;
  Ref<Projector> _projector;
  bool _isShadowActive = true;
  uint32_t _lastPose = 0;
};

}  // namespace gearlock
