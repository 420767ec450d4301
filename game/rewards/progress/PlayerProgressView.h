#pragma once
#include "game/core/ui/BaseView.h"

namespace engine {
class CanvasGroup;
class Image;
class Label;
class Rectangle;
}  // namespace engine

namespace gearlock {

class AtlasUIPicker;

/// How far the run has come.
class PlayerProgressModel : public IBaseModel {
 public:
  /// From the tank's place on the map.
  void SetProgressFromMission();
  const List<std::string>& GetDefeatedTanks() const;
  int GetSectionCount() const;

  float progress = 0;  // 0 to 1
};

/// Reviews a run: a bar fills to where it ended, past the tanks that were beaten on the way.
class PlayerProgressView : public View<PlayerProgressModel> {
  ENGINE_CLASS(PlayerProgressView, BaseView)

 public:
  void Invalidate() override;
  void StartAnimate(Callback<void()> afterAnimate) { StartRoutine(Animate(afterAnimate)); }
  void DeactivateCanvas();

  void SetMissionProgress() { Model()->SetProgressFromMission(); }
  void SetProgressValue(float value) { Model()->progress = Clamp01(value); }
  float GetProgress() const { return Model()->progress; }

  bool IsNetworkMultiplayer = false;  // the progress is the host's, and a redraw keeps it

 private:
  void PlaceTanks();
  void PlaceCheckpoints();
  Routine Animate(Callback<void()> afterAnimate);
  Routine Fade(float alpha);

  Ref<CanvasGroup> _group;
  float _tankScale = 0.1f;
  Ref<Image> _progressBarImage;  // the images below it mark the borders of the sections
  Ref<AtlasUIPicker> _tankIconTemplate;
  Ref<Rectangle> _defeatedTankContainer;
  Ref<Label> _defeatedTankCount;

  List<Ref<AtlasUIPicker>> _defeatedTanksUI;
};

}  // namespace gearlock
