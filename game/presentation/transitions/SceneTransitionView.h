#pragma once
#include "game/core/ui/BaseView.h"
#include "game/data/definitions/SceneTransitionModel.h"

namespace gearlock {

class GameEvent;

/// Covers the screen, changes the scene behind the cover, and uncovers it. Runs one transition at a time.
class SceneTransitionView : public BaseView {
  ENGINE_CLASS(SceneTransitionView, BaseView)

 public:
  /// A host for routines that must outlive whoever starts them. Not a view: those are inactive most of the time.
  static Ref<Component> instance();

  void Init(Shared<SceneTransitionModel> model) { _model = model; }

  /// Ignored while a transition of this view runs; a guest, whom the host leads, goes there afterwards, to the last of
  /// several. `onLoading` runs when the old scene is gone, `onComplete` when the new one shows. An unknown scene is
  /// logged, and the present one is uncovered again. So it is when another view has meanwhile left for a scene that was
  /// asked for later.
  void TransitionTo(Shared<SceneRegistry> registry, const std::string& sceneName, Callback<void()> onComplete = {},
                    Callback<void()> onLoading = {});
  void TransitionTo(Shared<SceneRegistry> registry, int buildIndex, Callback<void()> onComplete = {},
                    Callback<void()> onLoading = {});
  void TransitionByModel(Shared<SceneRegistry> registry, Callback<void()> onComplete = {},
                         Callback<void()> onLoading = {});

  /// A player has pressed submit in this frame.
  static bool ConfirmToContinue();

  bool IsOnTransition() const { return isOnTransition; }
  void GCCollected() { _waitClearScene = false; }
  void SetTransitionIsFalse() { isOnTransition = false; }

 protected:
  struct Trip {
    Shared<SceneRegistry> registry;
    std::string sceneName;
    Callback<void()> onComplete, onLoading;
    int number;  // in the order in which trips were asked for, through whichever view

    bool IsOvertaken() const;
    bool LeadsSomewhere() const { return registry->Find(sceneName) || SceneManager::Exists(sceneName); }
  };

  void OnWake() override;
  virtual void PreAnimate() {}
  /// The target scene is ready.
  virtual void PostAnimate();
  virtual Routine Transition(Trip trip);

  /// What happens behind every cover: clears the old scene away and brings up the target.
  Routine ChangeScene(Trip trip);
  // A failure in these is logged and goes no further: the cover has to come off whatever a listener does.
  void Announce(const Ref<GameEvent>& event);
  void Attempt(const Callback<void()>& call);

  Ref<GameEvent> _transitionBeginEvent;
  Ref<GameEvent> _transitionEndEvent;
  bool IgnoreGarbageCollectionOnLoad = false;

 private:
  void Begin(Trip trip);
  Routine ClearScene();

  Shared<SceneTransitionModel> _model;
  bool isOnTransition = false;
  std::string _lastAsked;  // the scene where this view ends up
  Callback<void()> _next;  // a guest's way on
  bool _waitClearScene = false;
};

}  // namespace gearlock
