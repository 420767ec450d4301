/*
 * Opens a merchant's service screens and hands each the model it is to show. Open makes the view
 * once, locks it, tells the guests and binds the model; GiveControl unlocks it later, and Close
 * only hides it for the next time. Shelves keep their offers while the main model stays the same,
 * whereas the other services get a new model at each opening.
 */
#include "game/mainmenu/merchant/MerchantServiceControllers.h"

#include "engine/object/Describe.h"
#include "game/core/observable/Variables.h"
#include "game/data/registry/VariableGetter.h"
#include "game/mainmenu/merchant/MerchantExtension.h"
#include "game/mainmenu/merchant/MerchantServiceView.h"
#include "game/mainmenu/merchant/MerchantServices.h"
#include "game/session/Role.h"

namespace gearlock {

DESCRIBE(MerchantServiceController) {
  FIELDS(_template);
  REQUIRED(_template);
}
DESCRIBE(MerchantShelfController) {}
DESCRIBE(UIMerchantBuyController) {}
DESCRIBE(UIMerchantRelicController) {}
DESCRIBE(UIMerchantUpgradeController) {}
DESCRIBE(UIMerchantDiscardController) {}
DESCRIBE(UIMerchantRemoveCurseController) {}

void MerchantServiceController::Open(const Shared<UIMerchantMainModel>& mainModel, Callback<void()> onBack) {
  if (!_view) _view = Copy(_template, {.parent = &GetObject()});
  _view->SetupEvent(onBack);
  _view->Activate();
  // Must come before Bind: a view with a model sends its contents to the guests, who need their
  // screen opened and cleared by then. The other way round, the clearing would wipe what was just
  // sent.
  if (const auto guests = MerchantExtension::Guests()) Announce(*guests);
  _view->Bind(ModelFor(mainModel));
}

void MerchantServiceController::GiveControl() {
  // A guest's screen stays locked, and so does one that was closed before control came.
  if (!_view || !_view->IsActive() || Role::IsClient()) return;
  _view->ActivateInteractable();
  _view->SelectFirstItem();
}

void MerchantServiceController::Close() {
  if (_view) _view->Deactivate();
}

Shared<IBaseModel> MerchantShelfController::ModelFor(const Shared<UIMerchantMainModel>& mainModel) {
  // Guests get the host's offers through the relay. Without a model the shelf's Invalidate stops
  // before it touches their cells.
  if (Role::IsClient()) return nullptr;
  // The exchange stores the new main model and returns the previous one, so offers are drawn once
  // for each visit and sold ones stay sold when the shelf is reopened. The section variable counts
  // from 1: section 1 is passed on as 0.
  if (std::exchange(_cachedMainModel, mainModel) != mainModel)
    _offers = DrawOffers(*mainModel->MerchantData, VariableGetter::GetCurrentSectionID()->Value() - 1);
  return _offers;
}

void UIMerchantBuyController::Announce(MerchantRelay& guests) { guests.RPC_MerchantActivateBuyMenu(); }

Shared<IBaseModel> UIMerchantBuyController::ModelFor(const Shared<UIMerchantMainModel>& mainModel) {
  const Shared<IBaseModel> offers = MerchantShelfController::ModelFor(mainModel);
  // Runs at each opening, for offers kept from before as well.
  if (const auto shelf = offers.As<UIMerchantBuyModel>()) shelf->SetDiscount();
  return offers;
}

Shared<IBaseModel> UIMerchantBuyController::DrawOffers(const NPCData& merchant, int section) {
  return Make<UIMerchantBuyModel>(merchant, section);
}

void UIMerchantRelicController::Announce(MerchantRelay& guests) { guests.RPC_MerchantActivateRelicMenu(); }

Shared<IBaseModel> UIMerchantRelicController::DrawOffers(const NPCData& merchant, int section) {
  return Make<UIMerchantRelicModel>(merchant, section);
}

void UIMerchantUpgradeController::Announce(MerchantRelay& guests) { guests.RPC_MerchantActivateUpgradeMenu(); }

// A new model each time, because it takes its slots from the bank when it is made, and the bank
// may have changed since.
Shared<IBaseModel> UIMerchantUpgradeController::ModelFor(const Shared<UIMerchantMainModel>&) {
  return Make<UIMerchantUpradeModel>();
}

void UIMerchantDiscardController::Announce(MerchantRelay& guests) { guests.RPC_MerchantActivateDiscardMenu(); }

Shared<IBaseModel> UIMerchantDiscardController::ModelFor(const Shared<UIMerchantMainModel>&) {
  return Make<UIMerchantDiscardModel>();
}

// This controller has no Announce of its own, so guests aren't told that the screen opens.
Shared<IBaseModel> UIMerchantRemoveCurseController::ModelFor(const Shared<UIMerchantMainModel>&) {
  return Make<UIMerchantRemoveCurseModel>();
}

}  // namespace gearlock
