/*
 * Keeps the mixer on a blend of snapshots that follows which triggers are enabled. Triggers
 * register and unregister themselves; either way the manager picks those that count, compares them
 * with its last pick and starts a transition only when the pick differs. The length of the
 * transition comes from the trigger that changed.
 */
#include "game/presentation/sound/AudioSnapshotChangeManager.h"

#include "engine/audio/AudioMixer.h"

namespace gearlock {

using Manager = AudioSnapshotChangeManager;

DESCRIBE(AudioSnapshotChangeTrigger) {
  FIELDS(snapShotUsed, isExclusiveSnapshot, priority, blendStrength, blendInTime, blendOutTime);
}

void AudioSnapshotChangeTrigger::OnEnabled() {
  if (Manager::instance && snapShotUsed) Manager::instance->RegisterTrigger(*this);
}

void AudioSnapshotChangeTrigger::OnDisabled() {
  if (Manager::instance) Manager::instance->UnregisterTrigger(*this);
}

DESCRIBE(AudioSnapshotChangeManager) {
  FIELDS(audioMixerObject, defaultSnapshot);
  REQUIRED(audioMixerObject, defaultSnapshot);
}

void Manager::RegisterTrigger(AudioSnapshotChangeTrigger& trigger) {
  activeAudioSnapshotChanges.Add(&trigger);
  OnSnapshotChanges(trigger);
}

void Manager::UnregisterTrigger(AudioSnapshotChangeTrigger& trigger) {
  // Dead references go too, since Chosen reads through each entry.
  activeAudioSnapshotChanges.RemoveWhere([&](const auto& active) { return !active || active.Get() == &trigger; });
  OnSnapshotChanges(trigger);
}

Manager::Triggers Manager::Chosen() const {
  Ref<AudioSnapshotChangeTrigger> exclusive;
  // With equal priorities, `>=` lets the one registered last win.
  for (const auto& trigger : activeAudioSnapshotChanges)
    if (trigger->isExclusiveSnapshot && (!exclusive || trigger->priority >= exclusive->priority)) exclusive = trigger;
  return exclusive ? Triggers{exclusive} : activeAudioSnapshotChanges;
}

void Manager::OnSnapshotChanges(AudioSnapshotChangeTrigger& changed) {
  const Triggers chosen = Chosen();
  // An ordinary trigger enabled under an exclusive one leaves the pick as it was, so no transition
  // starts.
  if (_lastActiveChange && _lastActiveChange->Count() == chosen.Count() &&
      !chosen.Any([&](const auto& trigger) { return !_lastActiveChange->Contains(trigger); }))
    return;
  _lastActiveChange = chosen;

  float sum = 0;
  for (const auto& trigger : chosen) sum += trigger->blendStrength;
  const bool comesIn = chosen.Any([&](const auto& trigger) { return trigger.Get() == &changed; });
  const float seconds = comesIn ? changed.blendInTime : changed.blendOutTime;
  // With no triggers, or strengths adding up to 0, there is nothing to divide by; the default
  // snapshot takes over.
  if (sum <= 0) return audioMixerObject->TransitionToSnapshots({defaultSnapshot}, {1.0f}, seconds);

  List<Ref<AudioMixerSnapshot>> snapshots;
  List<float> weights;
  for (const auto& trigger : chosen) {
    if (!snapshots.Contains(trigger->snapShotUsed)) {
      snapshots.Add(trigger->snapShotUsed);
      weights.Add(0);
    }
    // Strengths 1 and 3 give weights 0.25 and 0.75, or 1 together if both use the same snapshot.
    weights[snapshots.IndexOf(trigger->snapShotUsed)] += trigger->blendStrength / sum;
  }
  audioMixerObject->TransitionToSnapshots(snapshots, weights, seconds);
}

}  // namespace gearlock
