/*
 * Settles a run and then shows what it brought. OnMissionFinished, or OnGameClosed when the game
 * is left early, pays coins and unlocks rewards; CheckGameEndReward and CheckDefeatedProgression
 * show the outcome through Enqueue, which holds each show back until the one before it is done.
 * _chest carries the rewards from the paying to the ending. _isPaid, _isBanked and _isWon belong
 * to a single run, so OnRunStarted has to come before the next one is settled.
 */
#include "game/rewards/treasure/UITreasureController.h"

#include "engine/object/Describe.h"
#include "game/core/events/GameEvent.h"
#include "game/core/observable/Variables.h"
#include "game/core/util/Completion.h"
#include "game/core/util/Singleton.h"
#include "game/data/definitions/MissionData.h"
#include "game/data/definitions/MissionSingle.h"
#include "game/data/definitions/MoneyRegulator.h"
#include "game/data/definitions/UnlockableRewardDatabase.h"
#include "game/data/registry/CutsceneExtension.h"
#include "game/data/registry/GameEconomySetting.h"
#include "game/data/registry/TutorialExtension.h"
#include "game/data/registry/VariableGetter.h"
#include "game/mainmenu/missions/QuestExtension.h"
#include "game/mainmenu/treasure/TreasureDrafting.h"
#include "game/replication/WorldMapTankBehaviorRPC.h"
#include "game/rewards/result/GameResultModel.h"
#include "game/rewards/result/RunEndRelay.h"
#include "game/rewards/treasure/UITreasureView.h"
#include "game/session/Role.h"

namespace gearlock {

static bool IsOnTheRoad() { return !SceneManager::IsLoaded("MainMenuScene"); }

DESCRIBE(UITreasureController) {
  FIELDS(_view, _onShowTreasureFinishedEvent, _onDefeatFinishedEvent, _onRunPaidEvent, _onRunWonEvent,
         _onRunSettledEvent, _chestDraws);
  OPERATIONS(Open, Close, OnMissionFinished, OnRunStarted, OnBattleDecided, OnGameClosed, ApplyCoinReward,
             MarkGameEndRewardToData, CheckGameEndReward, CheckDefeatedProgression);
  OVERLOAD(ShowQuestReward, void(QuestEventData));
}

void UITreasureController::OnWake() {
  if (!ClaimInstance(Instance, this)) return SetActive(false);  // its listeners must not answer meanwhile
  KeepAcrossLoadsIfRoot(GetObject());
  ViewTemplate();  // is read now, behind the curtain, and not in the frame that opens it
  Close();
}

void UITreasureController::Open() {
  if (!_view) _view = Copy(ViewTemplate(), {.parent = &GetObject()})->Find<UITreasureView>();
  _view->Init(_model);
  _view->Activate();
}

void UITreasureController::Close() {
  if (_view) _view->Deactivate();
}

// A stopped ShowEnding never reaches the line that clears _isEnding. Without the reset here, later
// endings would be turned away.
void UITreasureController::DisconnectedFromNetwork() {
  StopAllRoutines();
  Close();
  _isEnding = false;
}

// Paying.

void UITreasureController::OnMissionFinished(bool isWinning) {
  if (TutorialExtension::IsInFirstTutorial()) return;  // a lesson is no run
  // Tests and sets in one step. A second report ends here, before it can pay or draw again, until
  // OnRunStarted clears the flag.
  if (std::exchange(_isPaid, true)) return;
  if (isWinning) RaiseIfSet(_onRunWonEvent);  // what the story unlocks may lie in the chest
  ApplyCoinReward(isWinning);
  if (isWinning) {
    MarkGameEndRewardToData();
    if (_chestDraws > 0) DrawChest(_chestDraws);
  }
  // Comes last, so that its listeners find the unlocks made and the chest drawn.
  RaiseIfSet(_onRunSettledEvent);
}

void UITreasureController::OnRunStarted() {
  // A flag left set would cost the next run its pay: OnMissionFinished stops at _isPaid,
  // SetStockedMoneyReward at _isBanked.
  _isPaid = _isBanked = _isWon = false;
  _chest.reset();
}

void UITreasureController::DrawChest(int tryCount) {
  if (Role::IsGuestOnRun()) return;
  _model->GetReward(_model->MissionReward(), tryCount);
  // A copy, because SetReward and ShowRewards overwrite the model's list before the chest is
  // shown.
  _chest = _model->ObtainedReward;
}

void UITreasureController::ApplyCoinReward(bool isWinning) {
  if (Role::IsGuestOnRun()) return;
  const UITreasureModel::RewardMoney reward = _model->GetRewardMoney(!isWinning);
  if (const auto relay = WorldMapTankBehaviorRPC::OnHost<RunEndRelay>())
    relay->RPC_SetGameFinishedReward(reward.defaultMoney, reward.bonusMoney);
  else
    SetStockedMoneyReward(reward.defaultMoney, reward.bonusMoney);
}

void UITreasureController::SetStockedMoneyReward(int defaultMoneyReward, int bonusMoneyReward) {
  // Kept apart from _isPaid because KeepCoinsOfLostSession comes here without passing
  // OnMissionFinished. Whichever payment is first counts, and later ones add nothing.
  if (std::exchange(_isBanked, true)) return;
  MoneyRegulator money;
  // Added as double, since two large ints could overflow. A negative part counts as zero and takes
  // nothing from the other: -50 and 30 pay 30.
  double paid = static_cast<double>(std::max(0, defaultMoneyReward)) + std::max(0, bonusMoneyReward);
  // The cap is on the sum, not on each part: with a cap of 100, 80 and 40 pay 100.
  if (Role::IsGuestOnRun()) paid = std::min<double>(paid, GameEconomySetting::Get()->MostCoinsOfRun);
  money.SetStockMoney(ToInt(money.GetStockedMoney() + paid));
  RaiseIfSet(_onRunPaidEvent);
}

void UITreasureController::OnBattleDecided() { _isWon = BattleResult()->Value() && GameResultModel::IsLastBattle(); }

void UITreasureController::OnGameClosed() {
  if (Role::IsGuestOnRun()) return KeepCoinsOfLostSession();
  if (!IsOnTheRoad()) return;
  OnMissionFinished(_isWon);
  if (_isWon) VariableGetter::GetCurrentMission()->SetMissionSuccess();
}

void UITreasureController::KeepCoinsOfLostSession() {
  // Asked again although OnGameClosed has checked the role, because this can also be called by
  // itself.
  if (!Role::IsGuestOnRun() || !IsOnTheRoad()) return;
  if (_isWon) MarkGameEndRewardToData();
  // The bonus is read from the mission and not from the model, whose WinBonus is for a guest just
  // what the host has sent, and 0 before that.
  SetStockedMoneyReward(_model->GetRewardMoney(!_isWon).defaultMoney,
                        _isWon ? MissionData::Current().MoneyReward() : 0);
}

void UITreasureController::MarkGameEndRewardToData() {
  // The host sees by the mission's quest what it brings to everybody, and a guest in place of the chest.
  if (Role::IsGuestOnRun() && !_chest) {
    // Set even if nothing gets added, so that a second call does not fill it again and
    // CheckGameEndReward has a list to show.
    _chest.emplace();
    for (const TreasureReward& reward : _model->MissionForcedReward()) {
      // Has to be asked before SetReward below unlocks the same rewards, or none would be left to
      // show as new.
      if (TreasureDrafting::CheckIsUnlocked(reward)) continue;
      _chest->Add(reward);
      _chest->AddRange(TreasureDrafting::UnlockReward(reward, true));
    }
  }
  _model->SetReward(_model->MissionForcedReward());
  UITreasureModel::UnlockBuyable(_model->MissionUnlockedBuyable());
}

// Showing.

void UITreasureController::Enqueue(Routine show) { _lastShow = StartRoutine(ShowInTurn(_lastShow, show)); }

// Shows form a chain: the third waits for the second, which waits for the first. The routine is
// taken by value because Enqueue replaces _lastShow while this one is still waiting on it.
Routine UITreasureController::ShowInTurn(Routine earlier, Routine show) {
  co_await Until([earlier] { return earlier.IsDone(); });
  co_await show;
}

void UITreasureController::CheckGameEndReward(int tryCount) {
  if (std::exchange(_isEnding, true)) return;
  MarkGameEndRewardToData();
  if (!_chest) DrawChest(tryCount);
  // Raised again after OnMissionFinished, because the chest may have been drawn just now.
  RaiseIfSet(_onRunSettledEvent);
  // By now _chest is set on both sides: a guest's by MarkGameEndRewardToData, a host's by
  // DrawChest. The exchange empties it, so it is shown once.
  Enqueue(ShowEnding(true, *std::exchange(_chest, {})));
}

void UITreasureController::CheckDefeatedProgression() {
  if (!std::exchange(_isEnding, true)) Enqueue(ShowEnding(false, {}));
}

Routine UITreasureController::ShowEnding(bool isWin, List<TreasureReward> chest) {
  const Completion counted;
  Open();
  _view->AnimateProgression(counted.Report(), !isWin);
  co_await counted;
  co_await ShowRewards(chest, !Role::IsGuestOnRun(), {});
  Close();
  // Stays set during ShowRewards, which leaves the screen open because of it, and is cleared
  // before the event, so that a listener can already ask for another ending.
  _isEnding = false;
  RaiseIfSet(!isWin && _onDefeatFinishedEvent ? _onDefeatFinishedEvent : _onShowTreasureFinishedEvent);
}

void UITreasureController::ShowUnlockTreasure(int tryCount, Ref<UnlockableRewardDatabase> rewardDatabase,
                                              bool showChestAnimation, Callback<void()> afterShow) {
  if (Role::IsGuestOnRun()) return afterShow();
  _model->GetReward(rewardDatabase, tryCount);
  // The list goes along by value. A later draw may change ObtainedReward while this show waits,
  // and ShowRewards puts the right one back.
  Enqueue(ShowRewards(_model->ObtainedReward, showChestAnimation, afterShow));
}

// Just the last quest is remembered. Reported twice in a row, it pays once; the second report
// queues an empty show, which opens no screen but runs its action after the shows before it.
void UITreasureController::ShowQuestReward(QuestEventData questData) {
  // A quest tells of its success, and so does whoever gave it.
  if (questData.Quest == std::exchange(_rewardedQuest, questData.Quest))
    return Enqueue(ShowRewards({}, false, questData.Action));
  ShowQuestReward(QuestExtension::GetReward(questData.Quest), false, questData.Action);
}

void UITreasureController::ShowQuestReward(List<TreasureReward> rewards, bool showBoxAnimation,
                                           Callback<void()> afterFinished) {
  _model->SetReward(rewards);
  if (rewards.IsEmpty()) return afterFinished();
  Enqueue(ShowAfterCutscene(ShowRewards(rewards, showBoxAnimation, afterFinished)));
}

/// A quest succeeds just before its giver begins to say thank you.
Routine UITreasureController::ShowAfterCutscene(Routine show) {
  // In the frame of the success the cutscene may not be playing yet, and the wait below would end
  // at once.
  co_await NextFrame();
  co_await While(&CutsceneExtension::IsCutscenePlaying);
  co_await show;
}

Routine UITreasureController::ShowRewards(List<TreasureReward> rewards, bool showChest, Callback<void()> afterShow) {
  if (!rewards.IsEmpty()) {
    const Completion shown;
    _model->ObtainedReward = rewards;
    Open();
    _view->AnimateUnlockTreasure(shown.Report(), showChest);
    co_await shown;
    if (!_isEnding) Close();  // the ending goes on with it, and the map would flash up in between
  }
  // Runs for an empty list too, so whoever waits on it is not left hanging.
  afterShow();
}

}  // namespace gearlock
