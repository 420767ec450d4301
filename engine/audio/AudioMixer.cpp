#include "engine/audio/AudioMixer.h"

#include "engine/audio/Audio.h"
#include "engine/object/Describe.h"

namespace engine {

DESCRIBE(AudioMixerSnapshot) { FIELDS(volumes, cutoff); }
DESCRIBE(AudioMixer) {}

void AudioMixer::TransitionToSnapshots(const List<Ref<AudioMixerSnapshot>>& snapshots, const List<float>& weights,
                                       float time) {
  Map<std::string, float> volumes;
  constexpr float open = 20000;  // Hz
  float octaves = 0;             // below that
  for (int i = 0; i < snapshots.Count(); ++i) {
    for (const auto& [category, decibels] : snapshots[i]->volumes) volumes.GetOrAdd(category) += decibels * weights[i];
    octaves += std::log2(std::max(snapshots[i]->cutoff, 20.0f) / open) *
               weights[i];  // halfway between pitches as ears hear it
  }
  Audio::Current().BlendTo(volumes, open * std::exp2(octaves), time);
}

}  // namespace engine
