#pragma once
#include "engine/tween/Tween.h"
#include "game/data/definitions/FactionData.h"
#include "game/data/definitions/MissionData.h"

namespace engine {
class CanvasGroup;
class Image;
class Label;
class Rectangle;
}  // namespace engine

namespace gearlock {

class AtlasPicker;
class AtlasUIPicker;

/// What a mission pays.
class MissionRewardView : public Component {
  ENGINE_CLASS(MissionRewardView, Component)

 public:
  void ShowReward(const MissionData& mission);

 private:
  Ref<AtlasUIPicker> _factionTemplate;  // with a label below it
  Ref<SceneObject> _treasureImage;
  Ref<Label> _startCoins, _rewardCoins;

  List<Ref<AtlasUIPicker>> _factionImages;
};

/// A part of the page that follows the focused mission by itself.
class FocusedMissionView : public Component {
  ENGINE_CLASS(FocusedMissionView, Component)

 protected:
  void OnEnabled() override;
  virtual void Show(Shared<MissionData> mission) {}
};

class MissionDifficultyView : public FocusedMissionView {
  ENGINE_CLASS(MissionDifficultyView, FocusedMissionView)

  void Show(Shared<MissionData> mission) override;

  Ref<Image> _starTemplate;
  List<Ref<Image>> _instantiatedStar;
};

/// The biomes of a mission's sections, side by side.
class MissionRouteView : public FocusedMissionView {
  ENGINE_CLASS(MissionRouteView, FocusedMissionView)

 protected:
  void Show(Shared<MissionData> mission) override;

 private:
  Ref<AtlasUIPicker> _sectionTemplate;
  List<Ref<AtlasUIPicker>> _sections;
};

/// The route of the run under way, with the tank over the present section.
class PauseMissionRouteView : public MissionRouteView {
  ENGINE_CLASS(PauseMissionRouteView, MissionRouteView)

  void OnEnabled() override;

  Ref<Rectangle> _arrowTransform;
  Ref<CanvasGroup> _canvasGroup;
};

/// A faction's power, and what the focused mission would do to it.
class MissionFactionView : public FocusedMissionView {
  ENGINE_CLASS(MissionFactionView, FocusedMissionView)

  void Show(Shared<MissionData> mission) override;
  void ShowEffect(int current, int target, int limit);
  void ShowMilestones(const FactionData& faction, int current, int target);

  std::string _faction;
  Ref<AtlasPicker> _flag;
  Ref<Image> _progressesBar, _effectBar;
  Ref<Image> _factionMilestoneIndicatorTemplate;  // its child is the ring of a milestone that would be won or lost
  Ref<Label> _nameText, _currentFactionPower, _targetFactionPower;
  Color _lossColor, _gainColor, _indicatorEmptyColor;

  List<Ref<Image>> _activeFactionMilestoneIndicator;
  Tween _effectBarTween;
};

}  // namespace gearlock
