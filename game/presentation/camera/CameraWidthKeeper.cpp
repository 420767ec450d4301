#include "engine/render/Camera.h"
#include "game/core/Core.h"
#include "game/presentation/camera/CameraManager.h"

namespace gearlock {

/// Widens the view of the camera manager beside it on screens that are too narrow for the whole floor.
class CameraWidthKeeper : public Component {
  ENGINE_CLASS(CameraWidthKeeper, Component)

  void OnUpdate() override {
    const Ref<Camera> camera = Camera::Main();
    if (!camera || camera->Aspect() == _aspect) return;
    _aspect = camera->Aspect();
    Find<CameraManager>()->SetFollowCamOrthoSize(std::max(_leastView.y, _leastView.x / _aspect) / 2);
  }

  Vector2 _leastView;  // width and height in world units
  float _aspect = 0;
};

DESCRIBE(CameraWidthKeeper) { FIELDS(_leastView); }

}  // namespace gearlock
