#pragma once
#include <atomic>
#include <memory>
#include <mutex>
#include <string>
#include <string_view>
#include <vector>

#include "engine/audio/Synth.h"

namespace engine {

/// Finished samples, both ears in turn.
struct AudioSamples {
  std::vector<int16_t> frames;
  bool isLoop = false;

  size_t Frames() const { return frames.size() / 2; }
};

/// One way in which an item can sound. Its length is known before it has been made.
class AudioClip {
 public:
  explicit AudioClip(SoundRecipe recipe) : _recipe(std::move(recipe)), _seconds(_recipe.Seconds()) {}

  float Seconds() const { return _seconds; }
  bool IsLoop() const { return _recipe.IsLoop(); }
  float Loudness() const { return _recipe.loudness; }  // decibels

  /// Null until somebody has made them. Any thread may ask.
  std::shared_ptr<const AudioSamples> Samples() const;
  /// Takes up to a second for music. Gives up, with null, as soon as the flag is set.
  std::shared_ptr<const AudioSamples> Make(const std::atomic<bool>* isUnwanted = nullptr) const;
  void Forget() const;

 private:
  SoundRecipe _recipe;
  float _seconds;
  mutable std::mutex _mutex;
  mutable std::shared_ptr<const AudioSamples> _samples;
};

/// A sound or piece of music that the game asks for by its id.
struct AudioItem {
  std::string id;        // a * stands for any text: the piece for places that have none of their own
  std::string category;  // "Music" for music
  float volume = 1;
  float pitchSpread = 0;  // semitones up or down, by chance, so that steps don't sound like a machine
  std::vector<std::shared_ptr<AudioClip>> clips;

  bool IsMusic() const { return category == "Music"; }
};

/// Everything that can be heard, from content/sounds.
class AudioCatalogue {
 public:
  /// Reads all files of a folder. Raises an error that names file and line.
  static std::shared_ptr<const AudioCatalogue> Open(const std::string& folder);

  void AddInstruments(const Json& file);
  void AddItems(const Json& file);

  /// Null for an id that nothing answers to.
  std::shared_ptr<const AudioItem> Find(std::string_view id) const;
  const std::vector<std::shared_ptr<const AudioItem>>& Items() const { return _items; }

 private:
  SynthInstruments _instruments;
  std::vector<std::shared_ptr<const AudioItem>> _items;
};

}  // namespace engine
