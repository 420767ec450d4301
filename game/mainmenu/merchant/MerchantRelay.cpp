/*
 * Carries the host's shopping to the guests' screens. A call first goes through REMOTE_CALL with
 * its arguments, then finds the shop or the screen it concerns through Shop() and Shown(), and
 * does nothing when that isn't there. For a service the activate call has to come first, since the
 * data calls after it need a screen to land on. Offers and grid cells are added in the order they
 * arrive, which is what gives the index in a later sold call its meaning.
 */
#include "game/mainmenu/merchant/MerchantRelay.h"

#include "engine/net/Describe.h"
#include "engine/object/Describe.h"
#include "game/mainmenu/merchant/MerchantRemovalViews.h"
#include "game/mainmenu/merchant/MerchantServiceControllers.h"
#include "game/mainmenu/merchant/MerchantShelfViews.h"
#include "game/mainmenu/merchant/UIMerchantMainController.h"
#include "game/mainmenu/merchant/UIMerchantMainView.h"
#include "game/mainmenu/merchant/UIMerchantUpgradeView.h"

namespace gearlock {

// All of these run one way, from the host to its guests: no call here lets a guest buy or choose.
// A new RPC needs its entry here as well as REMOTE_CALL at the top of its body.
DESCRIBE(MerchantRelay) {
  REMOTE(RPC_SpawnMerchant, Host, Clients);
  REMOTE(RPC_OpenNowShopping, Host, Clients);
  REMOTE(RPC_HideMerchant, Host, Clients);
  REMOTE(RPC_SetMerchantScroll, Host, Clients);
  REMOTE(RPC_MerchantActivateBuyMenu, Host, Clients);
  REMOTE(RPC_SendGeneratedItemBuyData, Host, Clients);
  REMOTE(RPC_MerchantBuyItemTotalView, Host, Clients);
  REMOTE(RPC_MerchantBuySold, Host, Clients);
  REMOTE(RPC_MerchantActivateRelicMenu, Host, Clients);
  REMOTE(RPC_SendGeneratedItemData, Host, Clients);
  REMOTE(RPC_MerchantRelicSold, Host, Clients);
  REMOTE(RPC_MerchantActivateUpgradeMenu, Host, Clients);
  REMOTE(RPC_SendMerchantUpgradeData, Host, Clients);
  REMOTE(RPC_MerchantActivateDiscardMenu, Host, Clients);
  REMOTE(RPC_SendDiscardItemData, Host, Clients);
}

static Ref<UIMerchantMainController> Shop() { return UIMerchantMainController::Instance; }

// Looked up anew at each call, because a service's screen is made only when it is first opened.
// Null without a shop, so callers must check.
template <class Screen>
static Ref<Screen> Shown() {
  return Shop() ? Shop()->FindBelow<Screen>() : nullptr;
}

void MerchantRelay::RPC_SpawnMerchant(std::string merchantName) {
  REMOTE_CALL(RPC_SpawnMerchant, merchantName);
  if (Shop()) Shop()->Open(merchantName, {});
}

// Only false does something here: it makes the guest leave the shop. With true nothing is opened,
// as that is left to RPC_SpawnMerchant.
void MerchantRelay::RPC_OpenNowShopping(bool open_panel) {
  REMOTE_CALL(RPC_OpenNowShopping, open_panel);
  if (Shop() && !open_panel) Shop()->InstantExit();
}

void MerchantRelay::RPC_HideMerchant() {
  REMOTE_CALL(RPC_HideMerchant);
  if (Shop()) Shop()->Hide();
}

void MerchantRelay::RPC_SetMerchantScroll(bool isScroll) {
  REMOTE_CALL(RPC_SetMerchantScroll, isScroll);
  if (const auto stall = Shown<UIMerchantMainView>()) stall->SetScroll(isScroll);
}

void MerchantRelay::RPC_MerchantActivateBuyMenu() {
  REMOTE_CALL(RPC_MerchantActivateBuyMenu);
  // The service is mirrored first so that there is a view to clear at the first opening, too.
  // Offers left from an earlier opening would push the new ones to higher places, and sold calls
  // would then mark the wrong cells.
  if (Shop()) Shop()->MirrorService<UIMerchantBuyController>();
  if (const auto shelf = Shown<UIMerchantBuyView>()) shelf->ClientClearAllItem();
}

void MerchantRelay::RPC_SendGeneratedItemBuyData(MerchantOfferLook offer) {
  REMOTE_CALL(RPC_SendGeneratedItemBuyData, offer);
  if (const auto shelf = Shown<UIMerchantBuyView>()) shelf->GetGeneratedItemData(offer);
}

// The index is the counter's place among the view's totals. The guest shows the number it is sent
// and doesn't count a bank of its own.
void MerchantRelay::RPC_MerchantBuyItemTotalView(int index, int count) {
  REMOTE_CALL(RPC_MerchantBuyItemTotalView, index, count);
  if (const auto shelf = Shown<UIMerchantBuyView>()) shelf->SetGeneratedItemTotalView(index, count);
}

void MerchantRelay::RPC_MerchantBuySold(int index) {
  REMOTE_CALL(RPC_MerchantBuySold, index);
  if (const auto shelf = Shown<UIMerchantBuyView>()) shelf->SetItemSoldFromRPC(index);
}

void MerchantRelay::RPC_MerchantActivateRelicMenu() {
  REMOTE_CALL(RPC_MerchantActivateRelicMenu);
  if (Shop()) Shop()->MirrorService<UIMerchantRelicController>();
  if (const auto shelf = Shown<UIMerchantRelicView>()) shelf->ClientClearAllItem();
}

void MerchantRelay::RPC_SendGeneratedItemData(MerchantOfferLook offer) {
  REMOTE_CALL(RPC_SendGeneratedItemData, offer);
  if (const auto shelf = Shown<UIMerchantRelicView>()) shelf->GetGeneratedItemData(offer);
}

void MerchantRelay::RPC_MerchantRelicSold(int index) {
  REMOTE_CALL(RPC_MerchantRelicSold, index);
  if (const auto shelf = Shown<UIMerchantRelicView>()) shelf->SetItemSoldFromRPC(index);
}

void MerchantRelay::RPC_MerchantActivateUpgradeMenu() {
  REMOTE_CALL(RPC_MerchantActivateUpgradeMenu);
  if (Shop()) Shop()->MirrorService<UIMerchantUpgradeController>();
}

void MerchantRelay::RPC_SendMerchantUpgradeData(std::string projectileID, int price, int slide) {
  REMOTE_CALL(RPC_SendMerchantUpgradeData, projectileID, price, slide);
  if (const auto bench = Shown<UIMerchantUpgradeView>()) bench->SetImageDataFromRPC(projectileID, price, slide);
}

void MerchantRelay::RPC_MerchantActivateDiscardMenu() {
  REMOTE_CALL(RPC_MerchantActivateDiscardMenu);
  if (Shop()) Shop()->MirrorService<UIMerchantDiscardController>();
}

// Comes in a series: one call with isClear empties the grid and sets the empty text, then one call
// for each projectile adds a cell. Three projectiles make four calls.
void MerchantRelay::RPC_SendDiscardItemData(std::string spriteName, Color color, bool emptyText, bool isClear) {
  REMOTE_CALL(RPC_SendDiscardItemData, spriteName, color, emptyText, isClear);
  if (const auto grid = Shown<UIMerchantDiscardView>())
    grid->GetGeneratedItemData(spriteName, color, emptyText, isClear);
}

}  // namespace gearlock
