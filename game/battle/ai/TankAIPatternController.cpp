/*
 * Plays one pattern at a time as a routine: enter actions, wind-up wait, main actions, recovery
 * wait, then a report to the end callback. Entering a pattern stops the routine before it, drops
 * its signal listeners and runs the exit actions of the pattern being left. An exit signal ends
 * the pattern early and goes to the same callback, which decides what follows. Actions may cause
 * another pattern to start while they run, so a counter of interruptions shows whether the pattern
 * they belong to is still in force.
 */
#include "game/battle/ai/TankAIPatternController.h"

#include "game/core/events/TypedEvents.h"
#include "game/core/observable/Variables.h"
#include "game/data/definitions/DifficultyVariable.h"
#include "game/data/registry/VariableGetter.h"
#include "game/modifier/ModifierData.h"
#include "game/presentation/effects/VFXSpawner.h"

namespace gearlock {

TankAIPatternController::TankAIPatternController(Shared<TankAIModel> model, Ref<Component> coroutineBehavior,
                                                 OnEnd onPatternEnd)
    : _model(std::move(model)), _coroutineBehavior(coroutineBehavior), _onPatternEnd(std::move(onPatternEnd)) {}

bool TankAIPatternController::ContinuePattern() {
  const TankAIPaternData entry = _model->GetCurrentPatternData();
  // A negative target, such as the default -1, repeats the current pattern. Without both flags the
  // next index is tried.
  if (entry.customTransition && entry.isOverrideNextPatternIndex)
    return ContinueToIndex(entry.targetPatternIndex) || ContinueToIndex(_model->CurrentPatternIndex());
  return _model->IsMoveToNextPatternValid() && ContinueToIndex(_model->CurrentPatternIndex() + 1);
}

bool TankAIPatternController::ContinueToIndex(int index) {
  if (index < 0) return false;
  _model->SetCurrentPatternIndex(index);
  ChangeToPattern(_model->GetCurrentPatternData());
  return true;
}

void TankAIPatternController::ChangeToPattern(TankAIPaternData data) {
  InteruptAI();
  _signals.Clear();
  // The cache is emptied before the exit actions run, so an action that enters another pattern
  // from here cannot set them off again. In that case the nested call has taken over and this one
  // gives way.
  if (const Ref<TankAIPattern> left = std::exchange(_cachedActivePattern, nullptr); left && !Act(left->OnPatternExit))
    return;
  _cachedActivePattern = data.pattern;
  if (data.customTransition) _signals.Listen(data.exitSignals, {this, &TankAIPatternController::PatternEndWithSignal});
  _coroutineBehavior->StartRoutine(Run(data.pattern, IsEnteredTwiceInThisFrame()));
}

/// Patterns without waits follow each other within one call. A whole round of them has to cost a frame, or it never
/// ends.
bool TankAIPatternController::IsEnteredTwiceInThisFrame() {
  if (std::exchange(_frame, Time::FrameCount()) != Time::FrameCount()) _enteredInFrame.Clear();
  const int states = _model->AIData()->OrderedAIState.Count();
  // Indices past the last state all mean the default state and are folded into one: with 3 states,
  // 3 and 7 both count as 3.
  const Vector2Int entry(std::min(_model->CurrentStateIndex(), states), _model->CurrentPatternIndex());
  if (_enteredInFrame.Contains(entry)) {
    Logger::LogError("Change to same pattern in a singgle frame");
    return true;
  }
  _enteredInFrame.Add(entry);
  return false;
}

Routine TankAIPatternController::Run(Ref<TankAIPattern> pattern, bool waitsAFrame) {
  if (waitsAFrame) {
    co_await NextFrame();
    // The entry was noted for the frame that has passed. Without noting it again, a round without
    // waits would run once more before it is caught.
    IsEnteredTwiceInThisFrame();
  }
  if (!Act(pattern->OnPatternEnter)) co_return;
  co_await PatternWaiter(GetScalledWindupTime());
  if (!Act(pattern->OnPatternAction)) co_return;
  co_await PatternWaiter(GetScalledRecoveryTime());
  _onPatternEnd(nullptr);
}

Routine TankAIPatternController::PatternWaiter(float duration) {
  const Ref<FloatVariable> progress = VariableGetter::GetCurrentEnemyPatternWaiterTimeOffset();
  progress->SetValue(0);
  // A duration of zero or less costs no frame. The speed is read anew each frame, so a change
  // takes hold during the wait: at speed 2, a frame of 0.1 seconds takes off 0.2.
  for (float remaining = duration; remaining > 0;) {
    remaining -= Time::Delta() * _model->ShootSpeed();
    progress->SetValue((duration - remaining) / duration);
    VariableGetter::GetCurrentEnemyPatternWaiterTimeRemaining()->SetValue(Time::Delta() / _model->ShootSpeed());
    co_await NextFrame();
  }
}

/// False when one of them has ended the pattern, or the battle.
bool TankAIPatternController::Act(const List<Ref<TankAIAction>>& actions) {
  // A count also holds for nested calls, where a flag reset by the inner pattern would let the
  // outer list go on.
  const int before = _interruptions;
  for (int i = 0; i < actions.Count() && _interruptions == before; ++i) actions[i]->StartAction(*this);
  return _interruptions == before;
}

void TankAIPatternController::PatternEndWithSignal(const TankAIStateExitSignal* signal) {
  // The routine stops first, so that it cannot report a second end for the same pattern.
  InteruptAI();
  _onPatternEnd(signal);
}

void TankAIPatternController::InteruptAI() {
  // Stopping routines does not end a loop in Act that is still on the call stack; the counter
  // does.
  ++_interruptions;
  if (_coroutineBehavior) _coroutineBehavior->StopAllRoutines();
}

void TankAIPatternController::Clear() {
  InteruptAI();
  _signals.Clear();
}

float TankAIPatternController::GetScalledPatternTime(float initialPatternTime) const {
  if (_model->GetCurrentPattern()->IgnoreDifficultyTimeScaling ||
      !VariableGetter::GetIsDifficultyScaleEnemyAI()->Value())
    return initialPatternTime;
  // A ratio of 0.25 turns 4 seconds into 3, and a negative one leaves them at 4. Above 1 the
  // result is negative, which PatternWaiter takes as no wait.
  const float ratio = VariableGetter::GetDifficultyData()->CurrentBattleDifficultyDifferenceRatio;
  return initialPatternTime - std::max(ratio, 0.0f) * initialPatternTime;
}

void TankAIPatternController::SpawnVFX(Shared<VFXSpawnerData> spawnData) const {
  spawnData->ID = _model->IsEnemy() ? "TankViewEnemyVFX" : "TankViewAllyVFX";
  VFXSpawner::ExecuteVFXSpawnerData(spawnData);
}

void TankAIPatternController::StartAnimation(const AnimationReplacer& animation) const {
  _model->AnimationRequest()->Raise(animation);
}

Ref<ModifierData> TankAIPatternController::PatternModData() {
  static GameLocal<Ref<ModifierData>> owner;  // one serves all battles
  if (!owner) owner = AssetStore::Create<ModifierData>();
  return *owner;
}

}  // namespace gearlock
