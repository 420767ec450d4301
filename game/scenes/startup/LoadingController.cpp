#include "game/scenes/startup/LoadingController.h"

#include "engine/ui/Label.h"
#include "game/core/events/GameEvent.h"
#include "game/core/observable/Variables.h"
#include "game/data/definitions/MissionSingle.h"
#include "game/data/registry/SaveGameExtension.h"
#include "game/data/registry/TransitionExtension.h"
#include "game/data/registry/TutorialExtension.h"
#include "game/data/registry/VariableGetter.h"
#include "game/data/save/SaveGameStringsVariable.h"
#include "game/presentation/text/GameTextManager.h"

namespace gearlock {
namespace {

struct Paths {
  ASSET(GameEvent, GetLoadingEnd, "EventTrigger/Trigger_LoadingEnd");
};

}  // namespace

DESCRIBE(LoadingView) {
  FIELDS(_loadingText, dotMax, _waitTime);
  REQUIRED(_loadingText);
}

void LoadingView::OnUpdate() {
  if (_currentTime < _waitTime) {
    _currentTime += Time::Delta();
    return;
  }
  _currentTime = 0;
  dotCurrent = dotCurrent < dotMax ? dotCurrent + 1 : 0;
  // Looked up each time: the language is read from the saved game while this shows.
  _loadingText->SetText(GameTextManager::GetText("loading-loadingtext") + std::string(dotCurrent, '.'));
}

DESCRIBE(LoadingController) {
  FIELDS(_view, _loadingEndEvent, _firstTimeScene, _normalFlowScene);
  OPERATIONS(StartLoading, ShowLoading);
}

void LoadingController::OnStart() { CallLater(0.5f, {this, &Self::StartLoading}); }

void LoadingController::StartLoading() {
  Logger::Log("Start Loading");
  ShowLoading(false);
  const bool isFirstRun =
      TutorialExtension::IsEnableTutorialVariable()->Value() &&
      !SaveGameExtension::GetCompletedTutorial()->Exist(TutorialExtension::GetFirstTutorialCompleteName());
  TransitionExtension::GetSceneLoadTargetVariable()->SetValue(isFirstRun ? _firstTimeScene : _normalFlowScene);
  if (isFirstRun) VariableGetter::GetCurrentMission()->SetAsTutorialMission();
  Logger::Log("Loading End");
  if (!_loadingEndEvent) _loadingEndEvent = Paths::GetLoadingEnd();
  RaiseIfSet(_loadingEndEvent);
}

void LoadingController::ShowLoading(bool isShown) {
  if (!_view) return;
  if (isShown)
    _view->Activate();
  else
    _view->Deactivate();
}

}  // namespace gearlock
