#include "game/worldmap/view/WorldMapCameraView.h"

#include "engine/object/Describe.h"
#include "engine/render/ScreenEffects.h"
#include "engine/render/VirtualCamera.h"
#include "engine/tween/Ease.h"
#include "game/core/util/GlobalFunction.h"

namespace gearlock {

DESCRIBE(WorldMapCameraView) {
  FIELDS(_virtualCamera, _follow, _virtualCameraOffset, _virtualCameraDamping, _transitionCameraOffset,
         _originalOrtoSize, _transitionOrtoSize, _blurTarget);
  REQUIRED(_virtualCamera, _follow);
  OPERATIONS(RestartVirtualCamera, PlayBossAreaTransition, PlayExitSectionTransition, PlayEnterSectionTransition,
             AnimateBattleCamera);
}

static constexpr float kMoveSeconds = 2;

void WorldMapCameraView::OnWake() {
  Instance = this;
  _virtualCamera->SetOrthographicSize(_usualSize = _originalOrtoSize);
  RestartVirtualCamera();
}

void WorldMapCameraView::OnEnabled() {
  if (const Ref<RadialBlur> blur = Find<RadialBlur>()) blur->SetBlurWidth(0);
  StartRoutine(GlobalFunction::WaitASecond([this] { _follow->damping = _virtualCameraDamping; }));
}

void WorldMapCameraView::OnDisabled() {
  _battleSequence.Complete();
  // So that the camera is with the tank at once when the map comes back.
  if (_follow) _follow->damping = {};
}

void WorldMapCameraView::RestartVirtualCamera() {
  _follow->followOffset = _usualOffset = _virtualCameraOffset;
  _follow->damping = _virtualCameraDamping;
}

Tween WorldMapCameraView::MoveOffset(const Vector3& offset, float seconds) const {
  return Tween::To(_follow, &CameraFollow::followOffset, offset, seconds);
}

void WorldMapCameraView::MoveTo(const Vector3& offset, float size) {
  _usualOffset = offset;
  _usualSize = size;
  MoveOffset(offset, kMoveSeconds);
  Tween::OrthographicSize(_virtualCamera, size, kMoveSeconds);
}

void WorldMapCameraView::PlayBossAreaTransition() {
  _usualOffset = {0, _virtualCameraOffset.y, _virtualCameraOffset.z};
  MoveOffset(_usualOffset, kMoveSeconds);
}

void WorldMapCameraView::AnimateBattleCamera() {
  if (!IsActiveAndEnabled()) return;  // the map is hidden
  _battleSequence.Complete();
  // A move to the next section may still be under way.
  Tween::KillAllOf(_follow);
  Tween::KillAllOf(_virtualCamera);
  _follow->damping.x = 10;
  Sequence effect = Sequence::New();
  // Up to 1 in the world. The gates close before the picture has come near, where that would be too much.
  if (const Ref<CameraNoise> noise = _virtualCamera->Find<CameraNoise>())
    effect.Insert(0, Tween::To(noise, &CameraNoise::amplitudeGain, 0, 10).SetFrom(4));
  effect.Insert(0, Tween::OrthographicSize(_virtualCamera, 4, kMoveSeconds).SetEase(Ease::InBack));
  effect.Insert(0, MoveOffset({0.5f, _virtualCameraOffset.y, _virtualCameraOffset.z}, 3.5f));
  if (const Ref<RadialBlur> blur = Find<RadialBlur>())
    effect.Insert(0, Tween::To(blur, &RadialBlur::blurWidth, _blurTarget, kMoveSeconds));
  _battleSequence = effect.SetTarget(this).OnEnd({this, [this] {
                                                    if (!_follow) return;
                                                    _follow->followOffset = _usualOffset;
                                                    _virtualCamera->SetOrthographicSize(_usualSize);
                                                  }});
}

}  // namespace gearlock
