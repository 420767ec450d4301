#pragma once
#include "game/core/Core.h"

namespace engine {
class AudioMixer;
class AudioMixerSnapshot;
}  // namespace engine

namespace gearlock {

/// Blends a snapshot into the mix while it is enabled.
class AudioSnapshotChangeTrigger : public Component {
  ENGINE_CLASS(AudioSnapshotChangeTrigger, Component)

 public:
  Ref<AudioMixerSnapshot> snapShotUsed;
  bool isExclusiveSnapshot = false;  // it alone decides the mix
  int priority = 0;                  // among exclusive ones
  float blendStrength = 1;
  float blendInTime = 0.1f, blendOutTime = 0.1f;  // seconds

 private:
  void OnEnabled() override;
  void OnDisabled() override;
};

/// Moves the mixer to the weighted blend of the enabled triggers.
class AudioSnapshotChangeManager : public Component {
  ENGINE_CLASS(AudioSnapshotChangeManager, Component)

 public:
  static inline GameLocal<Ref<AudioSnapshotChangeManager>> instance;

  void RegisterTrigger(AudioSnapshotChangeTrigger& trigger);
  void UnregisterTrigger(AudioSnapshotChangeTrigger& trigger);

 private:
  using Triggers = List<Ref<AudioSnapshotChangeTrigger>>;

  // Not when it wakes: a second sound scene removes itself before it starts.
  void OnStart() override { instance = this; }
  void OnSnapshotChanges(AudioSnapshotChangeTrigger& changed);
  Triggers Chosen() const;

  Ref<AudioMixer> audioMixerObject;
  Ref<AudioMixerSnapshot> defaultSnapshot;

  Triggers activeAudioSnapshotChanges;
  std::optional<Triggers> _lastActiveChange;
};

}  // namespace gearlock
