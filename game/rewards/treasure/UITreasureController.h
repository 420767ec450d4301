#pragma once
#include <optional>

#include "game/core/AssetPath.h"
#include "game/core/events/EventPayloads.h"
#include "game/rewards/treasure/UITreasureModel.h"

namespace gearlock {

class BoolVariable;
class GameEvent;
class UITreasureView;

/// Banks a run's money, unlocks the mission's rewards and opens its chest. In a session the host works out the money
/// for all, and alone gets the chest. The first one serves all scenes: a run may end on the map or after a battle.
class UITreasureController : public Component {
  ENGINE_CLASS(UITreasureController, Component)

 public:
  static inline GameLocal<Ref<UITreasureController>> Instance;

  const Shared<UITreasureModel>& Model() const { return _model; }
  void Open();
  void Close();
  /// Closes the screen and drops whatever it was to show.
  void DisconnectedFromNetwork();

  // Paying. It comes before the screens, which only show it.
  /// Settles a run once, however often its end is reported: the story after a win, the money, the chest, and then all
  /// of it is saved together, so that no part is lost when the game is closed on the way to the screens.
  void OnMissionFinished(bool isWinning);
  void OnRunStarted();
  void ApplyCoinReward(bool isWinning);
  void SetModelBonusMoney(int money) { _model->SetWinBonus(money); }
  /// Once a run. A host names the amounts for all, and guests believe no more than a run can bring.
  void SetStockedMoneyReward(int defaultMoneyReward, int bonusMoneyReward);
  /// On every peer: the last boss wins the run, some screens before that is settled.
  void OnBattleDecided();
  /// A guest can't help it that the host has gone, and keeps what a defeat would leave them, or gets what the last
  /// boss has brought.
  void KeepCoinsOfLostSession();
  /// Nobody fares worse for closing the game than for giving up the run.
  void OnGameClosed();
  void MarkGameEndRewardToData();

  // Showing. Each opens and closes the screen by itself, and waits for those that were asked for before it.
  /// After a win: the bank, then the chest. One that the win has not drawn yet gets so many draws.
  void CheckGameEndReward(int tryCount);
  /// After a loss: the bill and the bank.
  void CheckDefeatedProgression();
  void ShowUnlockTreasure(int tryCount, Ref<UnlockableRewardDatabase> rewardDatabase, bool showChestAnimation,
                          Callback<void()> afterShow);
  void ShowQuestReward(QuestEventData questData);
  void ShowQuestReward(List<TreasureReward> rewards, bool showBoxAnimation, Callback<void()> afterFinished);

 private:
  ASSET(SceneObject, ViewTemplate, "/Treasure/Prefab_Treasure_View");
  ASSET(BoolVariable, BattleResult, "Variable/Gamestate/Variable_State_GameResult");

  void OnWake() override;
  void DrawChest(int tryCount);
  void Enqueue(Routine show);
  Routine ShowInTurn(Routine earlier, Routine show);
  Routine ShowEnding(bool isWin, List<TreasureReward> chest);
  Routine ShowAfterCutscene(Routine show);
  Routine ShowRewards(List<TreasureReward> rewards, bool showChest, Callback<void()> afterShow);

  Ref<UITreasureView> _view;  // made from its template when unset
  Ref<GameEvent> _onShowTreasureFinishedEvent;
  Ref<GameEvent> _onDefeatFinishedEvent;  // in its place after a loss, when set
  Ref<GameEvent> _onRunPaidEvent;         // once a run, on every peer
  Ref<GameEvent> _onRunWonEvent;          // quests, flags, the factions' power and achievements answer it
  Ref<GameEvent> _onRunSettledEvent;      // the save answers it
  int _chestDraws = 0;                    // made when a win is paid; with none the chest waits for its screen

  Shared<UITreasureModel> _model = Make<UITreasureModel>();
  std::optional<List<TreasureReward>> _chest;  // drawn, and not yet shown
  Routine _lastShow;
  Ref<Quest> _rewardedQuest;  // the last one
  bool _isPaid = false, _isBanked = false, _isWon = false, _isEnding = false;
};

}  // namespace gearlock
