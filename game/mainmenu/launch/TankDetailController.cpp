/*
 * Shows a hero and a tank with its loadout until the player goes back. OpenInfo stores the
 * caller's callback, wires the view's cancel to Close, and then activates and binds the view;
 * Close hides it and reports to the caller.
 */
#include "game/mainmenu/launch/TankDetailController.h"

#include "engine/object/Describe.h"
#include "engine/ui/Label.h"
#include "game/core/input/InputButtons.h"
#include "game/core/ui/AtlasPicker.h"
#include "game/data/definitions/NPCData.h"
#include "game/data/definitions/TankVariable.h"
#include "game/mainmenu/tanks/LoadoutViews.h"
#include "game/presentation/widgets/MenuInput.h"

namespace gearlock {

DESCRIBE(TankDetailView) {
  FIELDS(_heroNameText, _heroPicture, _tankNameText, _tankPicture);
  REQUIRED(_heroNameText, _heroPicture, _tankNameText, _tankPicture);
}
DESCRIBE(TankDetailController) {
  FIELDS(_view);
  REQUIRED(_view);
  OPERATIONS(Close);
}

void TankDetailView::Invalidate() {
  // There is nothing to show until OpenInfo has bound a model.
  if (!Model()) return;
  const Ref<NPCData> hero = Model()->Hero;
  const Ref<TankVariable> tank = Model()->Tank;
  _heroNameText->SetText(hero->HeroName());
  _heroPicture->ChangeSprite(hero->PortraitName());
  _tankNameText->SetText(tank->GetName());
  _tankPicture->ChangeSprite(tank->IconID());
  ShowLoadout(GetObject(), tank);
}

void TankDetailView::OnUpdate() {
  if (MenuInput::TakePress(InputButtons::UICancel)) OnBack();
}

void TankDetailController::OpenInfo(Ref<NPCData> hero, Ref<TankVariable> tank, Callback<void()> onClose) {
  _closeAction = onClose;
  _view->OnBack = {this, &Self::Close};
  _view->Activate();
  _view->Bind(Make<TankDetailModel>(hero, tank));
}

void TankDetailController::Close() {
  // Cancel and a wired button can both end up here; a second call must not run the close action
  // again.
  if (!_view->IsActive()) return;
  // Hidden first, so the close action may open something else or this view anew.
  _view->Deactivate();
  _closeAction();
}

}  // namespace gearlock
