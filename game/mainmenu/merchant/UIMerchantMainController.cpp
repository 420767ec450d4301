#include "game/mainmenu/merchant/UIMerchantMainController.h"

#include "engine/object/Describe.h"
#include "game/core/events/GameEvent.h"
#include "game/data/definitions/MoneyRegulator.h"
#include "game/data/definitions/NPCData.h"
#include "game/data/registry/GlobalConstant.h"
#include "game/mainmenu/merchant/MerchantExtension.h"
#include "game/mainmenu/merchant/MerchantRelay.h"
#include "game/mainmenu/merchant/MerchantServiceControllers.h"
#include "game/mainmenu/merchant/MerchantServices.h"
#include "game/mainmenu/merchant/UIMerchantMainView.h"
#include "game/mainmenu/ui/MenuWidgets.h"
#include "game/story/cutscene/CutscenePlayer.h"

namespace gearlock {

DESCRIBE(UIMerchantMainController) {
  FIELDS(_template, _buyController, _relicController, _upgradeController, _discardController, _removeCurseController);
  REQUIRED(_template, _buyController, _relicController, _upgradeController, _discardController, _removeCurseController);
  OPERATIONS(Open, Visit, HandleOnDisconnected, InstantExit);
}

void UIMerchantMainController::Open(std::string merchantName, Callback<void()> onBack) {
  const Ref<NPCData> merchant = NPCData::Get(merchantName);
  if (!merchant) return onBack();
  _model = Make<UIMerchantMainModel>(merchant);
  _onBack = onBack;
  _onScrollingAnimation = false;
  if (!_view) {
    _view = Copy(_template, {.parent = &GetObject()});
    _view->GetObject().SetAsFirstSibling();  // the services' screens lie over it
    _view->SetupEvent(this);
  }
  MerchantExtension::GetStartEvent()->Raise();
  _view->Activate();
  if (const Ref<MerchantRelay> guests = MerchantExtension::Guests()) guests->RPC_SpawnMerchant(merchantName);
  _view->Bind(_model);
}

// The services with a screen of their own.

void UIMerchantMainController::OpenService(Ref<MerchantServiceController> service) {
  if (_onScrollingAnimation || !IsOpen()) return;
  _view->SetScroll(true);
  _onScrollingAnimation = true;
  ShowService(service);
}

void UIMerchantMainController::ShowService(Ref<MerchantServiceController> service) {
  CloseServices();
  service->Open(_model, {this, &Self::ScrollOffChildView});
}

void UIMerchantMainController::OnScrollFullOpened() {
  _onScrollingAnimation = false;
  for (const auto& service : GetObject().FindAllBelow<MerchantServiceController>()) service->GiveControl();
}

void UIMerchantMainController::ScrollOffChildView() {
  _view->SetScroll(false);
  _onScrollingAnimation = true;
  _view->SelectLastButton();
}

void UIMerchantMainController::OnScrollClosed() {
  _onScrollingAnimation = false;
  CloseServices();
}

void UIMerchantMainController::CloseServices() {
  for (const auto& service : GetObject().FindAllBelow<MerchantServiceController>()) service->Close();
}

// The services that end the visit.

void UIMerchantMainController::OnHeal() {
  const int price = GlobalConstant::instance()->HealPrice;
  if (_model->IsHealthFull()) return _view->Tell(TextOf("health-full"));
  if (MoneyRegulator().Current() < price) return _view->Tell(TextOf("buy-notenough"));
  AskForLastService(TextOf("heal-premium", _model->HealHealthValue(), price), [this] {
    UIMerchantMainModel::Heal();
    OneTimeServiceExit(1);
    MerchantExtension::GetHealFinishedEvent()->Raise();
  });
}

void UIMerchantMainController::OnFreeHeal() {
  if (_model->IsHealthFull()) return _view->Tell(TextOf("health-full"));
  const int amount = _model->FreeHealHealthValue();
  AskForLastService(TextOf("areyousure", amount), [this, amount] {
    UIMerchantMainModel::FreeHeal();
    MerchantExtension::GetHealFinishedEvent()->Raise();
    StartRoutine(AfterFreeHealCorout(amount));
  });
}

Routine UIMerchantMainController::AfterFreeHealCorout(int healed) {
  co_await Seconds(0.3f);
  _view->Tell(TextOf("heal-free", healed), {this, [this] { OneTimeServiceExit(0); }});
}

void UIMerchantMainController::OnRandomUpgrade() {
  if (!_model->HasUpgradeableProjectile()) return _view->Tell(TextOf("tankDetail-noAmmo"));
  AskForLastService(TextOf("merchant-randomupgrade-confirmation"), [this] {
    _view->AnimateRandomUpgrade();
    UIMerchantMainModel::RandomUpgrade();
    OneTimeServiceExit(1);
  });
}

/// The stall stays locked after a yes, so that nothing is had twice, and guests see it close.
void UIMerchantMainController::AskForLastService(const std::string& question, Callback<void()> service) {
  const auto accept = [this, service] {
    _view->DeactivateInteractable();
    if (const auto guests = MerchantExtension::Guests()) guests->RPC_HideMerchant();
    service();
  };
  _view->Ask({.Text = question, .OnYes = {this, accept}});
}

// Leaving.

void UIMerchantMainController::Hide() {
  if (!IsOpen()) return;
  CloseServices();
  _view->Deactivate();
}

void UIMerchantMainController::OneTimeServiceExit(float waitTime) {
  if (!IsOpen()) return;
  Hide();
  CallLater(waitTime, {this, &Self::Leave});
}

/// Stopping the dialogue lets the journey go on, so it comes after the service and not before.
void UIMerchantMainController::Leave() {
  if (!IsOpen()) return;
  if (const auto guests = MerchantExtension::Guests()) {
    guests->RPC_OpenNowShopping(false);
    if (CutscenePlayer::instance) CutscenePlayer::instance->SendCutSceneStop();
  }
  InstantExit();
}

void UIMerchantMainController::InstantExit() {
  if (!IsOpen()) return;
  _model = nullptr;
  CloseServices();
  _view->Deactivate();
  MerchantExtension::GetCloseEvent()->Raise();
  std::exchange(_onBack, nullptr)();
}

}  // namespace gearlock
