#pragma once
#include "game/core/ui/BaseController.h"

namespace gearlock {

class GameplayTutorialModel;
class TutorialData;
class TutorialDatabase;
class TutorialView;

/// Plays the first tutorial of its list that is due and has not been completed. Wire CheckTutorial, then InitTutorial.
/// There are no tutorials in a session.
class TutorialController : public BaseControllerScenebound {
  ENGINE_CLASS(TutorialController, BaseControllerScenebound)

 public:
  TutorialController();
  ~TutorialController() override;

  virtual void CheckTutorial();
  void InitTutorial();
  /// Saves it as completed.
  void EndTutorial();
  void EventTriggered(std::string eventName);
  /// Hides it for good: it opens no further page.
  void Deactivate();
  void CleanTutorial() { _currentPlayingTutorial.clear(); }

  const Shared<GameplayTutorialModel>& Model() const { return _model; }

 protected:
  /// Empty when none is due.
  std::string FindDueTutorial();
  virtual void OnEndTutorial(const TutorialData& ended) {}
  /// Not completed yet. None while tutorials are switched off.
  List<Ref<TutorialData>> TutorialsLeft() const;
  void CreateView();
  void OnDestroyed() override;

  std::string _currentPlayingTutorial;

 private:
  static void Raise(const std::string& channelName);

  std::string _viewResourcePath;  // of the view's template, unless there is a view
  Ref<TutorialView> _view;
  Ref<TutorialDatabase> _allTutorials;
  std::string _startTrigger = "Trigger_Tutorial_Start",
              _endTrigger = "Trigger_Tutorial_End";  // in EventTrigger/Gameplay
  bool _destroyOnTutorialNotFound = false;
  bool _destroyOnEnd = true;

  Shared<GameplayTutorialModel> _model;
};

/// In a battle: goes on with the tutorial that is playing, and sets up the battles that tutorials ask for.
class GameplayTutorialController : public TutorialController {
  ENGINE_CLASS(GameplayTutorialController, TutorialController)

 public:
  /// Before the stage is built.
  void PreTutorial();
  void CheckTutorial() override;

 private:
  void OnEndTutorial(const TutorialData& ended) override;
  void OnDestroyed() override;
};

}  // namespace gearlock
