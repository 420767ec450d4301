#include "game/mainmenu/launch/TankDetailController.h"

#include "engine/object/Describe.h"
#include "engine/ui/Label.h"
#include "game/battle/view/TankController.h"
#include "game/character/input/InputButtons.h"
#include "game/core/ui/AtlasPicker.h"
#include "game/data/definitions/NPCData.h"
#include "game/data/definitions/TankVariable.h"
#include "game/data/registry/VariableGetter.h"
#include "game/gameplay/items/ItemResourceData.h"
#include "game/mainmenu/ui/MenuInput.h"

namespace gearlock {

DESCRIBE(TankDetailView) {
  FIELDS(_heroNameText, _heroPicture, _tankNameText, _tankPicture, _ammoContainer, _tankController);
  REQUIRED(_heroNameText, _ammoContainer);
}
DESCRIBE(TankDetailController) {
  FIELDS(_view);
  REQUIRED(_view);
  OPERATIONS(Close);
}

void TankDetailView::Invalidate() {
  if (!Model()) return;
  const auto& projectiles = Model()->Tank->PlayerStartingProjectiles;
  const auto pickers = _ammoContainer->FindAllBelow<AtlasPicker>(true);
  for (int i = 0; i < pickers.Count(); ++i) {
    pickers[i]->SetActive(i < projectiles.Count());
    if (i >= projectiles.Count()) continue;
    const Ref<ItemResourceData> projectile = projectiles[i];
    pickers[i]->ChangeSprite(projectile->TankSpriteName);
  }
  _heroNameText->SetText(Model()->Hero->HeroName());
  if (_heroPicture) _heroPicture->ChangeSprite(Model()->Hero->PortraitName());
  if (_tankNameText) _tankNameText->SetText(Model()->Tank->GetName());
  if (_tankPicture) _tankPicture->ChangeSprite(Model()->Tank->IconID());
  if (_tankController) _tankController->ChangeTank(VariableGetter::GetTankSelectionCurrent()->GetID());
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
  if (!_view->IsActive()) return;
  _view->Deactivate();
  _closeAction();
}

}  // namespace gearlock
