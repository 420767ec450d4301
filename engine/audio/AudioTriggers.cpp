#include "engine/audio/AudioTriggers.h"

#include "engine/object/Describe.h"
#include "engine/render/Camera.h"
#include "engine/render/RenderSystem.h"
#include "engine/ui/Rectangle.h"

namespace engine {
namespace {

/// From which side something in the world is heard: that on which it is seen. Screens are heard from the middle.
float PanOf(const SceneObject& object) {
  constexpr float kWidth = 0.7f;  // nothing is lost on an ear that listens alone
  if (object.FindAbove<Rectangle>(true)) return 0;
  for (const Camera* camera : RenderSystem::Current().Cameras()) {
    const Vector3 seen = camera->WorldToViewportPoint(object.Position());
    const bool isInPicture = seen.x >= 0 && seen.x <= 1 && seen.y >= 0 && seen.y <= 1;
    if (isInPicture && seen.z >= camera->near && seen.z <= camera->far) return (seen.x * 2 - 1) * kWidth;
  }
  return 0;
}

}  // namespace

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
  if (_sound) _sound->SetPan(PanOf(GetObject()));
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
