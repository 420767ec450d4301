/*
 * Decides which of two virtual cameras is active and how strongly the view shakes. A change of
 * camera goes through Use, which remembers the choice, and SwitchCameras, which applies it
 * according to two counters: standstills turn both cameras off, and running repositions outweigh
 * them. Trauma decays in OnUpdate and sets the noise amplitude of the camera in use.
 * RestoreCameraState starts a routine that leads back to the following camera and needs the
 * damping kept by OnWake.
 */
#include "game/battle/camera/CameraManager.h"

#include "engine/render/Camera.h"
#include "engine/render/VirtualCamera.h"
#include "engine/scene/Activity.h"
#include "game/character/CharacterView.h"
#include "game/core/events/GameEvent.h"
#include "game/data/registry/CharacterSet.h"
#include "game/data/registry/GlobalConstant.h"
#include "game/data/registry/VariableGetter.h"
#include "game/gameplay/GameplayManager.h"
#include "game/replication/ProjectileMgrRPC.h"
#include "game/session/Role.h"
#include "game/stage/GameStage.h"
#include "game/stage/GameStageData.h"
#include "game/stage/StageDataVariable.h"

namespace gearlock {

DESCRIBE(CameraManager) {
  FIELDS(followVCamera, lockedVCamera, targetGroup, traumaDecayRate, traumaAdditiveMultiplier, maximumTrauma,
         traumaToShakeMultiplier, minimunShakeFreq, currentStageData, eventCameraCorrectionStart,
         eventCameraCorrectionFinish, eventCameraLockAreaTransitionStart, eventCameraLockAreaTransitionEnd);
  OPERATIONS(AddTrauma, SetupTargetGroup, ToggleLensrig, SwitchToFollow, SetLensrigBlendTime, SetFollowCamOrthoSize,
             OnGameStageActivated);
}

void CameraManager::OnWake() {
  _used = followVCamera;
  // Kept from the start because CameraRepositionCoroutine sets the damping to zero; a value read
  // when a second run begins could already be that zero.
  if (const auto body = followVCamera ? followVCamera->Find<CameraFollow>() : nullptr) _dampingOffset = body->damping;
}

void CameraManager::OnEnabled() {
  if (const auto characters = VariableGetter::GetActiveGameCharacterSet())
    WhileEnabled(characters->onValueChange, {this, &Self::SetupTargetGroup});
}

void CameraManager::OnStart() {
  if (Camera::Main()) defaultCameraY = Camera::Main()->Position().y;
  if (!screenShaker && followVCamera) screenShaker = followVCamera->Find<CameraNoise>();
}

void CameraManager::OnUpdate() {
  screenShakeTrauma = std::max(screenShakeTrauma - traumaDecayRate * Time::Delta(), 0.0f);
  // Squaring lets weak trauma fade out softly. With the default numbers a trauma of 0.5 gives 0.5
  // * 0.5 * 2 = 0.5, and the minimum raises the amplitude to 1.5. Below 0.0001 the gain is 0, so
  // the minimum alone does not shake a calm view.
  const float shake = screenShakeTrauma * screenShakeTrauma * traumaToShakeMultiplier;
  if (screenShaker) screenShaker->SetAmplitudeGain(shake < 0.0001f ? 0 : shake + minimunShakeFreq);
}

void CameraManager::AddTrauma(float delta) {
  if (Role::IsClient()) return;
  screenShakeTrauma = std::min(screenShakeTrauma + traumaAdditiveMultiplier * delta, maximumTrauma);
  // Sends the capped total and not the delta.
  if (const auto relay = ProjectileMgrRPC::OnHost()) relay->RPCCameraShake(screenShakeTrauma);
}

void CameraManager::SetupTargetGroup() {
  if (!targetGroup) return;
  // The list is emptied before the old targets are destroyed, so the group holds none of them
  // meanwhile.
  for (const TargetGroup::Member& member : std::exchange(targetGroup->members, {})) Destroy(member.target);
  for (const Ref<CharacterView>& character : VariableGetter::GetActiveGameCharacterSet()->items) {
    if (!character || character->IsBeingDestroyed()) continue;
    const Ref<SceneObject> target = NewObject("Camera target", &character->GetObject());
    target->SetLocalPosition({0, 0, GlobalConstant::instance()->targetGroupCharacterOffset});
    targetGroup->members.Add({.target = target, .weight = 0, .radius = 0});
  }
}

void CameraManager::ToggleLensrig(bool isActive) {
  // Two calls with false and one with true leave 1, and the view still stands. The floor of 0
  // keeps a surplus true from cancelling a later false.
  _standstills = std::max(_standstills + (isActive ? -1 : 1), 0);
  SwitchCameras();
  // It goes on from where the view stood; a jump would be felt.
  if (const auto body = followVCamera && isActive ? followVCamera->Find<CameraFollow>() : nullptr) body->Resume();
}

void CameraManager::StandStillDuring(Activity& scene) {
  if (const Ref<GameplayManager> battle = GameplayManager::Instance(); battle && battle->cameraManager)
    scene.Switch(battle->cameraManager, &CameraManager::ToggleLensrig, false);
}

void CameraManager::SwitchCameras() {
  const bool isOn = _standstills == 0 || _repositions > 0;
  for (const Ref<VirtualCamera>& camera : {followVCamera, lockedVCamera})
    if (camera) camera->SetActive(isOn && camera == _used);
}

void CameraManager::SwitchToStationary(std::optional<Vector3> position, std::optional<float> orthoSize) {
  // Place and size are set before Use turns the camera on. The following camera must exist even if
  // both values are given, since the fallbacks are evaluated anyway.
  lockedVCamera->SetPosition(position.value_or(followVCamera->Position()));
  lockedVCamera->SetOrthographicSize(orthoSize.value_or(followVCamera->GetOrthographicSize()));
  Use(lockedVCamera);
}

void CameraManager::SwitchToFollow() { Use(followVCamera); }

void CameraManager::Use(Ref<VirtualCamera> camera) {
  _used = camera;
  SwitchCameras();
  // OnUpdate drives only the current shaker, so the old one would keep its last amplitude if it
  // were not silenced before being replaced.
  if (screenShaker) screenShaker->SetAmplitudeGain(0);
  screenShaker = camera->Find<CameraNoise>();
}

Ref<CameraBrain> CameraManager::brain() const {
  const Ref<CameraBrain> ofMainCamera = Camera::Main() ? Camera::Main()->Find<CameraBrain>() : nullptr;
  return ofMainCamera ? ofMainCamera : FindBelow<CameraBrain>();
}

void CameraManager::SetLensrigBlendTime(float blendTime) {
  if (const Ref<CameraBrain> blender = brain()) blender->defaultBlendTime = blendTime;
}

void CameraManager::SetFollowCamOrthoSize(float orthoSize) { followVCamera->SetOrthographicSize(orthoSize); }

void CameraManager::OnGameStageActivated() {
  if (const Ref<GameStageData> stage = currentStageData->CurrentGameStageData())
    SetFollowCamOrthoSize(stage->cameraOrthographicSize);
}

void CameraManager::RestoreCameraState(bool isInstantSnapping, Callback<void()> onComplete) {
  StartRoutine(CameraRepositionCoroutine(isInstantSnapping, std::move(onComplete)));
}

Routine CameraManager::CameraRepositionCoroutine(bool isInstantSnapping, Callback<void()> onComplete) {
  RaiseIfSet(eventCameraCorrectionStart);
  Activity reposition(*this);  // a view that stands still for a cutscene stands in the new place
  ++_repositions;              // heroes who run on keep one going until the next
  reposition.AtEnd({this, [this] { --_repositions; }});
  const Ref<CameraFollow> body = followVCamera->Find<CameraFollow>();
  // Without damping the camera goes straight to its target instead of trailing behind it.
  if (body) body->damping = {};
  SetLensrigBlendTime(0);
  if (!isInstantSnapping) {
    // Parks the standing camera exactly where the picture is now, with a blend time of 0. After
    // one frame the blend time is raised, so that the switch to the following camera glides from
    // there instead of cutting.
    SwitchToStationary(Camera::Main()->Position(), Camera::Main()->orthographicSize);
    co_await NextFrame();
    SetLensrigBlendTime(DEFAULT_LENSRIG_BLEND_TIME);
  }
  SwitchToFollow();

  Vector3 before;
  // Waits at least five frames, then until the following camera moves no more than 0.01 in a
  // frame. This measures that camera and not the blend, which may still be running when onComplete
  // is called.
  for (int frames = 0; frames < 5 || Distance(followVCamera->Position(), before) > 0.01f; ++frames) {
    before = followVCamera->Position();
    co_await NextFrame();
  }
  SetLensrigBlendTime(DEFAULT_LENSRIG_BLEND_TIME);
  onComplete();
  if (body) body->damping = _dampingOffset;
  reposition.End();
  // Must come after the count of repositions has dropped: if someone still holds the view, this
  // turns the cameras off again, now in the new place.
  SwitchCameras();
  RaiseIfSet(eventCameraCorrectionFinish);
}

Vector3 CameraManager::GetWorldPositionOnScreenCenter(Vector3 center) const {
  const Vector3 view = Camera::Main()->GetObject().Forward();
  // Goes back from the floor at height 0 along the view until the camera's height is reached.
  // Looking down at 45 degrees from a height of 10, view.z / view.y is -1, so the camera stands 10
  // behind the point. The height of `center` is ignored, and the view must have no sideways part
  // and must not be level.
  return {center.x, defaultCameraY, center.z + defaultCameraY * view.z / view.y};
}

Vector3 CameraManager::GetCameraPositionOnTargetGroup() const {
  const Vector3 position = GetWorldPositionOnScreenCenter(followVCamera->follow->Position());
  const Ref<GameStage> stage = StageVariable::GetCurrentStageVariable()->Value();
  return stage ? stage->GetStageCameraPositionCorrection(position, defaultCameraY, followVCamera->orthographicSize)
               : position;
}

}  // namespace gearlock
