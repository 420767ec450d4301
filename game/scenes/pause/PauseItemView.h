#pragma once
#include "engine/ui/UiEvents.h"
#include "game/core/ui/BaseView.h"
#include "game/scenes/pause/PauseDetailModel.h"

namespace gearlock {

class AtlasUIPicker;
class PauseDetailItemView;

/// The icon of something that the crew owns. While it is selected, its list's card tells of it.
class PauseItemView : public View<PauseDetailModel>, public IControlListener {
  ENGINE_CLASS(PauseItemView, BaseView)

 public:
  void Init(Shared<PauseDetailModel> model, Ref<PauseDetailItemView> detailView);
  void Invalidate() override;
  Ref<AtlasUIPicker> ItemAtlas() const { return _itemAtlas; }

  void AnimateAddition();
  /// It destroys itself afterwards.
  void AnimateRemoval();

  void OnSelect(const UiEvent& event) override;
  void OnDeselect(const UiEvent& event) override;
  /// The mouse takes the card away with it; it would cover the buttons. A lifted finger leaves it to be read.
  void OnPointerExit(const PointerEvent& event) override;

 private:
  void OnDisabled() override;
  Routine Vanish();

  Ref<AtlasUIPicker> _itemAtlas;
  float _overrideDetailScale = 1;

  Ref<PauseDetailItemView> _detailView;
  bool _isToBeRemoved = false;
};

class PauseItemViewRelicView : public PauseItemView {
  ENGINE_CLASS(PauseItemViewRelicView, PauseItemView)
};

}  // namespace gearlock
