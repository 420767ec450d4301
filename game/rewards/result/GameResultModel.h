/*
 * Holds the outcome and the events of one battle for the result views, and passes their other
 * questions on to the game's current state. The views share one model, so what one of them pays is
 * what the next one reads.
 */
#pragma once
#include "game/core/AssetPath.h"
#include "game/core/ui/BaseModel.h"

namespace gearlock {

class CutsceneDialogueAction;
class GameEvent;
class TankVariable;

/// The battle that has just ended, and what it pays.
class GameResultModel : public IBaseModel {
 public:
  ASSET(GameEvent, StartDraftingEvent, "EventTrigger/Win Lose/Trigger_Game_Result_Transition");
  ASSET(GameEvent, OnLoseContinueTrigger, "EventTrigger/Win Lose/Trigger_WinLose_LoseContinue");
  static constexpr float FaderTime = 0.3f;

  GameResultModel(bool isWin, Ref<GameEvent> loseStartEvent, Ref<GameEvent> winStartEvent,
                  Ref<GameEvent> resultCloseScreenEvent);

  int GetGainedMoney() const;
  /// Pays it.
  void CalculcateMoney();
  int GetMoney() const;
  void SetMoney(int value);
  int GetTankPartCount() const;
  // Null when the enemy has no TankVariable; the result view then skips money and parts
  // altogether.
  Ref<TankVariable> GetEnemyTank() const { return _enemyTankVariable; }

  // Static like IsLastSection, so both can be asked without a model. They tell of the battle and
  // mission current at the call, not of those at construction.
  static bool IsBoss();
  bool IsHard() const;
  static bool IsLastSection();
  /// Whether a win is the mission's, too.
  static bool IsLastBattle() { return IsBoss() && IsLastSection(); }
  bool IsInFirstTutorial() const;
  bool GetConfirmPressed() const;
  Ref<GameEvent> GetStartEvent() const { return IsWin ? WinStartEvent : LoseStartEvent; }
  Shared<CutsceneDialogueAction> GetLoseCutscene() const;
  Shared<CutsceneDialogueAction> GetTutorialCutscene() const;
  void SetMissionFailed();

  // Const, so a routine may read the outcome again after a wait and still take the same branch.
  const bool IsWin;
  const Ref<GameEvent> LoseStartEvent, WinStartEvent, ResultCloseScreenEvent;

 private:
  Ref<TankVariable> _enemyTankVariable;
};

}  // namespace gearlock
