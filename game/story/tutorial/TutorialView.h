#pragma once
#include "game/core/ui/BaseView.h"
#include "game/story/tutorial/GameplayTutorialModel.h"

namespace engine {
class Rectangle;
}

namespace gearlock {

class AtlasUIPicker;

class TutorialView : public View<GameplayTutorialModel> {
  ENGINE_CLASS(TutorialView, BaseView)

 public:
  virtual void Init(Shared<GameplayTutorialModel> model) {}
  virtual void EventTriggered(const std::string& eventName) {}
};

/// The box with a tutorial's open page, and the markers that point at what it speaks of.
class GameplayTutorialView : public TutorialView {
  ENGINE_CLASS(GameplayTutorialView, TutorialView)

 public:
  void Init(Shared<GameplayTutorialModel> model) override;
  void EventTriggered(const std::string& eventName) override;
  void ShowNewTutorial(const TutorialPage& page);
  /// Hides the box and the markers.
  void ClearTutorial();
  // As the buttons do; for a tap on the box or on "Back".
  void Next();
  void Previous();
  void SpawnSuccessParticle();

 private:
  void PostAwake() override { ClearTutorial(); }
  void OnUpdate() override;
  void ShowText(const TutorialPage& page);
  Routine AutoNext(float seconds);

  Ref<Rectangle> _textBackground;
  Ref<AtlasUIPicker> _textCharacterPotrait;
  Ref<Label> _text;
  Ref<SceneObject> _textTutorialPanel, _previous, _next, _end;  // the prompts
  Ref<SceneObject> _worldTutorialParent;                        // of the markers
  /// Markers by the name of the channel that shows them, until the page closes.
  Map<std::string, List<Ref<SceneObject>>> _reactiveActivateEvent;

  Routine _activeCountdown;
  int _shownLayout = 0;
};

}  // namespace gearlock
