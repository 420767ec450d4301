#pragma once
#include "engine/audio/Synth.h"

namespace engine {

/// How loud ears find a sound, in decibels below full scale: short sounds by their loudest fifth of a second,
/// long ones by their average.
float MeasureLoudness(const SoundBuffer& sound);

/// Brings a sound to a loudness, rounding off peaks that would not fit.
void SetLoudness(SoundBuffer& sound, float decibels);

}  // namespace engine
