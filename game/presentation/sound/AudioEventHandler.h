#pragma once
#include "game/core/events/ISceneController.h"
#include "game/core/ui/BaseController.h"

namespace gearlock {

class AudioData;
class GameEventSceneCreated;

/// Turns raised event channels into sounds, applies the saved volumes and silences the game while it stands still.
class AudioEventHandler : public BaseControllerScenebound, public ISceneController {
  ENGINE_CLASS(AudioEventHandler, BaseControllerScenebound)

 public:
  static Ref<AudioEventHandler> Current() { return _instance; }

  /// Without the focus the sound waits until that returns.
  void OnEventRaised(std::string eventName);
  void PlayEvent(Ref<AudioData> audioData);
  void UpdateSound();
  void StopAllBGM();

  std::string GetSceneName() override { return "SoundScene"; }
  Ref<BaseControllerScenebound> GetSceneController() override { return this; }

 private:
  void OnWake() override;
  void OnEnabled() override;
  void OnGameStateChanged();
  void PauseCategories();

  static inline GameLocal<Ref<AudioEventHandler>> _instance;  // the first stays; two would play everything twice

  Ref<GameEventSceneCreated> _sceneCreatedEvent;
  List<Ref<AudioData>> _preloaded;  // music takes seconds to make: what is wanted first, in that order

  Map<std::string, List<Ref<AudioData>>> SingleAudioDatas;  // by the channel's name
  List<std::string> _delayedAudioEventForUnfocus;
};

}  // namespace gearlock
