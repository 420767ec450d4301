/*
 * Shows the offers of a projectile or relic shelf, sells them on the host and mirrors them to
 * guests. On the host Invalidate gives each offer a cell, wires its click and its OnSold, and
 * sends its look. A click goes through CheckItemBuy and ConfirmPayment to the model's Buy; when
 * the offer reports OnSold, ShowSold marks the cell and tells the guests. A guest's shelf has no
 * model and is filled by GetGeneratedItemData. The two shelves differ in their detail panel, their
 * relay calls and the totals of the buy screen.
 */
#include "game/mainmenu/merchant/MerchantShelfViews.h"

#include "engine/data/Text.h"
#include "engine/object/Describe.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "game/core/events/GameEvent.h"
#include "game/core/ui/AtlasPicker.h"
#include "game/data/definitions/ProjectileDatabase.h"
#include "game/data/definitions/RelicDatabase.h"
#include "game/data/registry/ItemResDataBankVar.h"
#include "game/data/registry/VariableGetter.h"
#include "game/gameplay/items/ItemColorView.h"
#include "game/gameplay/items/ItemResourceData.h"
#include "game/gameplay/items/ProjectileType.h"
#include "game/mainmenu/merchant/MerchantExtension.h"
#include "game/mainmenu/merchant/MerchantRelay.h"
#include "game/mainmenu/ui/DetailPanels.h"
#include "game/mainmenu/ui/MenuWidgets.h"
#include "game/session/Role.h"

namespace gearlock {

DESCRIBE(MerchantOfferView) {
  FIELDS(_button, _atlas, _outline, _coinImage, _priceText, _soldBG, _saleBG, _unknownContainer);
  REQUIRED(_button, _atlas, _coinImage, _priceText, _soldBG, _saleBG, _unknownContainer);
}
DESCRIBE(MerchantShelfView) {
  FIELDS(_templateItem, _tutorialText, _effectOnBuy);
  REQUIRED(_templateItem, _tutorialText);
}
DESCRIBE(UIMerchantBuyItemTotalView) {
  FIELDS(_totalText, _projectileType);
  REQUIRED(_totalText, _projectileType);
}
DESCRIBE(UIMerchantBuyView) {
  FIELDS(_projectileDetailView, _totalViews);
  REQUIRED(_projectileDetailView);
}
DESCRIBE(UIMerchantRelicView) {
  FIELDS(_detailView);
  REQUIRED(_detailView);
}

// Passes events on to whatever the callbacks hold at the time, so the shelf can assign them after
// the cell is made.
void MerchantOfferView::OnWake() {
  _button->onClick += {this, [this] { OnClick(); }};
  OnFocus(_button, {this, [this] { OnSelect(); }});
}

const Component& MerchantOfferView::Icon() const { return *_atlas; }

void MerchantOfferView::SetupItem(const MerchantOfferLook& offer) {
  // Kept for ChangeToOnSold, which draws the same offer again with only Sold changed.
  _offer = offer;
  const bool isDiscounted = offer.DiscountStatus == 1;
  _soldBG->SetActive(offer.Sold);
  _saleBG->SetActive(isDiscounted);
  _unknownContainer->SetActive(offer.Hidden);
  _atlas->SetActive(!offer.Hidden);
  _coinImage->SetActive(!offer.Hidden);
  _priceText->SetActive(!offer.Hidden);
  // Icon, coin and price are switched off for a hidden offer, so there is nothing to fill in.
  if (offer.Hidden) return;

  const Color tint = offer.Sold ? Color(0.5f, 0.5f, 0.5f) : Color::White();
  _atlas->ChangeSprite(offer.IconName);
  _atlas->ApplyColor(tint);
  // The outline is optional, unlike the other parts of the cell. Without one the lookup is
  // skipped, and an ID that finds no projectile leaves its colour as it was.
  if (const auto projectile = _outline ? VariableGetter::GetProjectileDatabase()->Get(offer.ID) : nullptr)
    _outline->SetItemColor(projectile->GetColor());
  _coinImage->SetColor(tint);
  _priceText->SetColor(tint);
  // With a price of 120 and a final price of 90, a discounted offer shows 120 struck through and
  // then 90; without a discount only the final price appears. The sold pattern has no colour tags,
  // so that the grey tint covers both numbers.
  const char* discount = offer.Sold ? "<s>{0}</s> {1}" : "<color=#7F7F7F><s>{0}</s></color> <color=#3CD8FF>{1}</color>";
  _priceText->SetText(FormatPattern(isDiscounted ? discount : "{1}", offer.Price, offer.FinalPrice));
}

void MerchantOfferView::ChangeToOnSold() {
  _offer.Sold = true;
  SetupItem(_offer);
}

void MerchantShelfView::Invalidate() {
  ShowItemDetail("", {});
  _tutorialText->SetActive(false);
  // A guest stops here and keeps the cells that the relay brought.
  if (!Model()) return;
  const List<Shared<MerchantOffer>>& offers = Model()->ItemOnSell;
  ShowCopies(_generatedItem, _templateItem, offers.Count());
  for (int i = 0; i < offers.Count(); ++i) {
    const Shared<MerchantOffer> offer = offers[i];
    PutOut(i, *offer);
    // The click keeps the offer, because the model sells offers. OnSold keeps the index, because
    // cells and guests go by place.
    _generatedItem[i]->OnClick = {this, [this, offer] { CheckItemBuy(offer); }};
    // Assigned, not added: a refresh replaces the callback of the one before, so a sale is shown
    // once.
    offer->OnSold = {this, [this, i] { ShowSold(i); }};
    SendOffer(*offer);
  }
  BaseView::Invalidate();
}

// Used on both sides. The ID is copied into the callback, as a guest's offer lasts only for the
// call that brought it. A hidden offer passes an empty ID in place of its own, so that focus
// doesn't give away what it is.
void MerchantShelfView::PutOut(int index, const MerchantOfferLook& offer) {
  _generatedItem[index]->SetupItem(offer);
  _generatedItem[index]->OnSelect = {
      this, [this, index, id = offer.Hidden ? std::string() : offer.ID] { OnSelect(index, id); }};
}

// A sold offer can still be looked at, but without the tutorial text.
void MerchantShelfView::OnSelect(int index, const std::string& id) {
  _tutorialText->SetActive(_generatedItem[index]->IsOnSale());
  ShowItemDetail(id, _generatedItem[index]->Position());
}

void MerchantShelfView::CheckItemBuy(const Shared<MerchantOffer>& offer) {
  // SetupItem doesn't lock sold or hidden cells, so clicks on them end here.
  if (!offer->IsOnSale()) return RaiseIfSet(_eventOnButtonPressFailed);
  ShowItemDetail("", {});
  ConfirmPayment(offer->FinalPrice, {.Text = TextOf("buy-confirmation", offer->GetName(), offer->FinalPrice),
                                     .OnYes = {this, [this, offer] { Model()->Buy(offer); }}});
}

// An index without a cell is ignored: with 3 cells, only 0 to 2 pass.
void MerchantShelfView::ShowSold(int index) {
  if (index < 0 || index >= _generatedItem.Count()) return;
  _generatedItem[index]->ChangeToOnSold();
  _tutorialText->SetActive(false);
  ShowEffect(_effectOnBuy, _generatedItem[index]->Icon());
  SendSold(index);
}

// Adds one cell at the end: with 3 there, the offer goes to place 3 of now 4. No click is wired,
// since guests don't buy.
void MerchantShelfView::GetGeneratedItemData(const MerchantOfferLook& offer) {
  ShowCopies(_generatedItem, _templateItem, _generatedItem.Count() + 1);
  PutOut(_generatedItem.Count() - 1, offer);
}

int UIMerchantBuyItemTotalView::Count() const {
  int count = 0;
  for (const Ref<ItemResourceData>& projectile : VariableGetter::GetCurrentCurrentProjectileBank()->Value())
    if (projectile->ItemColor() == _projectileType) ++count;
  return count;
}

void UIMerchantBuyItemTotalView::Show(int count) { _totalText->SetText(FormatPattern("x {0}", count)); }

// The totals follow the bank while the screen is enabled, so a change in it shows without
// redrawing the offers.
void UIMerchantBuyView::OnEnabled() {
  MerchantShelfView::OnEnabled();
  WhileEnabled(VariableGetter::GetCurrentCurrentProjectileBank()->OnChange, {this, &Self::ShowTotals});
}

void UIMerchantBuyView::Invalidate() {
  MerchantShelfView::Invalidate();
  ShowTotals();
}

void UIMerchantBuyView::ShowTotals() {
  // A guest shows the host's numbers; counting here would overwrite them.
  if (Role::IsClient()) return;
  for (int i = 0; i < _totalViews.Count(); ++i) {
    const int count = _totalViews[i]->Count();
    _totalViews[i]->Show(count);
    if (const auto guests = MerchantExtension::Guests()) guests->RPC_MerchantBuyItemTotalView(i, count);
  }
}

void UIMerchantBuyView::SetGeneratedItemTotalView(int index, int count) {
  if (index >= 0 && index < _totalViews.Count()) _totalViews[index]->Show(count);
}

void UIMerchantBuyView::ShowItemDetail(const std::string& id, const Vector3& place) {
  _projectileDetailView->UpdateData(VariableGetter::GetProjectileDatabase()->Get(id));
  _projectileDetailView->SetPosition(place);
}

void UIMerchantBuyView::SendOffer(const MerchantOfferLook& offer) {
  if (const Ref<MerchantRelay> guests = MerchantExtension::Guests()) guests->RPC_SendGeneratedItemBuyData(offer);
}

void UIMerchantBuyView::SendSold(int index) {
  if (const auto guests = MerchantExtension::Guests()) guests->RPC_MerchantBuySold(index);
}

// Relic IDs are looked up in a database of their own, so an ID means something only together with
// its shelf.
void UIMerchantRelicView::ShowItemDetail(const std::string& id, const Vector3& place) {
  _detailView->UpdateData(RelicDatabase::FindModifier(id));
  _detailView->SetPosition(place);
}

void UIMerchantRelicView::SendOffer(const MerchantOfferLook& offer) {
  if (const auto guests = MerchantExtension::Guests()) guests->RPC_SendGeneratedItemData(offer);
}

// The index counts within this shelf, so it needs a call apart from that of the buy shelf, where
// the same place holds another offer.
void UIMerchantRelicView::SendSold(int index) {
  if (const auto guests = MerchantExtension::Guests()) guests->RPC_MerchantRelicSold(index);
}

}  // namespace gearlock
