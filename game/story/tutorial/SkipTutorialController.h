#pragma once
#include "game/core/Core.h"

namespace gearlock {

class GameEvent;
class PlatformStorage;
class SkipConfirmationBox;

/// The way out of the opening tutorial. It may leave prepared documents in the saved game.
class SkipTutorialController : public Component {
  ENGINE_CLASS(SkipTutorialController, Component)

 public:
  static inline GameLocal<Ref<SkipTutorialController>> Instance;

  /// Skips if the players confirm.
  void AskToSkip();
  void SkipTutorial();
  void OverwriteSaveFile(Callback<void()> onComplete);
  void SetPlatformStorage(Ref<PlatformStorage> storage) { _storage = storage; }
  void EnableView(bool isShown);

  WiredEvent<> onTutorialSkip;

 private:
  void OnWake() override;
  void OnStart() override;
  void OnUpdate() override;
  Routine Ask();

  List<Ref<TextAsset>> saveFiles;  // each replaces the document of its name
  Ref<PlatformStorage> _storage;
  Ref<GameEvent> _gameplayExitTrigger;
  Ref<SceneObject> _view;  // shown during the opening tutorial
  Ref<SkipConfirmationBox> _question;

  Routine _asking;
};

}  // namespace gearlock
