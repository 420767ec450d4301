#pragma once
#include <atomic>
#include <cstdint>
#include <map>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

class Json;

/// Samples for both ears, 44,100 a second.
struct SoundBuffer {
  static constexpr int kRate = 44100;

  std::vector<float> left, right;

  SoundBuffer() = default;
  explicit SoundBuffer(size_t frames) : left(frames), right(frames) {}
  size_t Frames() const { return left.size(); }
  float Seconds() const { return static_cast<float>(Frames()) / kRate; }
};

/// One voice of a sound: a wave, its envelope and what colours it. SynthText.cpp reads it from content/sounds.
struct SynthLayer {
  enum class Wave { Sine, Triangle, Square, Saw, Noise };
  enum class Filter { None, Low, High, Band };

  Wave wave = Wave::Sine;
  std::vector<float> pitch;  // Hz, glides from one to the next; empty in instruments that play notes
  std::vector<float> notes;  // Hz, one after the other
  float step = 0.1f;         // seconds between notes
  float transpose = 0;       // semitones
  float start = 0, attack = 0.002f, hold = 0, decay = 0.2f, sustain = 0, release = 0.05f;  // seconds, sustain 0..1
  float length = 0;  // seconds until the release; 0 without one
  float level = 1, pan = 0;
  float duty = 0.5f;  // share of a square wave that is high
  float detune = 0;   // cents between two copies, one for each ear
  float fmRatio = 0, fmDepth = 0;
  float vibratoRate = 0, vibratoDepth = 0;  // Hz, semitones
  float tremoloRate = 0, tremoloDepth = 0;  // Hz, 0..1
  Filter filter = Filter::None;
  std::vector<float> cutoff;  // Hz, glides
  float resonance = 0;        // 0..1
  float drive = 0;

  float Seconds() const;
};

struct SynthEcho {
  float time = 0, feedback = 0.35f, mix = 0;
};

using SynthInstrument = std::vector<SynthLayer>;
using SynthInstruments = std::map<std::string, SynthInstrument, std::less<>>;

/// Notes over time, written as text.
struct Song {
  struct Note {
    float beat, beats;
    float pitch;  // Hz; 0 for a drum, which has its own
    float level;
  };
  struct Track {
    std::string instrument;
    std::vector<Note> notes;
  };

  float tempo = 120;  // beats a minute
  float beats = 0;
  std::vector<Track> tracks;

  float Seconds() const { return beats * 60 / tempo; }
};

/// What a clip is made from: layers or a song.
struct SoundRecipe {
  std::vector<SynthLayer> layers;
  Song song;
  SynthInstruments instruments;  // those that the song uses
  SynthEcho echo;
  float reverb = 0;      // 0..1
  float loop = 0;        // seconds after which it starts over without a seam; 0 plays it once
  float loudness = -20;  // decibels as heard, so that all sounds fit together
  uint32_t seed = 1;

  /// Known without making a single sample.
  float Seconds() const;
  bool IsLoop() const { return loop > 0 || song.beats > 0; }

  /// Takes its own members out of an item of the catalogue. Raises a JsonError that names the line.
  bool ReadMember(std::string_view name, const Json& value, const SynthInstruments& library);

  SoundBuffer Render(const std::atomic<bool>* isUnwanted = nullptr) const;
};

SynthInstrument ReadInstrument(const Json& content);

/// "A4" is 440 Hz, "C#5" and "Db5" are the same; 0 for anything else.
float NotePitch(std::string_view note);

}  // namespace engine
