#pragma once
#include "game/core/Core.h"

namespace gearlock {

class TankPartGainView;

/// Explains a screen with cutscenes, each between a start and an end channel.
class CutsceneTutorialHelper : public Component {
  ENGINE_CLASS(CutsceneTutorialHelper, Component)

 protected:
  /// Each cutscene once, a frame from now, or when the screen is free. A lesson may go on at a later visit; what has
  /// been told by then is passed over.
  void Play(const std::string& cutscene, const std::string& startChannel, Callback<void()> onComplete);
  /// Afterwards no tutorial is playing.
  void PlayAndFinish(const std::string& cutscene, const std::string& startChannel, const std::string& endChannel);
  void Raise(const std::string& channel) const;
  /// Of its channels, below "EventTrigger".
  virtual std::string Folder() const { return ""; }

 private:
  Routine PlayWhenFree(std::string cutscene, std::string startChannel, Callback<void()> onComplete);

  List<std::string> _played;
};

class TutorialSingleCutsceneHelper : public CutsceneTutorialHelper {
  ENGINE_CLASS(TutorialSingleCutsceneHelper, CutsceneTutorialHelper)

  void OnStart() override;

  std::string _startTrigger = "Tutorial/Tutorial Single Cutscene/Trigger_Tutorial_SingleCutscene_Start";
  std::string _endTrigger = "Tutorial/Tutorial Single Cutscene/Trigger_Tutorial_SingleCutscene_End";
  std::string _cutsceneName;
};

class TutorialOpeningDoneHelper : public CutsceneTutorialHelper {
  ENGINE_CLASS(TutorialOpeningDoneHelper, CutsceneTutorialHelper)

  void OnStart() override;
  std::string Folder() const override { return "Tutorial/Tutorial Opening End Trigger/"; }

  std::string _cutsceneName;
};

class TutorialResearchHelper : public CutsceneTutorialHelper {
  ENGINE_CLASS(TutorialResearchHelper, CutsceneTutorialHelper)

 public:
  void PlayTabletCutscene();
  void PlayOrderBuyCutscene();
  void PlayBoughtItemCutscene();

 private:
  void OnStart() override;
  std::string Folder() const override { return "Tutorial/Tutorial Research Trigger/"; }

  std::string _firstCutscene, _firstCutsceneStartTrigger, _firstCutsceneEndTrigger;
  std::string _onOpenResearchCutscene, _tabletCutsceneStartTrigger, _tabletCutsceneEndTrigger;
  std::string _buyOrderCutscene, _orderBuyCutsceneStartTrigger, _orderBuyCutsceneEndTrigger;
  std::string _onBuyCutscene, _boughtItemCutsceneStartTrigger, _boughtItemCutsceneEndTrigger;
};

class TutorialExpeditionHelper : public CutsceneTutorialHelper {
  ENGINE_CLASS(TutorialExpeditionHelper, CutsceneTutorialHelper)

 public:
  /// Once, a frame from now.
  void RaiseTabletTrigger();
  /// Ends with the gift of a part of a tank that the crew doesn't own yet.
  void PlayExpeditionExplanationCutscene();

 private:
  void OnStart() override;
  std::string Folder() const override { return "Tutorial/Tutorial Expedition Trigger/"; }
  void GiveTankPart();

  std::string _firstCutscene, _firstCutsceneStartTrigger, _firstCutsceneEndTrigger;
  std::string _tabletTutorialTrigger;
  std::string _onOpenExpeditionCutscene, _openExpeditionCutsceneStartTrigger, _openExpeditionCutsceneEndTrigger;
  Ref<TankPartGainView> _tankPartGainView;

  bool _tabletTriggerDone = false;
};

}  // namespace gearlock
