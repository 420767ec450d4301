/*
 * Decides which state an AI is in and starts that state's patterns at each change. Falling health
 * moves it on at once if the next state may interrupt; otherwise the threshold is checked when a
 * pattern ends. The pattern controller reports each such end to OnPatternEnd, which picks the next
 * pattern, the next state or a repeat. StartAI has to come first, since it registers the health
 * listener.
 */
#include "game/battle/ai/TankAIStateController.h"

#include "game/core/observable/Variables.h"

namespace gearlock {

TankAIStateController::TankAIStateController(Shared<TankAIModel> model, Ref<Component> coroutineBehavior,
                                             Callback<void()> onStateChanged)
    : _model(std::move(model)), _onStateChanged(std::move(onStateChanged)) {
  const TankAIPatternController::OnEnd onEnd(this, &TankAIStateController::OnPatternEnd);
  _patternController = Make<TankAIPatternController>(_model, coroutineBehavior, onEnd);
}

void TankAIStateController::StartAI() {
  // Takes off the health listener of an earlier start before a new one is set.
  Clear();
  _model->Health()->SetOnValueChange({this, &TankAIStateController::OnHealthChanged});
  _model->ResetState();
  StartState();
}

void TankAIStateController::Clear() {
  _model->Health()->UnsetOnValueChange({this, &TankAIStateController::OnHealthChanged});
  _signals.Clear();
  _patternController->Clear();
}

void TankAIStateController::StartState() {
  _onStateChanged();
  _patternController->InteruptAI();
  // States that the health has passed already are skipped. Their jumps may lead in a circle, so not for ever.
  for (int skips = _model->AIData()->OrderedAIState.Count(); skips > 0 && MustInterrupt(); --skips) {
    // A skipped state runs no patterns, yet its start is reported. With interrupting states at 60
    // and 30 percent, a fall from 70 to 20 enters the first in OnHealthChanged and the second
    // here.
    _model->MoveToStateIndex(IndexAfter(nullptr));
    _onStateChanged();
  }
  _signals.Listen(_model->GetCurrentStateData().exitSignals, {this, &TankAIStateController::MoveToNextState});
  _patternController->StartPattern();
}

void TankAIStateController::MoveToNextState(const TankAIStateExitSignal* exitSignal) {
  // Where no state has that index the model stays as it is, and StartState begins the current
  // state again.
  _model->MoveToStateIndex(IndexAfter(exitSignal));
  StartState();
}

int TankAIStateController::IndexAfter(const TankAIStateExitSignal* exitSignal) const {
  if (exitSignal && exitSignal->isOverrideNextStateIndex) return exitSignal->targetStateIndex;
  const TankAIStateData entry = _model->GetCurrentStateData();
  return entry.isOverrideNextStateIndex ? entry.targetStateIndex : _model->CurrentStateIndex() + 1;
}

void TankAIStateController::OnPatternEnd(const TankAIStateExitSignal* exitSignal) {
  // Health goes before the signal's own target, and here the next state need not be an
  // interrupting one.
  if (_model->CheckNextStateRequirement()) return MoveToNextState(nullptr);
  if (exitSignal && exitSignal->isOverrideNextStateIndex) {
    if (!_patternController->ContinueToIndex(exitSignal->targetStateIndex)) _patternController->StartPattern();
    return;
  }
  if (_patternController->ContinuePattern()) return;
  if (_model->IsCurrenttAutoContinue())
    MoveToNextState(nullptr);
  else
    StartState();
}

void TankAIStateController::OnHealthChanged() {
  // At zero health no further state is started. HasAI comes before MustInterrupt, which reads the
  // AI's states.
  if (_model->Health()->Value() > 0 && _model->HasAI() && MustInterrupt()) MoveToNextState(nullptr);
}

}  // namespace gearlock
