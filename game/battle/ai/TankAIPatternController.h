#pragma once
#include "game/battle/ai/ExitSignalListeners.h"
#include "game/battle/ai/TankAIModel.h"
#include "game/core/events/EventPayloads.h"
#include "game/core/ui/BaseController.h"

namespace gearlock {

class ModifierData;
class VFXSpawnerData;

/// Runs the patterns of an AI's current state, one after the other.
class TankAIPatternController : public BaseController {
 public:
  /// Hears the signal that has cut the pattern short, or none when its time was up.
  using OnEnd = Callback<void(const TankAIStateExitSignal*)>;

  TankAIPatternController(Shared<TankAIModel> model, Ref<Component> coroutineBehavior, OnEnd onPatternEnd);

  /// The state's first.
  void StartPattern() { ContinueToIndex(0); }
  /// False when the state has no further one.
  bool ContinuePattern();
  /// False for a negative index; past the last pattern comes the default one.
  bool ContinueToIndex(int index);
  /// Nothing more of the running pattern happens but its exit actions, when the next is entered.
  void InteruptAI();
  /// For good.
  void Clear();

  // For actions.
  TankAIModel& Model() const { return *_model; }
  bool IsCurrentlyStateFlipping() const { return _model->IsCurrentStateFlipping(); }
  float GetScalledWindupTime() const { return GetScalledPatternTime(_model->GetCurrentPatternWindUpTime()); }
  float GetScalledRecoveryTime() const { return GetScalledPatternTime(_model->GetCurrentPatternRecoveryTime()); }
  void SpawnVFX(Shared<VFXSpawnerData> spawnData) const;
  void StartAnimation(const AnimationReplacer& animation) const;
  /// An empty modifier, which owns the effects that actions run.
  static Ref<ModifierData> PatternModData();

 private:
  void ChangeToPattern(TankAIPaternData data);
  Routine Run(Ref<TankAIPattern> pattern, bool waitsAFrame);
  Routine PatternWaiter(float duration);
  bool Act(const List<Ref<TankAIAction>>& actions);
  void PatternEndWithSignal(const TankAIStateExitSignal* signal);
  bool IsEnteredTwiceInThisFrame();
  float GetScalledPatternTime(float initialPatternTime) const;

  Shared<TankAIModel> _model;
  Ref<Component> _coroutineBehavior;
  OnEnd _onPatternEnd;
  ExitSignalListeners _signals;
  Ref<TankAIPattern> _cachedActivePattern;
  int _interruptions = 0;  // tells running actions that one of them has ended their pattern
  int _frame = -1;
  List<Vector2Int> _enteredInFrame;  // indices of state and pattern
};

}  // namespace gearlock
