/*
 * Switches a camera on for 0.01 seconds, then off through an Activity that lives half a second
 * longer and has already switched the brain off.
 */
#include "game/gameplay/CameraActivate.h"

#include "engine/render/Camera.h"
#include "engine/render/VirtualCamera.h"
#include "engine/scene/Activity.h"

namespace gearlock {

DESCRIBE(CameraActivate) {}

Routine CameraActivate::Activate() {
  const Ref<Camera> camera = Find<Camera>();
  Activity blink(*this);
  blink.Switch(Find<CameraBrain>(), &CameraBrain::SetEnabled, false);
  camera->SetEnabled(true);
  co_await Seconds(0.01f);
  blink.Switch(camera, &Camera::SetEnabled, false);
  co_await Seconds(0.5f);
}

}  // namespace gearlock
