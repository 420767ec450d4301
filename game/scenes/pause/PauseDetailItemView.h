#pragma once
#include "engine/tween/Tween.h"
#include "game/core/ui/BaseView.h"
#include "game/scenes/pause/PauseDetailModel.h"

namespace engine {
class Label;
}  // namespace engine

namespace gearlock {

class AtlasUIPicker;

/// A card with the name and description of something that the crew owns.
class PauseDetailItemView : public View<PauseDetailModel> {
  ENGINE_CLASS(PauseDetailItemView, BaseView)

 public:
  void Invalidate() override;
  /// Pops up with its pivot on the source, also during a pause.
  void SpawnAt(const SceneObject& source, float scale);
  /// To the source's other side.
  void Reverse();

 private:
  Ref<Label> _nameText, _descriptionText;

  Tween _inTween;
};

class PauseDetailItemRelicView : public PauseDetailItemView {
  ENGINE_CLASS(PauseDetailItemRelicView, PauseDetailItemView)
};

class PauseDetailItemProjectileView : public PauseDetailItemView {
  ENGINE_CLASS(PauseDetailItemProjectileView, PauseDetailItemView)

 public:
  void Invalidate() override;

 private:
  Ref<AtlasUIPicker> _projectileImage;
  Ref<Label> _textSTR, _textDUR, _textSPD;
};

}  // namespace gearlock
