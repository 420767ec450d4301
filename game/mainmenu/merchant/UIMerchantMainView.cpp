#include "game/mainmenu/merchant/UIMerchantMainView.h"

#include "engine/animation/Animator.h"
#include "engine/data/Text.h"
#include "engine/object/Describe.h"
#include "engine/ui/Button.h"
#include "engine/ui/Label.h"
#include "game/core/events/GameEvent.h"
#include "game/core/observable/Variables.h"
#include "game/core/ui/AtlasPicker.h"
#include "game/data/definitions/MoneyRegulator.h"
#include "game/data/definitions/NPCData.h"
#include "game/data/registry/GlobalConstant.h"
#include "game/mainmenu/merchant/MerchantExtension.h"
#include "game/mainmenu/merchant/MerchantRelay.h"
#include "game/mainmenu/merchant/UIMerchantMainController.h"
#include "game/mainmenu/ui/MenuWidgets.h"
#include "game/session/Role.h"

namespace gearlock {

DESCRIBE(UIMerchantMainView) {
  FIELDS(_buttonBuy, _buttonFreeHeal, _buttonHeal, _buttonUpgrade, _buttonRandomUpgrade, _buttonRelic, _buttonDiscard,
         _buttonRemoveCurse, _nameText, _moneyText, _freeHealPercentage, _healPercentage, _healPrice, _portrait,
         _oneTimePickTitle, _guestNote, _animator, _eventOnUpgradeRandom);
  REQUIRED(_buttonBuy, _buttonFreeHeal, _buttonHeal, _buttonUpgrade, _buttonRandomUpgrade, _buttonRelic, _buttonDiscard,
           _buttonRemoveCurse, _nameText, _moneyText, _freeHealPercentage, _healPercentage, _healPrice, _portrait,
           _oneTimePickTitle, _guestNote, _animator);
  OPERATIONS(ButtonBack, OnScrollFullOpened, OnScrollClosed);
}

void UIMerchantMainView::SetupEvent(Ref<UIMerchantMainController> controller) {
  using Shop = UIMerchantMainController;
  _controller = controller;
  const auto wire = [&](const Ref<Button>& button, void (Shop::*action)()) {
    button->onClick += {controller.Get(), action};
    OnFocus(button);
  };
  wire(_buttonBuy, &Shop::OnBuy);
  wire(_buttonFreeHeal, &Shop::OnFreeHeal);
  wire(_buttonHeal, &Shop::OnHeal);
  wire(_buttonUpgrade, &Shop::OnUpgrade);
  wire(_buttonRandomUpgrade, &Shop::OnRandomUpgrade);
  wire(_buttonRelic, &Shop::OnBuyModifier);
  wire(_buttonDiscard, &Shop::OnDiscard);
  wire(_buttonRemoveCurse, &Shop::OnRemoveCurse);
}

void UIMerchantMainView::OnEnabled() {
  MenuScreen::OnEnabled();
  WhileEnabled(MoneyRegulator::GetMoneyVariable()->OnValueChange(), {this, &Self::ShowMoney});
}

void UIMerchantMainView::Invalidate() {
  if (!Model()) return;
  const NPCData& merchant = *Model()->MerchantData;
  _nameText->SetText(merchant.Name());
  _portrait->ChangeSprite(merchant.PortraitName());
  _buttonBuy->SetActive(merchant.HasSellProjectilesService());
  _buttonUpgrade->SetActive(merchant.HasUpgradeProjectileService());
  _buttonRelic->SetActive(merchant.HasSellModifierService());
  _buttonDiscard->SetActive(merchant.HasDiscardService());
  _buttonRemoveCurse->SetActive(merchant.HasCursePurifierService());
  _buttonFreeHeal->SetActive(merchant.HasHealService());
  _buttonHeal->SetActive(merchant.HasHealService());
  _buttonRandomUpgrade->SetActive(merchant.HasUpgradeRandomService());
  _oneTimePickTitle->SetActive(merchant.IsOneTimeService());
  _guestNote->SetActive(Role::IsClient());

  const GlobalConstant& constants = *GlobalConstant::instance();
  _freeHealPercentage->SetText(FormatPattern("{0}%", constants.FreeHealPercentage * 100));
  _healPercentage->SetText(FormatPattern("{0}%", constants.HealPercentage * 100));
  _healPrice->SetNumber(constants.HealPrice);
  ShowMoney();
  SetActiveControl(!Role::IsClient());
  SelectFirstItem();
}

void UIMerchantMainView::ShowMoney() { _moneyText->SetNumber(MoneyRegulator().Current()); }

void UIMerchantMainView::OnUpdate() {
  if (TakePress(InputButtons::UICancel)) ButtonBack();
}

void UIMerchantMainView::ButtonBack() {
  if (TakesInput())
    Ask({.Text = TextOf("merchantexit-confirmation"), .OnYes = {_controller.Get(), &UIMerchantMainController::Leave}});
}

void UIMerchantMainView::SetScroll(bool scrollOn) {
  SetActiveControl(!scrollOn && !Role::IsClient());
  _animator->SetBool("Selecting", scrollOn);
  if (const Ref<MerchantRelay> guests = MerchantExtension::Guests()) guests->RPC_SetMerchantScroll(scrollOn);
}

void UIMerchantMainView::OnScrollFullOpened() { _controller->OnScrollFullOpened(); }
void UIMerchantMainView::OnScrollClosed() { _controller->OnScrollClosed(); }

void UIMerchantMainView::AnimateRandomUpgrade() { RaiseIfSet(_eventOnUpgradeRandom); }

}  // namespace gearlock
