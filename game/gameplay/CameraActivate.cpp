#include "game/gameplay/CameraActivate.h"

#include "engine/render/Camera.h"
#include "engine/render/VirtualCamera.h"

namespace gearlock {

DESCRIBE(CameraActivate) {}

Routine CameraActivate::Activate() {
  const Ref<Camera> camera = Find<Camera>();
  const Ref<CameraBrain> brain = Find<CameraBrain>();
  camera->SetEnabled(true);
  brain->SetEnabled(false);
  co_await Seconds(0.01f);
  camera->SetEnabled(false);
  co_await Seconds(0.5f);
  camera->SetEnabled(true);
  brain->SetEnabled(true);
}

}  // namespace gearlock
