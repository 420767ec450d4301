/*
 * Turns pause presses, lost focus and menu clicks into raises of request triggers, and opens or
 * closes a view when the pause variable changes. CheckPauseState compares that variable with
 * _isOpen and calls SetActivePauseScreen, which picks the view by the active scene. While
 * _inSetting is set the view stays hidden though the pause goes on, and _hasQuit keeps the screen
 * from opening again until the controller is next enabled.
 */
#include "game/scenes/pause/UIPauseController.h"

#include "game/core/events/TypedEvents.h"
#include "game/core/input/InputButtons.h"
#include "game/core/observable/Variables.h"
#include "game/data/registry/CutsceneExtension.h"
#include "game/data/registry/PauseExtension.h"
#include "game/data/registry/PlayerDataSet.h"
#include "game/data/registry/SaveGameExtension.h"
#include "game/data/registry/TutorialExtension.h"
#include "game/data/registry/VariableGetter.h"
#include "game/data/registry/zuEventMonitor.h"
#include "game/data/save/SaveGameStringsVariable.h"
#include "game/presentation/widgets/UIPauseBlocker.h"
#include "game/presentation/widgets/UIStaticFunction.h"
#include "game/scenes/pause/UIPauseView.h"
#include "game/session/Role.h"

namespace gearlock {

/// A guest who waits for the host, at a stall or at a cutscene's end, may leave meanwhile.
static bool IsInCutscene() {
  return Role::IsClient() ? CutsceneExtension::HasControls() : CutsceneExtension::IsCutscenePlaying();
}
static bool IsPaused() { return PauseExtension::GetPauseVariable()->Value(); }

DESCRIBE(UIPauseController) {
  FIELDS(_viewBasic, _viewComplete, _startScene, _exitAble, _pauseRequestTrigger, _settingRequestTrigger,
         _surrenderRequestTrigger, _isMarkMissionFinishOnGiveUp, _onRefused);
  OPERATIONS(SetActivePauseScreen, ButtonPauseUI, OnResume, OnSettingSelected, BackFromSetting, OnQuit, SetExitbale,
             SetNotExitbale);
}

void UIPauseController::OnWake() {
  if (_viewBasic) Wire(*_viewBasic);
  if (_viewComplete) Wire(*_viewComplete);
}

// Only while enabled: the map's controller outlives the battles, which have their own.
void UIPauseController::OnEnabled() {
  _hasQuit = false;
  WhileEnabled(PauseExtension::GetPauseVariable()->OnValueChange(), {this, &Self::CheckPauseState});
  WhileEnabled(PauseExtension::GetIsFocusVariable()->OnValueChange(), {this, &Self::CheckIsUnfocused});
}

void UIPauseController::OnDisabled() {
  _isOpen = _inSetting = false;
  if (_usedView && !IsBeingDestroyed()) _usedView->Deactivate();
}

// Late: the same button may close something else.
void UIPauseController::OnLateUpdate() {
  if (!TakePauseButton()) return;
  // While the question is up, a press only takes the question away; it needs another press to
  // close the screen.
  if (_usedView && _usedView->IsAsking()) {
    _usedView->DropQuestion();
  } else if (IsBlocked()) {
    UIStaticFunction::OnButtonNegative();
    _onRefused();
  } else {
    _pauseRequestTrigger->Raise();
  }
}

bool UIPauseController::TakePauseButton() const {
  // TakePress is asked last, so the press is left alone while the settings are open or the map or
  // a cutscene rules a pause out. An open screen skips the map and cutscene tests.
  return (_isOpen || (!zuEventMonitor::IsWorldMapSelecting && !IsInCutscene())) && !_inSetting &&
         _pauseRequestTrigger && VariableGetter::GetActivePlayerDataSet()->TakePress(InputButtons::Pause);
}

// An open screen can always be closed: a session plays on behind it, and may come to a screen that blocks the pause.
bool UIPauseController::IsBlocked() const {
  return !_isOpen && (_hasQuit || UIPauseBlocker::IsPauseCurrentlyBlocked());
}

void UIPauseController::ButtonPauseUI() {
  if (IsBlocked())
    _onRefused();
  else if (!_inSetting)
    RaiseIfSet(_pauseRequestTrigger);
}

void UIPauseController::CheckIsUnfocused() {
  // The trigger toggles, so raising it when the game is already paused would end the pause.
  if (PauseExtension::GetIsFocusVariable()->Value() || IsPaused()) return;
  if (!CutsceneExtension::IsCutscenePlaying() && !IsBlocked()) RaiseIfSet(_pauseRequestTrigger);
}

void UIPauseController::CheckPauseState() {
  // A refused opening leaves _isOpen false, so when the variable drops again the two agree and
  // nothing is closed.
  if (IsPaused() != _isOpen) SetActivePauseScreen(IsPaused());
}

void UIPauseController::SetActivePauseScreen(bool active) {
  // An open screen passes this check even with _hasQuit set, which lets the close that follows
  // OnQuit through.
  if (IsBlocked()) return;
  _usedView = ViewOfThisScene();
  _isOpen = active;
  // Unscaled, so that the delay in OnResume runs out even if game time stands still.
  _openedAt = Time::UnscaledNow();
  PauseStateChangedEvent()->Raise(active);
  if (!active) return _usedView->Deactivate();
  _usedView->Activate();
  // Applied at each opening, because the view may be a different one and a tutorial may have ended
  // since.
  SetExitbale(_exitAble);
  _usedView->OpenSound();
}

Ref<UIPauseView> UIPauseController::ViewOfThisScene() {
  if (SceneManager::ActiveName() == _startScene) {
    if (!_viewBasic) Wire(*(_viewBasic = Copy(BasicTemplate(), {.parent = &GetObject()})->Find<UIPauseView>()));
    return _viewBasic;
  }
  if (!_viewComplete) {
    _viewComplete = Copy(CompleteTemplate(), {.parent = &GetObject()})->Find<UICompletePauseView>();
    Wire(*_viewComplete);
  }
  // Kept apart from the copying, so that a view set in content gets its model too.
  if (!_viewComplete->Model()) _viewComplete->Bind(Make<UICompletePauseModel>());
  return _viewComplete;
}

void UIPauseController::Wire(UIPauseView& view) {
  // Wire once per view: SetupEvent adds handlers, and a second round would run each of them twice
  // per click.
  view.SetupEvent({this, &Self::OnResume}, {this, &Self::OnSettingSelected}, {this, &Self::OnQuit});
  view.Deactivate();
}

void UIPauseController::OnResume() {
  // At first the friends of whoever paused still press what they were pressing in the battle.
  constexpr float kSurprise = 0.7f;  // seconds
  // With two players a click 0.5 s after the opening is dropped and one after 0.8 s counts. A lone
  // player never waits.
  if (VariableGetter::GetActivePlayerDataSet()->ActivePlayerCount() > 1 && Time::UnscaledNow() - _openedAt < kSurprise)
    return;
  // A closing view can still be clicked while it pops out, and a toggle then would pause again.
  if (_isOpen) RaiseIfSet(_pauseRequestTrigger);
}

void UIPauseController::OnSettingSelected() {
  // The exchange comes last, so _inSetting is set only if the settings can be requested.
  if (!_isOpen || !_settingRequestTrigger || std::exchange(_inSetting, true)) return;
  _usedView->Deactivate();
  _settingRequestTrigger->Raise();
}

void UIPauseController::BackFromSetting() {
  // If the pause ended behind the settings, only _inSetting is cleared and no view comes up.
  if (!std::exchange(_inSetting, false) || !_isOpen) return;
  _usedView->Activate();
  _usedView->SelectSetting();
}

void UIPauseController::OnQuit() {
  // Set before the pause is lifted, so nothing can reopen the screen on the way out and a second
  // click does nothing.
  if (std::exchange(_hasQuit, true)) return;
  if (IsPaused()) RaiseIfSet(_pauseRequestTrigger);
  RaiseIfSet(_surrenderRequestTrigger);
  if (_isMarkMissionFinishOnGiveUp) VariableGetter::GetMarkMissionFinishedTrigger()->Raise(false);
}

void UIPauseController::SetExitbale(bool exitable) {
  _exitAble = exitable;
  // _exitAble keeps the caller's wish alone, so a tutorial hides the exit without overwriting it.
  if (_usedView) _usedView->SetExitable(_exitAble && IsFirstTimeTutorialDone());
}

bool UIPauseController::IsFirstTimeTutorialDone() {
  // Also true without that entry as long as no tutorial is playing.
  return SaveGameExtension::GetCompletedTutorial()->IsUnlocked("Tutorial_Opening_Complete") ||
         TutorialExtension::GetPlayingTutorialVariable()->Value().empty();
}

}  // namespace gearlock
