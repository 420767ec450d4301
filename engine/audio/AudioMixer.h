#pragma once
#include "engine/asset/Asset.h"
#include "engine/object/List.h"
#include "engine/object/Map.h"

namespace engine {

/// A stored setting of the mixer.
class AudioMixerSnapshot : public DataAsset {
  ENGINE_CLASS(AudioMixerSnapshot, DataAsset)

 public:
  Map<std::string, float> volumes;  // decibels by category; those not named stay as they are
  float cutoff = 20000;             // Hz; all but menu sounds lose what lies above
};

/// Moves between snapshots.
class AudioMixer : public DataAsset {
  ENGINE_CLASS(AudioMixer, DataAsset)

 public:
  /// Weights add up to 1; seconds.
  void TransitionToSnapshots(const List<Ref<AudioMixerSnapshot>>& snapshots, const List<float>& weights, float time);
};

}  // namespace engine
