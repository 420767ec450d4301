#pragma once
#include "game/battle/ai/TankAIPatternController.h"

namespace gearlock {

/// Walks an AI's states: on when the health has fallen, when an exit signal comes, or when the patterns have run out.
class TankAIStateController : public BaseController {
 public:
  /// `onStateChanged` hears of every start of a state, also of the same one again.
  TankAIStateController(Shared<TankAIModel> model, Ref<Component> coroutineBehavior, Callback<void()> onStateChanged);

  void StartAI();
  /// Until the next StartAI, nothing makes it act again.
  void Clear();

 private:
  void StartState();
  void MoveToNextState(const TankAIStateExitSignal* exitSignal);
  void OnPatternEnd(const TankAIStateExitSignal* exitSignal);
  void OnHealthChanged();
  bool MustInterrupt() const { return _model->IsNextCanInterrupt() && _model->CheckNextStateRequirement(); }
  int IndexAfter(const TankAIStateExitSignal* exitSignal) const;

  Shared<TankAIModel> _model;
  Shared<TankAIPatternController> _patternController;
  Callback<void()> _onStateChanged;
  ExitSignalListeners _signals;
};

}  // namespace gearlock
