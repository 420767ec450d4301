#pragma once
#include "game/core/ui/BaseView.h"
#include "game/presentation/pause/PauseDetailModel.h"

namespace engine {
class Label;
}  // namespace engine

namespace gearlock {

class AtlasUIPicker;

/// A card with the name and description of something that the crew owns.
/// Unfinished: it can't pop up beside an entry of the pause screen.
class PauseDetailItemView : public View<PauseDetailModel> {
  ENGINE_CLASS(PauseDetailItemView, BaseView)

 public:
  void Invalidate() override;

 private:
  Ref<Label> _nameText, _descriptionText;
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
