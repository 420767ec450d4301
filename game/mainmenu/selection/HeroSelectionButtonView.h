/*
 * Declares the poster button and its small model: a hero, and whether activation should select it
 * at once. The owner passes in two callbacks; focus hands over the view itself, a click only the
 * hero.
 */
#pragma once
#include "game/core/ui/BaseModel.h"
#include "game/core/ui/BaseView.h"

namespace engine {
class Button;
}

namespace gearlock {

class AtlasPicker;
class NPCData;

class HeroSelectionButtonModel : public IBaseModel {
 public:
  Ref<NPCData> HeroData;
  bool IsAutoSelect = false;
};

/// A hero's poster that can be chosen.
class HeroSelectionButtonView : public View<HeroSelectionButtonModel> {
  ENGINE_CLASS(HeroSelectionButtonView, BaseView)

 public:
  void SetupEvent(Callback<void(Ref<HeroSelectionButtonView>)> onSelect, Callback<void(Ref<NPCData>)> onClick);
  void Invalidate() override;
  void Activate() override;
  void Select();
  // Null without a model, and also when the model has no hero.
  Ref<NPCData> GetHeroData() const { return Model() ? Model()->HeroData : nullptr; }

 private:
  void PostAwake() override;

  Ref<AtlasPicker> _posterAtlasPicker;
  Ref<Button> _button;

  Callback<void(Ref<HeroSelectionButtonView>)> _onSelectEvent;
  Callback<void(Ref<NPCData>)> _onClickEvent;
};

}  // namespace gearlock
