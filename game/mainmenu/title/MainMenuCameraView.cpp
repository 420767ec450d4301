#include "game/mainmenu/title/MainMenuCameraView.h"

#include "engine/object/Describe.h"

namespace gearlock {

DESCRIBE(MainMenuCameraView) {
  FIELDS(moveDuration, defaultPosition);
  OPERATIONS(SetFocusOn);
}

void MainMenuCameraView::SetFocusOnCam(Ref<SceneObject> marker) {
  if (_instance) _instance->SetFocusOn(marker);
}

void MainMenuCameraView::OnDisabled() {
  if (_instance == this) _instance = nullptr;
}

void MainMenuCameraView::OnUpdate() {
  if (std::exchange(lastFocusedCam, focusedCam) != focusedCam) cameraTimer = moveDuration;
  const float delta = Time::Delta();
  cameraTimer -= delta;
  const Vector3 target = focusedCam ? focusedCam->Position() : defaultPosition;
  const float share = cameraTimer > 0 ? Clamp01((delta + cameraTimer * delta) / cameraTimer) : 1;
  SetPosition(Position() + (target - Position()) * share);
}

}  // namespace gearlock
