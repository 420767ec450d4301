#include "engine/audio/AudioTriggers.h"

#include "engine/object/Describe.h"

namespace engine {

DESCRIBE(AudioObjectContainer) {}

DESCRIBE(PlayAudioTrigger) {
  FIELDS(audioID, volume, delay, fadeOut, playOnEnable, stopOnDisable, addToContainer, container);
  SOUND_IDS(audioID);
  OPERATIONS(Play, Stop);
}

DESCRIBE(StopAudioTrigger) {
  FIELDS(audioID, fadeOut, stopOnEnable, checkContainer, container);
  SOUND_IDS(audioID);
  OPERATIONS(Stop);
}

void PlayAudioTrigger::OnEnabled() {
  if (playOnEnable) Play();
}

void PlayAudioTrigger::OnDisabled() {
  if (stopOnDisable && !addToContainer) Stop();
}

void PlayAudioTrigger::Play() {
  if (_sound && _sound->Item().clips[0]->IsLoop()) Stop();  // nobody could end it any more
  _sound = Audio::Current().Play(audioID, volume, delay);
  if (!addToContainer) return;
  if (!container) container = Find<AudioObjectContainer>();
  if (container) container->SetPlayingSound(_sound);
}

void PlayAudioTrigger::Stop() {
  if (_sound) _sound->Stop(fadeOut);
  _sound = nullptr;
}

void StopAudioTrigger::OnEnabled() {
  if (stopOnEnable) Stop();
}

void StopAudioTrigger::Stop() {
  if (!checkContainer) {
    Audio::Current().Stop(audioID, fadeOut);
    return;
  }
  if (!container) container = Find<AudioObjectContainer>();
  if (!container) return;
  if (container->PlayingAudio()) container->PlayingAudio()->Stop(fadeOut);
  container->SetPlayingSound(nullptr);
}

}  // namespace engine
