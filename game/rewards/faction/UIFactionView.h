#pragma once
#include "game/core/ui/BaseView.h"
#include "game/rewards/faction/UIFactionModel.h"

namespace engine {
class Canvas;
}  // namespace engine

namespace gearlock {

class LumapanePopupElement;
class UIFactionBarView;

/// A bar for each faction that the players know of.
class UIFactionView : public View<UIFactionModel> {
  ENGINE_CLASS(UIFactionView, BaseView)

 public:
  /// Draws the powers as they were before the mission.
  void Invalidate() override;
  void Activate() override;
  void Deactivate() override;
  bool IsActive() const override;
  /// Runs the bars to the saved powers.
  void StartAnimate(List<StringBoolPair> changedFlags, Callback<void()> onFinished);

 private:
  Routine Animate(List<StringBoolPair> changedFlags, Callback<void()> onFinished);

  Ref<Canvas> _canvas;
  Ref<UIFactionBarView> _factionBarViewTemplate;
  Ref<LumapanePopupElement> _popupElement;

  Map<std::string, Ref<UIFactionBarView>> _factionBars;
};

}  // namespace gearlock
