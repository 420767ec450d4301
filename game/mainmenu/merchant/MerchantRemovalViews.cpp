/*
 * Shows the crew's projectiles or curses as a grid and lets the host pay to get rid of one.
 * Invalidate reads the current list, matches the cells to it and wires each: focus fills the
 * detail panel, and a click asks through ConfirmPayment, so that the model acts only after a yes.
 * The discard grid is also sent to guests cell by cell, and they rebuild it in
 * GetGeneratedItemData; the curse grid isn't sent.
 */
#include "game/mainmenu/merchant/MerchantRemovalViews.h"

#include "engine/object/Describe.h"
#include "engine/ui/Button.h"
#include "engine/ui/EventSystem.h"
#include "engine/ui/Label.h"
#include "game/core/ui/AtlasPicker.h"
#include "game/data/registry/ItemResDataBankVar.h"
#include "game/data/registry/VariableGetter.h"
#include "game/gameplay/items/ItemColorView.h"
#include "game/gameplay/items/ItemResourceData.h"
#include "game/mainmenu/merchant/MerchantExtension.h"
#include "game/mainmenu/merchant/MerchantRelay.h"
#include "game/mainmenu/ui/DetailPanels.h"
#include "game/mainmenu/ui/MenuWidgets.h"
#include "game/modifier/ModifierData.h"
#include "game/modifier/VariableModifiers.h"
#include "game/session/Role.h"

namespace gearlock {

DESCRIBE(MerchantRemovalItemView) {
  FIELDS(_atlas, _outline, _button);
  REQUIRED(_atlas, _outline, _button);
}
DESCRIBE(MerchantRemovalView) {
  FIELDS(_templateItem, _emptyText, _priceText, _projectileDetailView);
  REQUIRED(_templateItem, _emptyText, _priceText, _projectileDetailView);
}
DESCRIBE(UIMerchantDiscardView) {}
DESCRIBE(UIMerchantRemoveCurseView) {}

// The lambdas read OnClick and OnSelect when the event comes, not now. The grid can therefore
// assign them after the cell is made, and replace them at each refresh without touching the
// button.
void MerchantRemovalItemView::OnWake() {
  _button->onClick += {this, [this] { OnClick(); }};
  OnFocus(_button, {this, [this] { OnSelect(); }});
}

void MerchantRemovalItemView::SetupItem(const std::string& spriteName, Color color, bool isInteractable) {
  _atlas->ChangeSprite(spriteName);
  _outline->SetItemColor(color);
  _button->SetInteractable(isInteractable);
}

void UIMerchantDiscardView::Invalidate() {
  if (!Model()) return;
  _priceText->SetNumber(Model()->Price);
  _projectileDetailView->Deactivate();
  // A guest has a model as well, so it shows the price, but its cells come from the host's calls
  // and not from a bank of its own.
  if (Role::IsClient()) return;

  const List<Ref<ItemResourceData>>& bank = VariableGetter::GetCurrentCurrentProjectileBank()->Value();
  // Decides for the whole grid, not for one cell. With a minimum of 5, a bank of 5 shows the empty
  // text along with five locked cells; with 6 the text is off and all six can be clicked.
  const bool canDiscard = Model()->CanDiscard();
  const Ref<MerchantRelay> guests = MerchantExtension::Guests();
  _emptyText->SetActive(!canDiscard);
  ShowCopies(_generatedItem, _templateItem, bank.Count());
  // Must go out before the cells, because it empties the guests' grid while the later calls add to
  // it. It also brings the empty text up to date when the bank has nothing to send.
  if (guests) guests->RPC_SendDiscardItemData("", Color::Clear(), !canDiscard, true);
  for (int i = 0; i < bank.Count(); ++i) {
    const Ref<ItemResourceData> projectile = bank[i];
    // The index and the projectile are captured together and belong together only until the bank
    // changes: a discard moves the later ones up a place. Invalidate wires all cells again for
    // that reason.
    const auto showDetail = [this, i, projectile] {
      _projectileDetailView->UpdateData(projectile);
      _projectileDetailView->SetPosition(_generatedItem[i]->Position());
    };
    _generatedItem[i]->SetupItem(projectile->TankSpriteName, projectile->GetColor(), canDiscard);
    _generatedItem[i]->OnSelect = {this, showDetail};
    _generatedItem[i]->OnClick = {this, [this, projectile] { CheckItemDiscard(projectile); }};
    if (guests) guests->RPC_SendDiscardItemData(projectile->TankSpriteName, projectile->GetColor(), !canDiscard, false);
  }
  BaseView::Invalidate();
}

void UIMerchantDiscardView::CheckItemDiscard(Ref<ItemResourceData> projectile) {
  // Nothing in this class listens to the bank, so the grid has to be redrawn here. That also sends
  // the guests the new one.
  const auto discard = [this, projectile] {
    EventSystem::ClearFocus();
    Model()->Discard(projectile);
    Invalidate();
  };
  _projectileDetailView->Deactivate();
  ConfirmPayment(Model()->Price, {.Text = TextOf("discard-confirmation", projectile->GetName(), Model()->Price),
                                  .OnYes = {this, discard}});
}

// With isClear the sprite and colour are ignored. Otherwise one cell is added at the end, so 3
// cells become 4 and the fourth is set up. It is locked, as a guest only watches.
void UIMerchantDiscardView::GetGeneratedItemData(const std::string& spriteName, Color color, bool emptyText,
                                                 bool isClear) {
  _emptyText->SetActive(emptyText);
  if (isClear) return DropCopies(_generatedItem);
  ShowCopies(_generatedItem, _templateItem, _generatedItem.Count() + 1);
  _generatedItem.Last()->SetupItem(spriteName, color, false);
}

// Redraws when a modifier is reported gone, not when the payment is made. This is why lifting a
// curse, unlike discarding, doesn't call Invalidate itself.
void UIMerchantRemoveCurseView::OnEnabled() {
  MerchantServiceView::OnEnabled();
  WhileEnabled(VariableGetter::GetAllyActiveModifier()->OnValueRemoved, {this, &Self::OnCurseGone});
}

void UIMerchantRemoveCurseView::Invalidate() {
  if (!Model()) return;
  const List<Ref<ModifierData>> curses = UIMerchantRemoveCurseModel::BadModifiers();
  _priceText->SetNumber(Model()->Price);
  _projectileDetailView->Deactivate();
  _emptyText->SetActive(curses.IsEmpty());
  ShowCopies(_generatedItem, _templateItem, curses.Count());
  for (int i = 0; i < curses.Count(); ++i) {
    const Ref<ModifierData> curse = curses[i];
    const auto showDetail = [this, i, curse] {
      _projectileDetailView->UpdateData(curse->ModifierName(), curse->ModifierDescription(), curse->iconName);
      _projectileDetailView->SetPosition(_generatedItem[i]->Position());
    };
    // A curse has no outline colour and can be clicked whatever the count, since there is no
    // minimum to keep as there is for projectiles.
    _generatedItem[i]->SetupItem(curse->iconName, Color::Clear(), true);
    _generatedItem[i]->OnSelect = {this, showDetail};
    _generatedItem[i]->OnClick = {this, [this, curse] { CheckItemRemoveCurse(curse); }};
  }
  BaseView::Invalidate();
}

void UIMerchantRemoveCurseView::CheckItemRemoveCurse(Ref<ModifierData> curse) {
  const auto lift = [this, curse] {
    EventSystem::ClearFocus();
    Model()->RemoveCurse(curse);
  };
  _projectileDetailView->Deactivate();
  ConfirmPayment(Model()->Price, {.Text = TextOf("removecurse-confirmation", curse->ModifierName(), Model()->Price),
                                  .OnYes = {this, lift}});
}

}  // namespace gearlock
