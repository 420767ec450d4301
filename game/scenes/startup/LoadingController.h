#pragma once
#include "game/core/ui/BaseController.h"
#include "game/core/ui/BaseView.h"

namespace engine {
class Label;
}  // namespace engine

namespace gearlock {

class GameEvent;

/// The loading text, with dots that count up.
class LoadingView : public BaseView {
  ENGINE_CLASS(LoadingView, BaseView)

  void OnUpdate() override;

  Ref<Label> _loadingText;
  int dotMax = 3;
  float _waitTime = 1.5f;  // seconds from one dot to the next

  int dotCurrent = 0;
  float _currentTime = 0;
};

/// Decides half a second after its start where the game begins. The saves must have been read by then.
class LoadingController : public BaseControllerScenebound {
  ENGINE_CLASS(LoadingController, BaseControllerScenebound)

 public:
  /// Writes the choice into the scene-target variable and raises the loading-end event.
  void StartLoading();
  void ShowLoading(bool isShown);

 private:
  void OnStart() override;

  Ref<LoadingView> _view;
  Ref<GameEvent> _loadingEndEvent;  // the game's own when unset
  std::string _firstTimeScene = "OpeningScene";
  std::string _normalFlowScene = "MainMenuScene";
};

}  // namespace gearlock
