#pragma once
#include "game/core/Core.h"

namespace engine {
class Label;
}  // namespace engine

namespace gearlock {

/// The bill for a lost run. It always comes to just what the crew loses.
class UIFailReportCardView : public Component {
  ENGINE_CLASS(UIFailReportCardView, Component)

 public:
  void Init(int totalCost);
  void Show(bool isVisible);
  /// Draws the eye to the total.
  void ApplyCost();

 private:
  Ref<Label> textItems, textCosts, textTotalCost;
  int tankRepairCost = 100;
};

}  // namespace gearlock
