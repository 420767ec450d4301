/*
 * Switches between four virtual cameras by activating one and deactivating the others, and sets
 * the place and blend time of the two for the panels.
 */
#include "game/story/prototype/Cinemanager.h"

#include "engine/render/VirtualCamera.h"

namespace gearlock {

DESCRIBE(Cinemanager) {
  FIELDS(explorationCam, bossCam, VNLeftCam, VNRightCam, mainCamera);
  REQUIRED(explorationCam, bossCam, VNLeftCam, VNRightCam, mainCamera);
  OPERATIONS(SwitchCam);
}

void Cinemanager::SwitchCam(VirtualCam camera) {
  // The order must match VirtualCam, whose value is compared with the index: vnleft is 2 and picks
  // VNLeftCam.
  const List<Ref<VirtualCamera>> vcams{explorationCam, bossCam, VNLeftCam, VNRightCam};
  for (int i = 0; i < vcams.Count(); ++i) vcams[i]->SetActive(i == static_cast<int>(camera));
  currentVCam = camera;
}

void Cinemanager::LockVNCam(float offset) {
  // Each camera moves along its own right axis, this one against it and the other with it.
  VNLeftCam->SetPosition(mainCamera->Position() - VNLeftCam->GetObject().Right() * offset);
  VNRightCam->SetPosition(mainCamera->Position() + VNRightCam->GetObject().Right() * offset);
}

void Cinemanager::SetVNBlendTime(float seconds) {
  for (CameraBrain::Blend& blend : mainCamera->blends)
    if (blend.to && blend.to->Name().starts_with("VN")) blend.seconds = seconds;
}

}  // namespace gearlock
