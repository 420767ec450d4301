#pragma once
#include "game/core/Core.h"
#include "game/core/util/Pairs.h"

namespace engine {
class Image;
class Label;
}  // namespace engine

namespace gearlock {

class AtlasUIPicker;
class FactionData;
class UIFactionMilestoneView;

/// One faction's power.
class UIFactionBarView : public Component {
  ENGINE_CLASS(UIFactionBarView, Component)

 public:
  void Init(Ref<FactionData> faction, int maximum, const List<int>& milestones);
  /// `changedFlags` hold over the saved ones. While it is animating, the text also tells what is still to come.
  void SetProgress(float value, const List<StringBoolPair>& changedFlags, bool isAnimating);
  void AnimateBarProgress(int finalValue, float duration, List<StringBoolPair> changedFlags,
                          Callback<void()> onComplete);

 private:
  std::string PowerText(float value, bool isAnimating) const;

  Ref<AtlasUIPicker> _flag;
  Ref<Image> _progressesBar, _progressBarBG;
  Ref<UIFactionMilestoneView> _milestoneIndicatorTemplate;
  List<Ref<Label>> _factionPowerText;
  float _barwidth = 0;
  float _BGdarkRatio = 0.4f;

  float _currentValue = 0;
  int _maxValue = 100;
  List<int> _milestones;
  List<Ref<UIFactionMilestoneView>> _milestoneImages;
  int _progressAnimationFinalValue = 0;
};

}  // namespace gearlock
