#include "engine/audio/Synth.h"

#include <future>
#include <numbers>

#include "engine/audio/Loudness.h"

namespace engine {
namespace {

constexpr float kRate = SoundBuffer::kRate;
constexpr float kPi = std::numbers::pi_v<float>;
constexpr int kBlock = 16;        // frames between looks at glides and envelopes
constexpr float kFadeOut = 6.9f;  // e to this power: what counts as silence

/// Along a list of values by equal ratios, as ears hear pitch.
float Glide(const std::vector<float>& values, float share) {
  if (values.size() == 1) return values[0];
  const float at = std::clamp(share, 0.0f, 1.0f) * static_cast<float>(values.size() - 1);
  const size_t index = std::min(static_cast<size_t>(at), values.size() - 2);
  return values[index] * std::pow(values[index + 1] / values[index], at - static_cast<float>(index));
}

float Envelope(const SynthLayer& layer, float time, float gate) {
  float level;
  if (time < layer.attack)
    level = time / layer.attack;
  else if (time < layer.attack + layer.hold)
    level = 1;
  else
    level =
        layer.sustain + (1 - layer.sustain) * std::exp(-kFadeOut * (time - layer.attack - layer.hold) / layer.decay);
  if (time > gate) level *= std::exp(-kFadeOut * (time - gate) / layer.release);
  return level;
}

float NoteSeconds(const SynthLayer& layer, float gate) {
  const float ownEnd = layer.attack + layer.hold + layer.decay;
  return layer.sustain > 0 || gate + layer.release < ownEnd ? gate + layer.release : ownEnd;
}

float GateOf(const SynthLayer& layer) {
  return layer.length > 0 ? layer.length : layer.attack + layer.hold + layer.decay;
}

/// Takes the edge off a jump, which would otherwise ring at pitches that nobody wrote.
float Smooth(float phase, float step) {
  if (phase < step) {
    const float t = phase / step;
    return t + t - t * t - 1;
  }
  if (phase > 1 - step) {
    const float t = (phase - 1) / step;
    return t * t + t + t + 1;
  }
  return 0;
}

struct Oscillator {
  float phase = 0, modulator = 0;
  uint32_t noise;

  float Next(const SynthLayer& layer, float pitch, float depth) {
    if (layer.wave == SynthLayer::Wave::Noise) {
      noise = noise * 1664525u + 1013904223u;
      return static_cast<float>(static_cast<int32_t>(noise)) / 2147483648.0f;
    }
    const float step = std::min(pitch / kRate, 0.45f);
    float bent = phase;
    if (depth > 0) {
      bent += depth * std::sin(2 * kPi * modulator) / (2 * kPi);
      bent -= std::floor(bent);
      modulator += step * layer.fmRatio;
      modulator -= std::floor(modulator);
    }
    phase += step;
    phase -= std::floor(phase);
    switch (layer.wave) {
      case SynthLayer::Wave::Triangle:
        return 4 * std::abs(bent - 0.5f) - 1;
      case SynthLayer::Wave::Saw:
        return 2 * bent - 1 - Smooth(bent, step);
      case SynthLayer::Wave::Square: {
        float other = bent + 1 - layer.duty;
        other -= std::floor(other);
        return (bent < layer.duty ? 1.0f : -1.0f) + Smooth(bent, step) - Smooth(other, step) - (2 * layer.duty - 1);
      }
      default:
        return std::sin(2 * kPi * bent);
    }
  }
};

/// A state-variable filter; steady however fast its cutoff moves.
struct Filter {
  float first = 0, second = 0;

  float Next(SynthLayer::Filter kind, float x, float g, float k) {
    const float a = 1 / (1 + g * (g + k));
    const float high = (x - (g + k) * first - second) * a;
    const float band = g * high + first;
    first = g * high + band;
    const float low = g * band + second;
    second = g * band + low;
    return kind == SynthLayer::Filter::Low ? low : kind == SynthLayer::Filter::High ? high : band;
  }
};

/// One note of a layer, added at a frame of the target. A song's notes wrap around its end.
void AddNote(SoundBuffer& target, size_t at, const SynthLayer& layer, float pitch, float gate, float level,
             uint32_t seed, bool wraps) {
  const float seconds = NoteSeconds(layer, gate);
  const size_t frames = static_cast<size_t>(seconds * kRate);
  const float tuning = std::pow(2.0f, layer.transpose / 12);
  const int copies = layer.detune > 0 ? 2 : 1;
  for (int copy = 0; copy < copies; ++copy) {
    Oscillator oscillator{0, 0, seed * 2654435761u + static_cast<uint32_t>(copy) * 40503u + 1};
    if (copy) oscillator.phase = 0.37f;
    Filter filter;
    const float cents = copies == 1 ? 0 : (copy ? 0.5f : -0.5f) * layer.detune;
    const float pan = std::clamp(layer.pan + (copies == 1 ? 0 : (copy ? 0.6f : -0.6f)), -1.0f, 1.0f);
    const float left = std::cos((pan + 1) * kPi / 4), right = std::sin((pan + 1) * kPi / 4);
    float hertz = 0, g = 0, depth = 0, gain = 0, gainStep = 0;
    for (size_t i = 0; i < frames; ++i) {
      if (i % kBlock == 0) {
        const float time = static_cast<float>(i) / kRate, share = time / seconds;
        hertz = (layer.pitch.empty() ? pitch : Glide(layer.pitch, share)) * tuning;
        float semitones = cents / 100;
        if (layer.vibratoDepth > 0) semitones += layer.vibratoDepth * std::sin(2 * kPi * layer.vibratoRate * time);
        if (semitones != 0) hertz *= std::pow(2.0f, semitones / 12);
        if (layer.filter != SynthLayer::Filter::None)
          g = std::tan(kPi * std::clamp(Glide(layer.cutoff, share), 20.0f, kRate * 0.45f) / kRate);
        const float envelope = Envelope(layer, time + kBlock / kRate, gate);
        depth = layer.fmDepth * envelope;
        float wanted = envelope * level * layer.level / static_cast<float>(copies);
        if (layer.tremoloDepth > 0)
          wanted *= 1 - layer.tremoloDepth * (0.5f + 0.5f * std::sin(2 * kPi * layer.tremoloRate * time));
        if (i + kBlock >= frames) wanted = 0;
        gainStep = (wanted - gain) / kBlock;
      }
      float sample = oscillator.Next(layer, hertz, depth);
      if (layer.filter != SynthLayer::Filter::None)
        sample = filter.Next(layer.filter, sample, g, 2 - 1.9f * layer.resonance);
      if (layer.drive > 0) sample = std::tanh(sample * (1 + layer.drive)) / std::tanh(1 + layer.drive);
      gain += gainStep;
      size_t place = at + i;
      if (place >= target.Frames()) {
        if (!wraps) break;
        place %= target.Frames();
      }
      target.left[place] += sample * gain * left;
      target.right[place] += sample * gain * right;
    }
  }
}

void AddLayer(SoundBuffer& target, const SynthLayer& layer, uint32_t seed) {
  const float gate = GateOf(layer);
  if (layer.notes.empty()) {
    AddNote(target, static_cast<size_t>(layer.start * kRate), layer, 440, gate, 1, seed, false);
    return;
  }
  for (size_t i = 0; i < layer.notes.size(); ++i) {
    const float start = layer.start + static_cast<float>(i) * layer.step;
    if (layer.notes[i] > 0)
      AddNote(target, static_cast<size_t>(start * kRate), layer, layer.notes[i], gate, 1, seed + i, false);
  }
}

constexpr uint32_t kPlayers = 4;  // threads that share a song, so that the menu's music is there with the menu

/// The players take the notes in turns.
SoundBuffer PlayShare(const SoundRecipe& recipe, uint32_t player, const std::atomic<bool>* isUnwanted) {
  SoundBuffer sound(static_cast<size_t>(recipe.song.Seconds() * kRate));
  const float beat = 60 / recipe.song.tempo;
  uint32_t noteSeed = recipe.seed, turn = 0;
  for (const Song::Track& track : recipe.song.tracks) {
    const auto instrument = recipe.instruments.find(track.instrument);
    if (instrument == recipe.instruments.end()) continue;
    for (const Song::Note& note : track.notes) {
      if (isUnwanted && *isUnwanted) return sound;
      const bool isMine = turn++ % kPlayers == player;
      const size_t at = static_cast<size_t>(note.beat * beat * kRate);
      for (const SynthLayer& layer : instrument->second) {
        const float gate = note.pitch > 0 ? note.beats * beat : GateOf(layer);
        ++noteSeed;
        const float touch = 0.85f + 0.3f * static_cast<float>(noteSeed * 2654435761u >> 8) / (1 << 24);  // by hand
        if (isMine) AddNote(sound, at, layer, note.pitch, gate, note.level * touch, noteSeed, true);
      }
    }
  }
  return sound;
}

SoundBuffer PlaySong(const SoundRecipe& recipe, const std::atomic<bool>* isUnwanted) {
  std::vector<std::future<SoundBuffer>> others;
  for (uint32_t player = 1; player < kPlayers; ++player)
    others.push_back(std::async(std::launch::async, PlayShare, std::cref(recipe), player, isUnwanted));
  SoundBuffer sound = PlayShare(recipe, 0, isUnwanted);
  for (std::future<SoundBuffer>& other : others) {
    const SoundBuffer share = other.get();
    for (size_t i = 0; i < sound.Frames(); ++i) {
      sound.left[i] += share.left[i];
      sound.right[i] += share.right[i];
    }
  }
  return sound;
}

/// Runs over a loop twice, so that what rings at its end is heard at its start.
template <class Effect>
void Apply(SoundBuffer& sound, bool isLoop, Effect effect) {
  for (int turn = isLoop ? 0 : 1; turn < 2; ++turn)
    for (size_t i = 0; i < sound.Frames(); ++i) {
      float left = sound.left[i], right = sound.right[i];
      effect(left, right);
      if (turn == 0) continue;
      sound.left[i] = left;
      sound.right[i] = right;
    }
}

struct Delay {
  std::vector<float> line;
  size_t at = 0;

  explicit Delay(float seconds) : line(std::max<size_t>(1, static_cast<size_t>(seconds * kRate))) {}
  float Read() const { return line[at]; }
  void Write(float value) {
    line[at] = value;
    at = at + 1 == line.size() ? 0 : at + 1;
  }
};

void AddEcho(SoundBuffer& sound, const SynthEcho& echo, bool isLoop) {
  Delay left(echo.time), right(echo.time);
  Apply(sound, isLoop, [&](float& l, float& r) {
    const float fromLeft = left.Read(), fromRight = right.Read();
    left.Write((l + fromRight) * echo.feedback);  // bounces from ear to ear
    right.Write((r + fromLeft) * echo.feedback);
    l += fromLeft * echo.mix;
    r += fromRight * echo.mix;
  });
}

/// A small hall: combs give its ring, all-passes blur them.
struct Hall {
  std::vector<Delay> combs, blurs;
  std::vector<float> damped;

  explicit Hall(float shift) {
    for (float seconds : {0.0297f, 0.0371f, 0.0411f, 0.0437f}) combs.emplace_back(seconds + shift);
    for (float seconds : {0.0050f, 0.0017f}) blurs.emplace_back(seconds + shift / 4);
    damped.resize(combs.size());
  }
  float Next(float input) {
    float sum = 0;
    for (size_t i = 0; i < combs.size(); ++i) {
      const float old = combs[i].Read();
      damped[i] += 0.65f * (old - damped[i]);
      combs[i].Write(input + damped[i] * 0.78f);
      sum += old;
    }
    for (Delay& blur : blurs) {
      const float old = blur.Read();
      const float fresh = sum + old * 0.6f;
      blur.Write(fresh);
      sum = old - fresh * 0.6f;
    }
    return sum * 0.3f;
  }
};

void AddReverb(SoundBuffer& sound, float amount, bool isLoop) {
  Hall left(0), right(0.0009f);
  Apply(sound, isLoop, [&](float& l, float& r) {
    const float middle = (l + r) / 2;
    l += amount * left.Next(middle);
    r += amount * right.Next(middle);
  });
}

/// Lays what comes after the loop's end over its start.
void CloseLoop(SoundBuffer& sound, float seconds) {
  const size_t length = std::min(static_cast<size_t>(seconds * kRate), sound.Frames());
  for (auto* side : {&sound.left, &sound.right}) {
    const size_t rest = std::min(side->size() - length, length);
    for (size_t i = 0; i < rest; ++i) {
      const float share = static_cast<float>(i) / static_cast<float>(rest);
      (*side)[i] = (*side)[i] * std::sqrt(share) + (*side)[length + i] * std::sqrt(1 - share);
    }
    side->resize(length);
  }
}

}  // namespace

float SynthLayer::Seconds() const {
  const float last = notes.empty() ? 0 : static_cast<float>(notes.size() - 1) * step;
  return start + last + NoteSeconds(*this, GateOf(*this));
}

float SoundRecipe::Seconds() const {
  if (song.beats > 0) return song.Seconds();
  if (loop > 0) return loop;
  float seconds = 0;
  for (const SynthLayer& layer : layers) seconds = std::max(seconds, layer.Seconds());
  if (echo.mix > 0) seconds += echo.time * 4;
  if (reverb > 0) seconds += 0.25f;
  return seconds;
}

SoundBuffer SoundRecipe::Render(const std::atomic<bool>* isUnwanted) const {
  SoundBuffer sound;
  if (song.beats > 0) {
    sound = PlaySong(*this, isUnwanted);
    if (isUnwanted && *isUnwanted) return {};
  } else {
    // A loop needs some sound beyond its end to blend into its start.
    sound = SoundBuffer(static_cast<size_t>((loop > 0 ? loop * 1.25f : Seconds()) * kRate));
    for (size_t i = 0; i < layers.size(); ++i) AddLayer(sound, layers[i], seed + static_cast<uint32_t>(i) * 7919);
  }
  const bool isSong = song.beats > 0;
  if (echo.mix > 0) AddEcho(sound, echo, isSong);
  if (reverb > 0) AddReverb(sound, reverb, isSong);
  if (loop > 0 && !isSong) CloseLoop(sound, loop);
  SetLoudness(sound, loudness);
  if (!IsLoop()) {
    const size_t fade = std::min<size_t>(sound.Frames(), 400);  // what still rings must not end with a click
    for (auto* side : {&sound.left, &sound.right})
      for (size_t i = 0; i < fade; ++i)
        (*side)[side->size() - 1 - i] *= static_cast<float>(i) / static_cast<float>(fade);
  }
  return sound;
}

}  // namespace engine
