/*
 * Shows the offers of one research category as cards and takes the player through buying one. Open
 * drops the old cards and starts a routine that adds the new ones, each bound to its item. A click
 * leads through the price check and the confirmation to ShowBuyComplete, which switches the
 * controls off. BuyFinish switches them on again, after a message for engine parts or after the
 * unlock animation for everything else.
 */
#include "game/mainmenu/research/ResearchItemListView.h"

#include "engine/object/Describe.h"
#include "engine/ui/Button.h"
#include "engine/ui/Label.h"
#include "engine/ui/Scroller.h"
#include "engine/ui/UiEvents.h"
#include "game/core/events/GameEvent.h"
#include "game/core/ui/AtlasPicker.h"
#include "game/data/definitions/MoneyRegulator.h"
#include "game/data/registry/ResearchExtension.h"
#include "game/mainmenu/ui/DetailPanels.h"
#include "game/mainmenu/ui/MenuWidgets.h"
#include "game/presentation/widgets/UIStaticFunction.h"

namespace gearlock {

DESCRIBE(ResearchItemView) {
  FIELDS(_button, _nameText, _descriptionText, _priceText, _reshuffleInfo, _itemAtlas, _buyerAtlas, _seenGameobject,
         _priceParent, _boughtGameobject, _stats);
  REQUIRED(_button, _nameText, _descriptionText, _priceText, _reshuffleInfo, _itemAtlas, _buyerAtlas, _seenGameobject,
           _priceParent, _boughtGameobject);
}
DESCRIBE(ResearchItemListView) {
  FIELDS(_listContentTransform, _scrollRect, _researchListOpenedTrigger);
  REQUIRED(_listContentTransform, _scrollRect);
  OPERATIONS(OnUnlockAnimationDone);
}

void ResearchItemView::PostAwake() {
  OnFocus(_button, {this, &Self::OnSelect});
  // The offer is marked as seen when the focus arrives, but its marker is hidden only when the
  // focus leaves, so the player can still notice it.
  _button->Find<ControlEvents>()->onDeselect += {this, [this] { _seenGameobject->SetActive(false); }};
}

void ResearchItemView::OnSelect() {
  if (Model()) Model()->SetSeen();
}

void ResearchItemView::Invalidate() {
  const Shared<ResearchItemModel> item = Model();
  if (!item) return;
  _nameText->SetText(item->GetName());
  _descriptionText->SetText(item->GetDescription());
  _itemAtlas->ChangeSprite(item->GetIconID());
  _priceText->SetNumber(item->Price());
  _priceParent->SetActive(!item->Unlocked());
  _boughtGameobject->SetActive(item->Unlocked());
  _seenGameobject->SetActive(!item->Seen());
  const std::string buyer = item->GetBuyerImageID();
  _buyerAtlas->SetActive(!buyer.empty());
  _buyerAtlas->ChangeSprite(buyer);
  _reshuffleInfo->SetActive(!item->Unlocked());
  // A timer of 1 still shows the remaining count; 0 shows the last-chance text. Bought items hide
  // this line altogether.
  _reshuffleInfo->SetText(
      TextOf(item->Timer() < 1 ? "research-reshuffle-lastChance" : "research-reshuffle-remainingInfo", item->Timer()));
  // Needs both a projectile and a card that has the stats panel; other cards leave it out.
  if (const auto projectile = item.As<ResearchProjectileModel>(); projectile && _stats) _stats->Show(projectile->Data);
}

void ResearchItemListView::Open(const List<Shared<ResearchItemModel>>& items) {
  DropCopies(_itemList);
  Activate();
  // A routine still adding cards for the previous category would mix them into the new list.
  _adding.Stop();
  _adding = StartRoutine(AddCards(items));
  SetActiveControl(true);
  _scrollRect->SetVerticalPosition(1);
  SelectFirstItem();
  RaiseIfSet(_researchListOpenedTrigger);
}

/// The first at once, then one a frame: they come below the edge of the list.
Routine ResearchItemListView::AddCards(List<Shared<ResearchItemModel>> items) {
  // With 5 items, the first two cards don't wait and the other three follow over the next three
  // frames. The list is taken by value because the routine outlives the call to Open.
  constexpr int kAtOnce = 2;
  for (int i = 0; i < items.Count(); ++i) {
    if (i >= kAtOnce) co_await NextFrame();
    const auto card =
        _itemList.Add(Copy(items[i]->GetPrefab(), {.parent = _listContentTransform})->Find<ResearchItemView>());
    card->Bind(items[i]);
    card->GetButton()->onClick += {this, [this, card] { OnClick(card); }};
  }
}

void ResearchItemListView::Refresh() {
  for (const Ref<ResearchItemView>& card : _itemList) card->Invalidate();
}

void ResearchItemListView::OnClick(Ref<ResearchItemView> card) {
  const Shared<ResearchItemModel> item = card->Model();
  if (item->Unlocked()) return UIStaticFunction::OnButtonNegative();
  // A price equal to the stocked money is still affordable.
  if (item->Price() > MoneyRegulator().GetStockedMoney()) {
    UIStaticFunction::OnButtonNegative();
    return Tell(TextOf("buy-notenough"));
  }
  // Holds the item rather than the card, and money is spent only after a yes.
  const auto buy = [this, item] {
    item->Buy();
    ShowBuyComplete(*item);
  };
  UIStaticFunction::OnButtonConfirm();
  Ask({.Text = TextOf("research-confirmation", item->GetName(), item->Price()), .OnYes = {this, buy}});
}

void ResearchItemListView::ShowBuyComplete(const ResearchItemModel& item) {
  SetActiveControl(false);
  Refresh();  // the others have become dearer
  // Everything but engine parts waits for OnUnlockAnimationDone. Until that is called, the
  // controls stay off.
  _waitsForUnlockAnimation = item.Category() != ResearchCategory::EnginePart;
  if (!_waitsForUnlockAnimation) Tell(item.AfterBuyText(), {this, &Self::BuyFinish});
}

void ResearchItemListView::OnUnlockAnimationDone() {
  // Reading the flag also clears it, so a repeated call, or one with no purchase waiting, does
  // nothing.
  if (std::exchange(_waitsForUnlockAnimation, false)) BuyFinish();
}

void ResearchItemListView::BuyFinish() {
  SetActiveControl(true);
  SelectLastButton();
  ResearchExtension::GetBuyNotificationClosedEvent()->Raise();
}

}  // namespace gearlock
