/*
 * Runs the result screen as a chain of routines: fade, banner, then for a win the money and the
 * tank parts, for a loss the given action. Press, timer and wired event all leave the banner
 * through ShowEndResultSequence, which lets only the first one pass. In a session the timer
 * replaces the press, and the counts come from the shared network object. Most paths finish in
 * EndAnimation, which reports the outcome to the owner; a loss with its own action leaves that to
 * the action.
 */
#include "game/rewards/result/GameResultView.h"

#include "engine/animation/Animator.h"
#include "engine/audio/Audio.h"
#include "engine/object/Describe.h"
#include "engine/tween/Tween.h"
#include "engine/ui/Image.h"
#include "game/core/events/GameEvent.h"
#include "game/core/util/Completion.h"
#include "game/mainmenu/missions/QuestActions.h"
#include "game/presentation/widgets/UIStaticFunction.h"
#include "game/rewards/gains/TankPartGainView.h"
#include "game/rewards/result/GameResultControllerNetwork.h"
#include "game/rewards/result/GameResultMoneyView.h"
#include "game/session/Role.h"
#include "game/story/cutscene/vn/VNProps.h"

namespace gearlock {

DESCRIBE(GameResultView) {
  FIELDS(_animator, _fader, _waitingInputDelay, _continuePrompt, _tankPartGainView, _moneyView, _playerChars, _winBGMID,
         _loseBGMID, _autoNextCounter);
  REQUIRED(_actingParent, _animator, _fader, _continuePrompt, _tankPartGainView, _moneyView, _playerChars);
  SOUND_IDS(_winBGMID, _loseBGMID);
  OPERATIONS(Continue, ShowEndResultSequence, OnTreasureDraftFinished, EndAnimation);
}

void GameResultView::Init(Shared<GameResultModel> model, Callback<void(bool)> afterAnimation,
                          Callback<void()> loseAction) {
  _afterAnimationEvent = std::move(afterAnimation);
  _endQuestAction = std::move(loseAction);
  Deactivate();
  Bind(model);
  // Started after Bind, because Invalidate stops all routines of this view and would end the timer
  // as well.
  if (Role::IsConnected()) _autoNext = StartRoutine(AdvanceByItself());
}

void GameResultView::Invalidate() {
  StopAllRoutines();
  _receiveInput = _waitingTreasureDrafting = false;
  // Also serves as the guard for a missing model: without one the banner never starts, and no
  // input is taken.
  _isAtBanner = static_cast<bool>(Model());
  if (_isAtBanner) {
    _continuePrompt->SetActive(false);
    _tankPartGainView->Hide();
    _moneyView->Deactivate();
    StartRoutine(ShowOutcome());
  }
  BaseView::Invalidate();
}

// The banner.

Routine GameResultView::ShowOutcome() {
  _fader->SetActive(true);
  // The screen is switched on under full white, so its sudden appearance isn't seen.
  co_await Tween::Color(_fader, Color::White(), GameResultModel::FaderTime);
  Activate();
  SetState(Model()->IsWin, Model()->GetStartEvent());
  RaiseIfSet(Model()->ResultCloseScreenEvent);
  PlayBGM(Model()->IsWin ? _winBGMID : _loseBGMID);
  co_await Tween::Color(_fader, Color::Clear(), GameResultModel::FaderTime);
  _fader->SetActive(false);
  co_await Seconds(_waitingInputDelay);
  // The banner may have been left during the waits above, and the prompt must not come up over the
  // rewards. While the session's timer runs, presses stay off.
  _receiveInput = _isAtBanner && !_autoNext.IsRunning();
  _continuePrompt->SetActive(_receiveInput);
}

void GameResultView::SetState(bool isWin, Ref<GameEvent> startEvent) {
  _animator->SetBool("Win", isWin);
  _playerChars->SetActive(isWin);
  if (isWin) _playerChars->SetAnimatorTrigger("happy");
  RaiseIfSet(startEvent);
}

void GameResultView::PlayBGM(const std::string& id) {
  const auto item = Audio::Current().FindItem(id);
  // An unknown id, or one of another category, leaves the present music playing.
  if (item && item->category == "Music") Audio::Current().PlayMusic(id);
}

Routine GameResultView::AdvanceByItself() {
  co_await Seconds(_autoNextCounter);
  // A client that is ahead must wait here, since the shared money and part counts would still be
  // those of the battle before.
  co_await While(&GameResultControllerNetwork::IsAheadOfHost);
  ShowEndResultSequence();
}

void GameResultView::OnUpdate() {
  if (_receiveInput && Model()->GetConfirmPressed()) Continue();
}

void GameResultView::Continue() {
  if (!_receiveInput) return;
  UIStaticFunction::OnButtonConfirm();
  ShowEndResultSequence();
}

void GameResultView::ShowEndResultSequence() {
  // Clearing the flag while testing it makes a second call harmless, be it from a press, the timer
  // or an event.
  if (!std::exchange(_isAtBanner, false)) return;
  _receiveInput = false;
  _continuePrompt->SetActive(false);
  // The first tutorial has neither rewards nor a losing action, whatever the outcome.
  if (Model()->IsInFirstTutorial()) return EndAnimation();
  if (Model()->IsWin) {
    GameResultModel::StartDraftingEvent()->Raise();
    StartRoutine(ShowRewards());
  } else if (_endQuestAction) {
    _endQuestAction();
  } else {
    EndAnimation();
  }
}

// A win.

Routine GameResultView::ShowRewards() {
  if (!Model()->GetEnemyTank()) co_return EndAnimation();
  _animator->SetTrigger("Transition");
  co_await Seconds(0.5f);
  // Each step starts the next from its callback: the parts wait for the money view to finish, and
  // EndAnimation for the last part.
  ShowMoneyGain({this, [this] { ShowTankPartGain({this, &Self::EndAnimation}); }});
}

void GameResultView::ShowMoneyGain(Callback<void()> action) { _moneyView->StartAnimate(Model(), action); }

void GameResultView::ShowTankPartGain(Callback<void()> action) {
  // A call during a running reveal is dropped together with its action.
  if (!_tankPartGainCorout.IsRunning()) _tankPartGainCorout = StartRoutine(RevealTankParts(action));
}

Routine GameResultView::RevealTankParts(Callback<void()> action) {
  const Ref<GameResultControllerNetwork> shared = GameResultControllerNetwork::Instance;
  // Offline the model counts, in a session the host does. Without the shared object there are no
  // parts, and the action still runs.
  const int count = !Role::IsConnected() ? Model()->GetTankPartCount() : shared ? shared->tankPartsCount.Get() : 0;
  _moneyView->Deactivate();
  co_await Seconds(0.1f);
  // A tank has no more to give than its parts, whatever a peer says.
  for (int left = std::min(count, Model()->GetEnemyTank()->GetPartsCount()); left > 0; --left) {
    // A fresh completion for each part makes the loop wait until that part's animation has
    // reported. With a count of 5 and a tank of 3 parts, it runs three times.
    const Completion revealed;
    _tankPartGainView->ShowPartGainAnimation(Make<TankPartGainModel>(Model()->GetEnemyTank()), revealed.Report());
    co_await revealed;
  }
  action();
}

// Without a model the owner hears of a loss.
void GameResultView::EndAnimation() { _afterAnimationEvent(Model() && Model()->IsWin); }

// A loss.

void GameResultView::PlayCutscene(Shared<CutsceneDialogueAction> cutscene, Callback<void()> action) {
  if (cutscene)
    cutscene->ExecuteCutscene(action);
  else
    action();
}

void GameResultView::StartTreasureDrafting() {
  _waitingTreasureDrafting = true;
  GameResultModel::OnLoseContinueTrigger()->Raise();
}

// Counts only as the answer to StartTreasureDrafting, and once; the event is ignored at other
// times.
void GameResultView::OnTreasureDraftFinished() {
  if (std::exchange(_waitingTreasureDrafting, false)) EndAnimation();
}

}  // namespace gearlock
