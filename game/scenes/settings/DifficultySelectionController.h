#pragma once
#include "game/scenes/settings/StepSelector.h"

namespace engine {
class Label;
}

namespace gearlock {

class DifficultySelectionController : public StepSelector {
  ENGINE_CLASS(DifficultySelectionController, StepSelector)

 public:
  void Init(Callback<void()> onChanged) { _onChanged = std::move(onChanged); }
  /// Also stores it, and so puts it in force.
  void SetDifficulty(int value);
  int GetDifficultyValue() const;

 private:
  void Step(int direction) override;
  void UpdateText() override;

  Ref<Label> _resolutionText;  // shows the difficulty's name
};

}  // namespace gearlock
