/*
 * Leads from the end of a battle to the event that moves the game on. StartShowResult builds the
 * model, shares the host's figures and hands the view two callbacks. AfterAnimation leads through
 * the drafts to EndResultScreen, and IELoseAction leads to the progress review. _inShowResult is
 * set at the start and cleared by EndResultScreen, so each result ends once. In a session the
 * host's routines wait for standby marks, while a client repeats its own mark and mirrors the
 * host's drafts.
 */
#include "game/rewards/result/GameResultController.h"

#include "engine/object/Describe.h"
#include "game/battle/status/BattleStateVariable.h"
#include "game/core/events/TypedEvents.h"
#include "game/core/observable/Variables.h"
#include "game/core/util/Completion.h"
#include "game/core/util/Singleton.h"
#include "game/data/definitions/MissionSingle.h"
#include "game/data/definitions/TankVariable.h"
#include "game/data/registry/DraftingExtension.h"
#include "game/data/registry/ModifierExtension.h"
#include "game/data/registry/ProjectileExtension.h"
#include "game/data/registry/SaveGameExtension.h"
#include "game/data/registry/TutorialExtension.h"
#include "game/data/registry/VariableGetter.h"
#include "game/data/save/SaveGameStringsVariable.h"
#include "game/gameplay/items/ItemResourceData.h"
#include "game/rewards/drafting/DraftingController.h"
#include "game/rewards/gains/GainInfoController.h"
#include "game/rewards/progress/PlayerProgressController.h"
#include "game/rewards/result/GameResultControllerNetwork.h"
#include "game/rewards/result/GameResultView.h"
#include "game/session/Role.h"
#include "game/session/matchmaking/Matchmaker.h"

namespace gearlock {

DESCRIBE(GameResultController) {
  FIELDS(_view, _progressController, LoseStartEvent, WinStartEvent, ResultCloseScreenEvent, NextGameEvent,
         GameplayEndEvent, _result, _projectileDraftingController, _modifierDraftingController, _gains,
         _sceneCreatedEvent, MultiplayerFetchDataCanvas, _guestsPause, _showsOnStart);
  REQUIRED(_view, _progressController, _result);
  OPERATIONS(SetResult, StartStatReview, StartTreasureDrafting, EndResultScreen, Deactivate,
             RegisterOnClientCurtainClosed, HandleOnDisconnected, EnableMultiplayerCanvas);
  OVERLOAD(StartShowResult, void());
}

void GameResultController::OnWake() {
  Instance = this;
  KeepAcrossLoadsIfRoot(GetObject());
  RaiseIfSet(_sceneCreatedEvent, GetSceneName(), GetSceneController());
}

void GameResultController::OnStart() {
  if (_showsOnStart) StartShowResult();
}

// The result.

void GameResultController::SetResult(bool isWin) { _result->SetValue(isWin); }
// Reads the stored result, so SetResult has to come before it.
void GameResultController::StartShowResult() { StartShowResult(_result->Value()); }

void GameResultController::StartShowResult(bool isWin) {
  // The exchange tests and sets the flag in one step, so a repeated call leaves the running result
  // and its model alone.
  if (std::exchange(_inShowResult, true)) return;
  _isGuest = Role::IsGuestOnRun();
  // Only a won result keeps clients waiting for the host's choices. After a loss they go through
  // the review by themselves.
  if (_guestsPause) _guestsPause->SetActive(isWin && Role::IsClient());
  // Whoever closes the game now takes nothing from the others, who see their defeat to its end.
  if (!isWin && Role::IsConnected())
    Matchmaker::Instance->SetCurrentRoomStatus(Matchmaker::RoomCreationStatus::GameFinished);
  _currentModel = Make<GameResultModel>(isWin, LoseStartEvent, WinStartEvent, ResultCloseScreenEvent);
  // Has to be set before Open redraws the view, or Invalidate would replace the host's progress
  // with a local reckoning.
  _progressController->ProgressView()->IsNetworkMultiplayer = Role::IsConnected();
  // SetMissionProgress writes into the view's model, which Init makes sure exists.
  _progressController->Init();
  _progressController->ProgressView()->SetMissionProgress();  // a guest's own view of it, until the host's word
  RegisterOnClientCurtainClosed();
  if (const Ref<GameResultControllerNetwork> shared = GameResultControllerNetwork::OnHost()) {
    // Marks left from an earlier wait would let the first wait of this result pass too soon.
    shared->ResetStandbyStatus();
    shared->RPC_SetInitialMoney(_currentModel->GetMoney());
    shared->RPC_SetGainedMoney(_currentModel->GetGainedMoney());
    shared->RPC_SetTankPartsCount(_currentModel->GetTankPartCount());
    // Goes out after the money and the parts, because its arrival tells clients that the figures
    // are complete.
    NetworkedServerSetProgress();
  }
  _view->Init(_currentModel, {this, &Self::AfterAnimation}, {this, [this] { StartRoutine(IELoseAction()); }});
}

// Uses the shared Instance without a check, so it may be called only where OnHost has returned
// one.
void GameResultController::NetworkedServerSetProgress() {
  _progressController->ProgressView()->SetMissionProgress();
  GameResultControllerNetwork::Instance->RPC_SetProgress(_progressController->ProgressView()->GetProgress());
}

void GameResultController::AfterAnimation(bool isWin) {
  const Callback<void()> draft{this, [this] { StartDrafting({this, &Self::EndResultScreen}); }};
  SaveGameStringsVariable& tutorials = *SaveGameExtension::GetCompletedTutorial();
  const std::string farewell = TutorialExtension::GetFirstTutorialCompleteCutsceneName();
  // The farewell belongs to a won tutorial mission played outside a session. In every other case,
  // and once it has been unlocked, the drafts start at once.
  const bool endsTutorial = isWin && !Role::IsConnected() && VariableGetter::GetCurrentMission()->IsOnTutorialMission();
  if (!endsTutorial || tutorials.IsUnlocked(farewell)) return draft();
  // Unlocked before the cutscene starts, so a later pass finds it done and goes straight to the
  // drafts.
  tutorials.Unlock(farewell, false);
  _view->PlayCutscene(_currentModel->GetTutorialCutscene(), draft);
}

Routine GameResultController::IELoseAction() {
  // Gives the host's progress a little longer to arrive before it is copied below.
  if (Role::IsConnected()) co_await Seconds(0.2f);
  KeepHostsProgress();  // from here on everybody reads at their own pace
  // A guest skips both the failed mark and the cutscene.
  if (_isGuest) co_return StartStatReview();
  _currentModel->SetMissionFailed();
  _view->PlayCutscene(_currentModel->GetLoseCutscene(), {this, &Self::StartStatReview});
}

/// The host may be gone before the others are through.
void GameResultController::KeepHostsProgress() {
  const Ref<GameResultControllerNetwork> shared = GameResultControllerNetwork::Instance;
  // Without progressInitiated the shared value may still be that of an earlier battle, so the
  // guest's own reckoning stays.
  if (_inShowResult && shared && shared->progressInitiated)
    _progressController->ProgressView()->SetProgressValue(shared->progress);
}

void GameResultController::StartStatReview() {
  // Open redraws the bar and the icons that the animation then moves, so it has to come first.
  _progressController->Open();
  _progressController->StartAnimate({this, [this] {
                                       _progressController->Close();
                                       StartTreasureDrafting();
                                     }});
}

void GameResultController::StartTreasureDrafting() { _view->StartTreasureDrafting(); }

void GameResultController::EndResultScreen() {
  // The end can come from the finished drafts, the host's curtain call or a lost session. The
  // first to arrive clears the flag and the others return here, so the closing event is not raised
  // twice.
  if (!std::exchange(_inShowResult, false)) return;
  if (const Ref<GameResultControllerNetwork> shared = GameResultControllerNetwork::OnHost()) {
    shared->RPC_ShowClientCurtainScene();
    shared->ResetStandbyStatus();
  }
  if (!_currentModel->IsWin)
    RaiseIfSet(GameplayEndEvent);
  else if (!_isGuest)
    RaiseIfSet(NextGameEvent);
}

void GameResultController::Deactivate() {
  _view->Deactivate();
  StopAllRoutines();
  EnableMultiplayerCanvas(false);
}

// The drafts.

void GameResultController::StartDrafting(Callback<void()> onFinished) {
  // A request during a running draft or standby is dropped, and its onFinished is not called.
  if (_drafts.IsRunning() || _standby.IsRunning()) return;
  if (!_isGuest)
    _drafts = StartRoutine(HoldDrafts(onFinished));
  else if (Role::IsClient() && GameResultControllerNetwork::Instance)
    _standby = StartRoutine(ReportStandby());
  else
    onFinished();
}

Routine GameResultController::HoldDrafts(Callback<void()> onFinished) {
  // Screens follow one another: 2 projectile drafts and 1 modifier draft make three in a row.
  // HoldDraft gathers its options anew each time, so an earlier pick can change the later offers.
  for (const Stage stage : DraftStages())
    for (int held = 0; held < stage.count; ++held) co_await HoldDraft(stage);
  // Needed even when no draft was held, so that onFinished does not run while clients are still on
  // their own screens.
  co_await ServerWaitForClients();
  onFinished();
}

List<GameResultController::Stage> GameResultController::DraftStages() const {
  // The option methods use the enemy tank without a check and rely on this line to leave no stages
  // when there is none.
  if (!_currentModel->IsWin || _currentModel->IsLastBattle() || !_currentModel->GetEnemyTank()) return {};
  const BattleStateVariable& battle = *BattleStateVariable::Get();
  const int machineCards = DraftingExtension::GetDraftingMachineCandidateCount();
  // With 1 card, a bonus of 0 gives 1 and a bonus of 2 gives 3, and both are offered. A bonus of 1
  // gives 2, and the machine draft is dropped.
  const int machinesOffered =
      machineCards + ModifierExtension::GetWholeSum(DraftingController::MOD_DRAFT_OPTION_ADDITION);
  const bool offersMachine = battle.IsDropMachine() && machinesOffered >= 1 && machinesOffered != 2;  // never as a pair
  // Modifiers and machines share a screen, so each of these stages brings its own card count.
  // Otherwise the machine draft would keep the number set for the modifiers.
  return {{_projectileDraftingController, battle.DropProjectileCount(), &Self::ProjectileOptions},
          {_modifierDraftingController, battle.DropModCount(), &Self::ModifierOptions,
           DraftingExtension::GetDraftingModifierCandidateCount()},
          {_modifierDraftingController, offersMachine ? 1 : 0, &Self::MachineOptions, machineCards}};
}

Routine GameResultController::HoldDraft(Stage stage) {
  const List<std::string> options = (this->*stage.options)();
  // A stage with no screen or nothing to offer is skipped before any waiting.
  if (!stage.screen || options.IsEmpty()) co_return;
  co_await ServerWaitForClients();
  if (stage.cardCount) stage.screen->SetDraftingCount(*stage.cardCount);
  const Completion picked;
  // The screen gets the section counted from 0, so section 3 is passed as 2.
  stage.screen->Show(1, VariableGetter::GetCurrentSectionID()->Value() - 1, picked.Report(), options);
  co_await picked;
  // Without _gains there is no popup, and the screen closes right after the pick.
  if (_gains) {
    const Completion seen;
    stage.screen->ShowResultPopup(*_gains, seen.Report());
    co_await seen;
  }
  stage.screen->Hide();
}

/// What only this tank yields.
List<std::string> GameResultController::ProjectileOptions() const {
  List<std::string> options = _currentModel->GetEnemyTank()->ProjectileDrops();
  // Projectiles already unlocked in this playthrough are left out. When none remain, HoldDraft
  // skips the screen.
  options.RemoveWhere([](const std::string& id) {
    return SaveGameExtension::GetUnlockedProjectiles()->IsUnlockedInThisPlaythrough(id);
  });
  return options;
}

List<std::string> GameResultController::ModifierOptions() const {
  return DraftingExtension::GetNewModifiers(_currentModel->GetEnemyTank()->ModDrops());
}

List<std::string> GameResultController::MachineOptions() const {
  return DraftingExtension::GetNewModifiers(_currentModel->GetEnemyTank()->MachineDrops());
}

// Asks the screens themselves instead of keeping a flag. A screen that is not set counts as
// closed.
bool GameResultController::isDrafting() const {
  const auto isOpen = [](const Ref<DraftingController>& screen) {
    return screen && screen->GetObject().IsActiveSelf();
  };
  return isOpen(_projectileDraftingController) || isOpen(_modifierDraftingController);
}

void GameResultController::SetDraftingFalse() {
  for (const Ref<DraftingController>& screen : {_projectileDraftingController, _modifierDraftingController})
    if (screen) screen->Hide();
}

// Keeping the peers in step.

/// Goes on at once without a session, and when the session ends.
Routine GameResultController::ServerWaitForClients() {
  // Null for a client as well as without a session, so only a host ever waits here.
  const Ref<GameResultControllerNetwork> shared = GameResultControllerNetwork::OnHost();
  if (!shared) co_return;
  // The host marks itself too, because IsAllClientsFinished goes through all active players.
  shared->RPC_NotifyPlayerStandby(Role::LocalPlayer(), true);
  // Restarts the count from zero, so each wait has the full timeout.
  shared->SetTimerActive(true);
  EnableMultiplayerCanvas(true);
  co_await Until([] {
    // OnHost is tested first: once the session ends, the wait stops without touching an Instance
    // that may be gone.
    return !GameResultControllerNetwork::OnHost() || GameResultControllerNetwork::Instance->IsAllClientsFinished();
  });
  EnableMultiplayerCanvas(false);
}

/// On a client, from the end of its own screens until the host ends the result.
Routine GameResultController::ReportStandby() {
  constexpr float kRepeatSeconds = 0.2f;
  while (Role::IsClient() && GameResultControllerNetwork::Instance) {
    GameResultControllerNetwork& shared = *GameResultControllerNetwork::Instance.Get();
    // The host clears the marks between drafts, so a single report would not last. The loop sends
    // it again within about 0.2 seconds.
    if (!shared.IsOnStandby(Role::LocalPlayer())) shared.RPC_NotifyPlayerStandby(Role::LocalPlayer(), true);
    FollowHostDraft();
    co_await Seconds(kRepeatSeconds);
  }
  // Reached when the session is lost. When the host ends the result normally, OnHostEnded stops
  // this routine before it gets here.
  HandleOnDisconnected();
}

void GameResultController::FollowHostDraft() {
  const Ref<GameResultControllerNetwork> shared = GameResultControllerNetwork::Instance;
  if (!shared || !_inShowResult) return;
  const List<std::string> options = shared->draftingInitiated ? shared->DraftingOptions() : List<std::string>();
  // The waiting canvas shows while the host has no draft open and gives way to the cards when it
  // has.
  EnableMultiplayerCanvas(options.IsEmpty());
  // ReportStandby calls this several times a second, so an unchanged draft must not be rebuilt.
  // The isDrafting test lets the same cards open again after the screen was hidden.
  if (options == ClientDraftingOptions && isDrafting()) return;
  SetDraftingFalse();
  ClientDraftingOptions = options;
  if (options.IsEmpty()) return;
  Ref<ItemResourceData> projectile;
  // The first card decides the screen for the whole draft. Whatever is not a projectile goes to
  // the modifier screen, which serves machines too.
  const bool offersProjectiles = ProjectileExtension::TryGetProjectile(options.First(), projectile);
  if (const auto screen = offersProjectiles ? _projectileDraftingController : _modifierDraftingController)
    screen->ClientDisplayDraftingOptions(options);
}

void GameResultController::RegisterOnClientCurtainClosed() {
  // AddOnce holds for a single call, so each result registers again.
  if (GameResultControllerNetwork::Instance)
    GameResultControllerNetwork::Instance->onWaitSceneLoaded.AddOnce({this, &Self::OnHostEnded});
}

void GameResultController::OnHostEnded() {
  // Standby stops before the screens are hidden, or its next round could open the host's draft
  // again.
  _standby.Stop();
  SetDraftingFalse();
  // After a win the host leads the way to the map, which may take it a moment.
  EnableMultiplayerCanvas(_currentModel && _currentModel->IsWin);
  EndResultScreen();
}

void GameResultController::HandleOnDisconnected() {
  // Comes first because it needs _inShowResult, which EndResultScreen clears by way of
  // OnHostEnded.
  KeepHostsProgress();
  if (_standby.IsRunning()) OnHostEnded();
  // OnHostEnded leaves the canvas on after a win, but with the session gone there is no host left
  // to wait for.
  EnableMultiplayerCanvas(false);
}

void GameResultController::EnableMultiplayerCanvas(bool isShown) {
  if (MultiplayerFetchDataCanvas) MultiplayerFetchDataCanvas->SetActive(isShown);
}

}  // namespace gearlock
