/*
 * Finds the tutorial that is due, runs it through a model with an optional view and records it as
 * completed at its end. CheckTutorial chooses a name, InitTutorial builds the model for it,
 * relayed game events drive that model, and its completion calls EndTutorial. The check has to
 * come first, since InitTutorial starts nothing without a name. The battle version shares its
 * choice through the playing-tutorial variable and also prepares what follows. Neither starts a
 * tutorial while connected to other players.
 */
#include "game/story/tutorial/TutorialController.h"

#include "engine/object/Describe.h"
#include "game/data/definitions/TutorialData.h"
#include "game/data/definitions/TutorialDatabase.h"
#include "game/data/registry/SaveGameExtension.h"
#include "game/data/registry/TutorialExtension.h"
#include "game/data/registry/zuEventMonitor.h"
#include "game/data/save/SaveGameStringsVariable.h"
#include "game/scenes/SceneTransitionController.h"
#include "game/session/Role.h"
#include "game/stage/StageDataVariable.h"
#include "game/story/tutorial/TutorialView.h"

namespace gearlock {

DESCRIBE(TutorialController) {
  FIELDS(_viewResourcePath, _view, _allTutorials, _startTrigger, _endTrigger, _destroyOnTutorialNotFound,
         _destroyOnEnd);
  REQUIRED(_allTutorials);
  OPERATIONS(CheckTutorial, InitTutorial, EndTutorial, Deactivate, CleanTutorial);
}

TutorialController::TutorialController() = default;
TutorialController::~TutorialController() = default;

List<Ref<TutorialData>> TutorialController::TutorialsLeft() const {
  List<Ref<TutorialData>> left = _allTutorials->Datas();
  left.RemoveWhere([](const Ref<TutorialData>& tutorial) { return !TutorialExtension::IsLeft(tutorial->Name()); });
  return left;
}

// The order of the database decides: the first tutorial left whose own check passes is taken, and
// an empty name means that none is due.
std::string TutorialController::FindDueTutorial() {
  for (const Ref<TutorialData>& tutorial : TutorialsLeft())
    if (tutorial->CheckTutorial(this)) return tutorial->Name();
  return "";
}

void TutorialController::CheckTutorial() {
  // A running tutorial blocks a new choice, because EndTutorial records whatever name is held
  // then.
  if (Role::IsConnected() || _model) return;
  _currentPlayingTutorial = FindDueTutorial();
  zuEventMonitor::MainMenuTutrialInputSkip(_currentPlayingTutorial, true);
}

void TutorialController::InitTutorial() {
  if (Role::IsConnected() || _model) return;
  if (_currentPlayingTutorial.empty()) {
    if (_destroyOnTutorialNotFound) Destroy(&GetObject());
    return;
  }
  const Ref<TutorialData> tutorial = TutorialExtension::GetTutorial(_currentPlayingTutorial);
  if (!tutorial) {
    // The exchange empties the name while it builds the message. The shared variable is emptied as
    // well, so the unknown name isn't taken up again.
    LogWarning("There is no tutorial \"" + std::exchange(_currentPlayingTutorial, {}) + "\"");
    return TutorialExtension::GetPlayingTutorialVariable()->SetValue("");
  }
  // The local reference keeps the model alive to the end of this method, even if the start trigger
  // below leads to EndTutorial, which clears the field.
  const Shared<GameplayTutorialModel> model = _model = Make<GameplayTutorialModel>(tutorial);
  if (const Ref<SceneObject> helper = tutorial->HelperPrefab()) Copy(helper);
  model->OnTutorialComplete += {this, &Self::EndTutorial};
  GameEventRelayer::OnRelay().AddOnce({this, &Self::EventTriggered});
  CreateView();
  if (_view) {
    _view->SetActive(true);
    _view->Init(model);
  }
  // Raised only after the listeners and the view are in place, so they don't miss what it sets
  // off. Without AutoPlay the sections wait for their own triggers.
  Raise(_startTrigger);
  if (tutorial->AutoPlay() && !tutorial->Data().IsEmpty()) model->StartTutorial(0);
}

void TutorialController::CreateView() {
  // Does nothing if a view exists, so PreTutorial can make it early and InitTutorial can ask for
  // it again.
  if (_view || _viewResourcePath.empty()) return;
  _view = Copy(AssetStore::Load<TutorialView>(_viewResourcePath), {.parent = &GetObject(), .active = false});
}

void TutorialController::Raise(const std::string& channelName) {
  if (!channelName.empty()) RaiseIfSet(LoadData<GameEvent>("EventTrigger/Gameplay/" + channelName));
}

void TutorialController::EventTriggered(std::string eventName) {
  const Shared<GameplayTutorialModel> model = _model;  // the event may end it
  if (!model) return;
  model->EventTriggered(eventName);
  if (_view) _view->EventTriggered(eventName);
}

void TutorialController::EndTutorial() {
  zuEventMonitor::MainMenuTutrialInputSkip(_currentPlayingTutorial, false);
  if (_currentPlayingTutorial.empty() || !_model) return;
  // Cleared before anything is raised: events that arrive during the end no longer reach this
  // model, and a nested EndTutorial returns early.
  const Shared<GameplayTutorialModel> model = std::exchange(_model, nullptr);
  model->OnClose();
  OnEndTutorial(*model->CurrentTutorial);
  // The name is handed over and emptied in one step. This comes before the end trigger, so its
  // listeners already find the tutorial completed.
  SaveGameExtension::GetCompletedTutorial()->Unlock(std::exchange(_currentPlayingTutorial, {}), true);
  Raise(_endTrigger);
  if (_destroyOnEnd) Destroy(&GetObject());
}

// The model is kept, but relayed events no longer reach it or the view.
void TutorialController::Deactivate() {
  GameEventRelayer::OnRelay().Remove({this, &Self::EventTriggered});
  if (_view) _view->Deactivate();
}

void TutorialController::OnDestroyed() { GameEventRelayer::OnRelay().Remove({this, &Self::EventTriggered}); }

DESCRIBE(GameplayTutorialController) { OPERATIONS(PreTutorial); }

void GameplayTutorialController::PreTutorial() {
  if (Role::IsConnected()) return LogInfo("Is in multiplayer mode, won't trigger pre battle tutorial");
  List<Ref<TutorialData>> candidates = TutorialsLeft();
  // A tutorial that is already set is the only candidate. Otherwise the choice falls later, in
  // CheckTutorial, so the helpers of all that are left are fetched.
  if (const Ref<TutorialData> playing = TutorialExtension::GetTutorial(TutorialExtension::GetPlayingTutorial())) {
    playing->ApplyStage();
    playing->ApplyMOD();
    candidates = {playing};
  }
  // What they need is made behind the fade, and not in the frame in which play begins.
  for (const Ref<TutorialData>& tutorial : candidates) tutorial->HelperPrefab();
  if (!candidates.IsEmpty()) CreateView();
}

void GameplayTutorialController::CheckTutorial() {
  if (Role::IsConnected() || Model()) return;
  // A name that is already set, for instance by the tutorial before, goes ahead of the search. The
  // variable is then read back, so both names agree.
  if (TutorialExtension::GetPlayingTutorial().empty())
    TutorialExtension::GetPlayingTutorialVariable()->SetValue(FindDueTutorial());
  _currentPlayingTutorial = TutorialExtension::GetPlayingTutorial();
}

void GameplayTutorialController::OnEndTutorial(const TutorialData& ended) {
  ended.ApplyNextScene();
  ended.ApplyNextTutorial();
  zuEventMonitor::ReleaseInputLock();
  // Read after ApplyNextTutorial, which may have changed it. The stage is then prepared for that
  // tutorial before the battle fades out.
  if (const Ref<TutorialData> next = TutorialExtension::GetTutorial(TutorialExtension::GetPlayingTutorial())) {
    next->ApplyEnemy();
    next->ApplyStage();
    next->ApplyMOD();
  }
  if (ended.IsHasNextScene() && SceneTransitionController::Instance)
    SceneTransitionController::Instance->BattleFadeOut("");
}

/// A battle may end in the middle of a tutorial, which must not hold up the next battle's scrap and boarders.
void GameplayTutorialController::OnDestroyed() {
  Super::OnDestroyed();
  zuEventMonitor::ReleaseInputLock();
  // The first tutorial keeps its name for the next battle and only frees the arena. Another one
  // still running is cleared, so the next check searches afresh. If it has already ended, the
  // model is gone and a follower set by OnEndTutorial stays in place.
  if (TutorialExtension::IsInFirstTutorial())
    StageDataVariable::Get()->LockArena = false;  // the next lesson forces its stage anew
  else if (Model())
    TutorialExtension::GetPlayingTutorialVariable()->SetValue("");
}

}  // namespace gearlock
