#pragma once
#include <algorithm>
#include <cmath>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/audio/AudioOutput.h"
#include "engine/object/Map.h"
#include "engine/object/Shared.h"
#include "engine/scene/System.h"

namespace engine {

class SampleKeeper;

/// A number that takes its time.
struct AudioFade {
  float now = 1, target = 1, perSecond = 0;

  void To(float value, float seconds) {
    target = value;
    if (seconds <= 0) now = value;
    perSecond = seconds > 0 ? std::abs(target - now) / seconds : 0;
  }
  void Advance(float seconds) {
    if (now < target) now = std::min(target, now + perSecond * seconds);
    if (now > target) now = std::max(target, now - perSecond * seconds);
  }
};

/// A sound while it can be heard. Whoever keeps it afterwards finds it ended.
class PlayingSound : public Record {
 public:
  /// The id that it was asked for by.
  const std::string& Id() const { return _id; }
  const AudioItem& Item() const { return *_item; }
  bool IsPlaying() const { return !_isOver && !_isStopping; }
  /// Seconds from its start. Music begins again when it reaches its length.
  float Position() const { return _position; }
  float Length() const { return _clip->Seconds(); }

  void Stop(float fadeOut = 0);
  void SetVolume(float volume) { _volume = volume; }
  void Pause(float fadeOut = 0);
  void Unpause(float fadeIn = 0);
  bool IsPaused() const { return _pause.target == 0; }

 private:
  friend class Audio;

  std::string _id;
  std::shared_ptr<const AudioItem> _item;
  std::shared_ptr<const AudioClip> _clip;
  std::shared_ptr<AudioOutput::Voice> _voice;  // none without a device
  float _position = 0, _delay = 0, _volume = 1, _rate = 1;
  AudioFade _end, _pause;
  bool _isStopping = false, _isOver = false;
};

/// Sounds and music of one running game. Without a sound device all goes on as usual, only unheard.
class Audio : public System {
  ENGINE_SYSTEM(Audio)

 public:
  Audio();
  ~Audio() override;

  static Audio& Current();

  /// Null for an id that the catalogue does not answer to.
  std::shared_ptr<const AudioItem> FindItem(std::string_view id) const;
  /// Other sounds than those of content/sounds.
  void SetCatalogue(std::shared_ptr<const AudioCatalogue> catalogue);
  const AudioCatalogue& Catalogue() const { return *_catalogue; }
  /// Where it is heard. A game with a window has the sound device.
  void SetOutput(std::unique_ptr<AudioOutput> output);

  /// None for an unknown id, and for an effect while its category is paused: in a session the others play on, and all
  /// that they did meanwhile would be heard at once. Times in seconds.
  Shared<PlayingSound> Play(std::string_view id, float volume = 1, float delay = 0, float startTime = 0);
  /// Every playing sound of this id.
  void Stop(std::string_view id, float fadeOut = 0);
  bool IsPlaying(std::string_view id) const;
  /// So that it sounds at once when it is wanted.
  void Preload(std::string_view id);

  /// Music plays one at a time: a new piece fades the old one out.
  Shared<PlayingSound> PlayMusic(std::string_view id, float volume = 1, float delay = 0, float startTime = 0);
  /// None while no music plays; music that is fading out is over.
  Shared<PlayingSound> CurrentMusic() const;
  void StopMusic(float fadeOut = 0);
  void PauseMusic(float fadeOut = 0);
  void UnpauseMusic(float fadeIn = 0);

  void SetCategoryVolume(std::string_view category, float volume);
  float CategoryVolume(std::string_view category);
  void PauseCategory(std::string_view category, float fadeOut = 0);
  void UnpauseCategory(std::string_view category, float fadeIn = 0);
  bool IsCategoryPaused(std::string_view category);
  /// From silence to its volume; ends a fade-out that is under way.
  void FadeInCategory(std::string_view category, float seconds);

  /// How loud a category is now with all that bears on it, 1 is full.
  float HeardVolume(std::string_view category);
  /// Moves the mixer: decibels by category, 0 for those not named, and above which pitch all but menus is muffled.
  void BlendTo(const Map<std::string, float>& decibels, float cutoff, float seconds);

 private:
  struct Category {
    std::string name;
    float volume = 1;
    AudioFade pause, fade;
    AudioFade mix{0, 0};  // decibels
  };

  void OnGameStarted() override;
  void Animate() override;
  Category& FindCategory(std::string_view name);
  void StartVoice(PlayingSound& sound);
  void Advance(PlayingSound& sound, float seconds);
  float GainOf(const PlayingSound& sound);

  std::shared_ptr<const AudioCatalogue> _catalogue;
  std::unique_ptr<AudioOutput> _output;
  std::unique_ptr<SampleKeeper> _keeper;  // with an output
  std::vector<Shared<PlayingSound>> _sounds;
  Shared<PlayingSound> _music;
  std::vector<Category> _categories;
  AudioFade _octaves{0, 0};  // taken off the top by the mixer
};

}  // namespace engine
