/*
 * Shows the hovered tank with its loadout and turns button presses into the callbacks that its
 * owner has set. Each focus change in the model redraws it through Invalidate, both as a preview
 * along with the grid and as the chosen tank's own screen. SetTankSelected switches between the
 * two by giving or taking the buttons and control.
 */
#include "game/mainmenu/tanks/TankSelectionInfoView.h"

#include "engine/object/Describe.h"
#include "engine/ui/Label.h"
#include "game/battle/view/TankController.h"
#include "game/core/ui/AtlasPicker.h"
#include "game/data/definitions/MissionData.h"
#include "game/data/definitions/TankVariable.h"
#include "game/mainmenu/tanks/LoadoutViews.h"
#include "game/mainmenu/ui/MenuWidgets.h"
#include "game/modifier/ModifierData.h"
#include "game/presentation/widgets/UIStaticFunction.h"

namespace gearlock {

DESCRIBE(TankSelectionInfoView) {
  FIELDS(tankNameText, allyTank, _buttons, _uiButtonBuy, _modAdditionContainer, _modAdditionAtlasPicker,
         _modAdditionName);
  REQUIRED(tankNameText, _buttons, _uiButtonBuy, _modAdditionContainer, _modAdditionAtlasPicker, _modAdditionName);
  OPERATIONS(ButtonSubmit, ButtonModMenu, ButtonBack);
}

void TankSelectionInfoView::Init(Shared<TankSelectionModel> model) {
  _prevSelectedTank = nullptr;  // the mission may have put another on the stage
  // The handler is added to the model, so each Init needs a new one, or Invalidate would run
  // several times for one focus change.
  model->OnTankFocused += {this, &Self::Invalidate};
  Bind(model);
}

void TankSelectionInfoView::Invalidate() {
  const Ref<TankVariable> tank = Model() ? Model()->GetHoveredTank() : nullptr;
  if (!tank) return;
  // Invalidate also runs when the tank is still the same, and only a change may reach the stage.
  // For A, A, B the animation plays twice: at the first A and at B.
  if (allyTank && std::exchange(_prevSelectedTank, tank) != tank) {
    allyTank->ChangeTank(tank->GetID());
    allyTank->PlayChangeTankAnimation();
  }
  ShowLoadout(GetObject(), tank);
  tankNameText->SetText(tank->TankDisplayName());
  _uiButtonBuy->SetActive(Model()->BuyModUnlocked);

  const Ref<ModifierData> added = MissionData::Current().AddModifier();
  _modAdditionContainer->SetActive(static_cast<bool>(added));
  if (!added) return;
  _modAdditionAtlasPicker->ChangeSprite(added->iconName);
  _modAdditionName->SetText(added->ModifierName());
}

void TankSelectionInfoView::SetTankSelected(bool isSelected) {
  _buttons->SetActive(isSelected);
  SetActiveControl(isSelected);
}

void TankSelectionInfoView::OnUpdate() {
  // One update handles one press at most, and submit goes before the others.
  if (TakePress(InputButtons::UISubmit))
    ButtonSubmit(false);
  else if (TakePress(InputButtons::BuyMod))
    ButtonModMenu();
  else if (TakePress(InputButtons::UICancel))
    ButtonBack();
}

void TankSelectionInfoView::ButtonSubmit(bool isAnsweredYes) {
  if (isAnsweredYes)
    OnConfirm();
  else
    Ask({.Text = TextOf("tankSelection-startmission"), .OnYes = OnConfirm});
}

void TankSelectionInfoView::ButtonModMenu() {
  // The BuyMod press gets here even while the buy button is hidden, so the lock is tested again.
  if (Model()->BuyModUnlocked) OnOpenMerchantRequest();
}

void TankSelectionInfoView::ModDeletedWarning(Callback<void()> onYes) {
  Ask({.Text = TextOf("tankSelection-restartwarning"), .OnYes = onYes});
}

void TankSelectionInfoView::ButtonBack() {
  UIStaticFunction::OnButtonNegative();
  OnBack();
}

}  // namespace gearlock
