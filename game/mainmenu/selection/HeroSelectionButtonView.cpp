/*
 * Shows one hero's portrait on a button and reports focus and clicks to its owner. PostAwake
 * connects the button once, while SetupEvent supplies the receivers.
 */
#include "game/mainmenu/selection/HeroSelectionButtonView.h"

#include "engine/object/Describe.h"
#include "engine/ui/Button.h"
#include "game/core/ui/AtlasPicker.h"
#include "game/data/definitions/NPCData.h"
#include "game/mainmenu/ui/MenuWidgets.h"

namespace gearlock {

DESCRIBE(HeroSelectionButtonView) {
  FIELDS(_posterAtlasPicker, _button);
  REQUIRED(_posterAtlasPicker, _button);
}

void HeroSelectionButtonView::PostAwake() {
  // The callbacks are looked up when the event fires, so SetupEvent may come after this and may
  // replace them later.
  OnFocus(_button, {this, [this] { _onSelectEvent(this); }});
  _button->onClick += {this, [this] { _onClickEvent(GetHeroData()); }};
}

void HeroSelectionButtonView::SetupEvent(Callback<void(Ref<HeroSelectionButtonView>)> onSelect,
                                         Callback<void(Ref<NPCData>)> onClick) {
  _onSelectEvent = onSelect;
  _onClickEvent = onClick;
}

// A button without a model or hero hides itself, and nothing here shows it again.
void HeroSelectionButtonView::Invalidate() {
  if (const Ref<NPCData> hero = GetHeroData())
    _posterAtlasPicker->ChangeSprite(hero->PortraitName());
  else
    Deactivate();
}

void HeroSelectionButtonView::Activate() {
  BaseView::Activate();
  // The model must be bound before this call for the automatic selection to work.
  if (Model() && Model()->IsAutoSelect) Select();
}

void HeroSelectionButtonView::Select() { _button->Select(); }

}  // namespace gearlock
