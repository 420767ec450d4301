#include "engine/render/VirtualCamera.h"

#include "engine/math/Noise.h"
#include "engine/object/Describe.h"
#include "engine/render/RenderSystem.h"
#include "engine/scene/Time.h"

namespace engine {

DESCRIBE(VirtualCamera) {
  FIELDS(follow, orthographicSize);
  OPERATIONS(SetOrthographicSize, SetFollow);
}
DESCRIBE(CameraFollow) { FIELDS(followOffset, damping); }
DESCRIBE(CameraNoise) {
  FIELDS(amplitudeGain, frequencyGain);
  OPERATIONS(SetAmplitudeGain);
}
DESCRIBE(CameraBrain) { FIELDS(defaultBlendTime, blends); }
DESCRIBE(TargetGroup) { FIELDS(members); }

void VirtualCamera::OnEnabled() {
  _switchedOnAt = RenderSystem::Current().NextSwitch();
  RenderSystem::Current().Add(*this);
  if (const Ref<CameraFollow> body = Find<CameraFollow>()) body->Snap();
}
void VirtualCamera::OnDisabled() { RenderSystem::Current().Remove(*this); }

void CameraFollow::Advance(VirtualCamera& camera, float seconds) {
  if (!camera.follow) return;
  const Vector3 goal = camera.follow->Position() + followOffset;
  const Quaternion rotation = GetObject().Rotation();
  Vector3 way = rotation.Inverse() * (goal - Position());
  if (!_isNew)
    for (int axis = 0; axis < 3; ++axis)  // a hundredth is left after the damping's seconds
      if (damping[axis] > 0) way[axis] *= 1 - std::exp(-4.605f * seconds / damping[axis]);
  _isNew = false;
  // The last steps would be smaller than a float can tell, and it would never arrive.
  constexpr float closeEnough = 0.002f;
  const Vector3 next = Position() + rotation * way;
  SetPosition(Distance(next, goal) < closeEnough ? goal : next);
}

Vector3 CameraNoise::GetOffset() const {
  if (amplitudeGain == 0) return {};
  constexpr float reach = 0.25f, beat = 9;
  const float time = Time::Now() * frequencyGain * beat;
  return Vector3(PerlinNoise(time, 0.3f) - 0.5f, PerlinNoise(time, 7.7f) - 0.5f) * (2 * reach * amplitudeGain);
}

void CameraBrain::OnEnabled() {
  _active = {};
  _hasShown = false;
  _elapsed = _duration = 0;
  RenderSystem::Current().Add(*this);
}
void CameraBrain::OnDisabled() { RenderSystem::Current().Remove(*this); }

void CameraBrain::Advance(float seconds) {
  const Ref<Camera> lens = Find<Camera>();
  if (!lens) return;
  VirtualCamera* latest = nullptr;
  for (VirtualCamera* camera : RenderSystem::Current().VirtualCameras())
    if (camera->IsAlive() && (!latest || camera->SwitchedOnAt() > latest->SwitchedOnAt())) latest = camera;
  if (!latest) {
    _active = {};
    _hasShown = false;
    return;
  }
  const Ref<VirtualCamera> next = latest;
  if (next != _active) {
    const bool isFirst = !_hasShown;
    _duration = isFirst ? 0 : defaultBlendTime;
    for (const Blend& blend : blends)
      if (!isFirst && (!blend.from || blend.from == _active) && (!blend.to || blend.to == next)) {
        _duration = blend.seconds;
        break;
      }
    _elapsed = 0;
    _from = _shown;
    _active = next;
  } else {
    _elapsed += seconds;
  }
  Pose pose{next->Position(), next->GetObject().Rotation(), next->orthographicSize};
  if (_elapsed < _duration) {
    const float share = _elapsed / _duration, eased = share * share * (3 - 2 * share);
    pose = {Lerp(_from.position, pose.position, eased), Slerp(_from.rotation, pose.rotation, eased),
            Lerp(_from.size, pose.size, eased)};
  }
  _shown = pose;
  _hasShown = true;
  const Ref<CameraNoise> noise = next->Find<CameraNoise>();
  const Vector3 shake = noise && noise->IsEnabled() ? pose.rotation * noise->GetOffset() : Vector3();
  GetObject().SetPose(pose.position + shake, pose.rotation);
  lens->orthographicSize = pose.size;
}

void TargetGroup::OnEnabled() { RenderSystem::Current().Add(*this); }
void TargetGroup::OnDisabled() { RenderSystem::Current().Remove(*this); }

void TargetGroup::Advance() {
  float total = 0;
  for (const Member& member : members)
    if (member.target) total += member.weight;
  // Members without any weight count alike.
  Vector3 middle;
  float sum = 0;
  for (const Member& member : members) {
    if (!member.target) continue;
    const float weight = total > 0 ? member.weight : 1;
    middle += member.target->Position() * weight;
    sum += weight;
  }
  if (sum > 0) SetPosition(middle / sum);
}

}  // namespace engine
