#pragma once
#include "engine/object/Struct.h"
#include "engine/render/Camera.h"

namespace engine {

/// A place to look from. Of the active ones, the one switched on last drives the camera that has a CameraBrain.
class VirtualCamera : public Component {
  ENGINE_CLASS(VirtualCamera, Component)

 public:
  Ref<SceneObject> follow;
  float orthographicSize = 5;

  float GetOrthographicSize() const { return orthographicSize; }
  void SetOrthographicSize(float size) { orthographicSize = size; }
  void SetFollow(const Ref<SceneObject>& target) { follow = target; }

  uint64_t SwitchedOnAt() const { return _switchedOnAt; }

 protected:
  void OnEnabled() override;
  void OnDisabled() override;

 private:
  uint64_t _switchedOnAt = 0;  // counts up
};

/// Beside a virtual camera: moves it after its follow target. Without one the virtual camera stays where it is.
class CameraFollow : public Component {
  ENGINE_CLASS(CameraFollow, Component)

 public:
  Vector3 followOffset{0, 10, -10};  // in the world
  /// Seconds per axis of the view until it has all but arrived; 0 is there at once.
  Vector3 damping{1, 1, 1};

  void Advance(VirtualCamera& camera, float seconds);
  /// The next step goes straight to the target.
  void Snap() { _isNew = true; }
  /// Or sets out from where the virtual camera is.
  void Resume() { _isNew = false; }

 protected:
  void OnEnabled() override { Snap(); }

 private:
  bool _isNew = true;
};

/// Beside a virtual camera: shakes its picture.
class CameraNoise : public Component {
  ENGINE_CLASS(CameraNoise, Component)

 public:
  float amplitudeGain = 0, frequencyGain = 1;

  void SetAmplitudeGain(float gain) { amplitudeGain = gain; }
  Vector3 GetOffset() const;
};

/// Beside a camera: blends it to the virtual camera that counts.
class CameraBrain : public Component {
  ENGINE_CLASS(CameraBrain, Component)

 public:
  struct Blend {
    Ref<VirtualCamera> from, to;  // none stands for any
    float seconds = 0;
    ENGINE_STRUCT(Blend, from, to, seconds)
  };

  float defaultBlendTime = 2;  // seconds; 0 cuts
  List<Blend> blends;

  void Advance(float seconds);

 protected:
  void OnEnabled() override;
  void OnDisabled() override;

 private:
  struct Pose {
    Vector3 position;
    Quaternion rotation;
    float size = 5;
  };
  Ref<VirtualCamera> _active;
  Pose _from, _shown;
  bool _hasShown = false;
  float _elapsed = 0, _duration = 0;
};

/// Stands in the middle of its members, so that a virtual camera can follow them all.
class TargetGroup : public Component {
  ENGINE_CLASS(TargetGroup, Component)

 public:
  struct Member {
    Ref<SceneObject> target;
    float weight = 1, radius = 0;
    ENGINE_STRUCT(Member, target, weight, radius)
  };

  List<Member> members;

  void Advance();

 protected:
  void OnEnabled() override;
  void OnDisabled() override;
};

}  // namespace engine
