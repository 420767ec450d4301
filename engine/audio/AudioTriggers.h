#pragma once
#include "engine/audio/Audio.h"
#include "engine/scene/Component.h"

namespace engine {

/// Lets triggers on different objects share one playing sound.
class AudioObjectContainer : public Component {
  ENGINE_CLASS(AudioObjectContainer, Component)

 public:
  Shared<PlayingSound> PlayingAudio() const { return _playingAudio; }
  void SetPlayingSound(Shared<PlayingSound> sound) { _playingAudio = std::move(sound); }

 private:
  Shared<PlayingSound> _playingAudio;
};

/// Sounds while its object is active.
class PlayAudioTrigger : public Component {
  ENGINE_CLASS(PlayAudioTrigger, Component)

 public:
  void Play();
  void Stop();

 private:
  void OnEnabled() override;
  void OnDisabled() override;

  std::string audioID;
  float volume = 1;
  float delay = 0;    // seconds
  float fadeOut = 0;  // seconds
  bool playOnEnable = true;
  bool stopOnDisable = true;
  bool addToContainer = false;          // the sound then goes on until a stop trigger ends it
  Ref<AudioObjectContainer> container;  // without one the trigger looks on its own object

  Shared<PlayingSound> _sound;
};

/// Ends a sound as soon as its object is active.
class StopAudioTrigger : public Component {
  ENGINE_CLASS(StopAudioTrigger, Component)

 public:
  void Stop();

 private:
  void OnEnabled() override;

  std::string audioID;
  float fadeOut = 0;  // seconds
  bool stopOnEnable = true;
  bool checkContainer = false;  // ends the container's sound instead of all with the id
  Ref<AudioObjectContainer> container;
};

}  // namespace engine
