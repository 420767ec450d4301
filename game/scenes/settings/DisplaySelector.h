#pragma once
#include "game/scenes/settings/StepSelector.h"

namespace engine {
class Label;
}

namespace gearlock {

class UIAspectRatio;

/// Chooses between window and full screen, or among the sizes of the present mode, by the UIAspectRatio above it.
class DisplaySelector : public StepSelector {
  ENGINE_CLASS(DisplaySelector, StepSelector)

 public:
  ENGINE_INNER_ENUM(Choice, FullScreen, Resolution);

  void Init(Callback<void()> onChanged) { _onChanged = std::move(onChanged); }

 private:
  void Step(int direction) override;
  void UpdateText() override;
  // A window takes its new size some frames later, and the player may drag its edge.
  void OnLateUpdate() override { UpdateText(); }

  Choice _choice = Choice::Resolution;
  Ref<Label> _text;
};

}  // namespace gearlock
