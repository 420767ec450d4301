/*
 * Shows one card's model and turns a press into the action that the controller has set. Init
 * resets the flags and binds the model, and Invalidate copies its texts, picture and colours to
 * the widgets. Clicks on the button and the controller's own key handling both end in OnConfirmed.
 * The focus is not stored here but asked of the button.
 */
#include "game/rewards/drafting/DraftingView.h"

#include "engine/animation/Animator.h"
#include "engine/object/Describe.h"
#include "engine/ui/Button.h"
#include "engine/ui/EventSystem.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "game/core/ui/AtlasPicker.h"
#include "game/presentation/widgets/UIStaticFunction.h"

namespace gearlock {

DESCRIBE(DraftingView) {
  FIELDS(_button, _imagePicker, _textName, _textDescription, _borderRarityColor, _pickedFlag, _unselectedFlag,
         _colorChangedBasedOnRarityImages);
  // The border, the flags and the tinted images are optional, so the code checks them or loops
  // over a possibly empty list.
  REQUIRED(_button, _imagePicker, _textName, _textDescription);
  OPERATIONS(OnConfirmed);
}

void DraftingView::PostAwake() { _button->onClick += {this, &Self::OnConfirmed}; }

void DraftingView::Init(Shared<DraftingItemModel> model) {
  SetPicked(false);
  SetUnselectable(false);
  Interactible = true;
  Bind(model);
}

void DraftingView::Invalidate() {
  const Shared<DraftingItemModel> offer = Model();
  if (!offer || offer->ImageID().empty()) return Deactivate();
  _textName->SetText(offer->Name());
  _textDescription->SetText(offer->Description());
  _imagePicker->ChangeSprite(offer->ImageID());
  if (_borderRarityColor) _borderRarityColor->SetColor(offer->DraftColor());
  for (const Ref<Image>& image : _colorChangedBasedOnRarityImages) image->SetColor(offer->DraftColor());
  ShowTier();
  BaseView::Invalidate();
}

// Also runs when the card is enabled, which may come before a model is bound, hence the check for
// one.
void DraftingView::ShowTier() {
  if (const Ref<Animator> animator = Find<Animator>(); animator && Model())
    animator->SetInteger("Tier", Model()->Tier());
}

void DraftingView::Deactivate() {
  // Otherwise the focus would stay on a card that is no longer shown.
  if (IsSelected()) EventSystem::ClearFocus();
  BaseView::Deactivate();
}

void DraftingView::OnConfirmed() {
  // A card that is only looked at stays silent, while an unselectable one answers with the
  // negative response.
  if (!_pressedAction) return;
  if (_isUnselectable) return UIStaticFunction::OnButtonNegative();
  UIStaticFunction::OnButtonConfirm();
  Select();  // first, since the action may hand the selection to the question
  _pressedAction();
}

void DraftingView::Select() { EventSystem::Focus(&_button->GetObject()); }
bool DraftingView::IsSelected() const { return _button->IsSelected(); }

void DraftingView::OnPointerEnter(const PointerEvent&) {
  if (_pressedAction && _button->IsInteractable() && !IsSelected()) Select();
}

void DraftingView::SetPicked(bool isPicked) {
  _isPicked = isPicked;
  if (_pickedFlag) _pickedFlag->SetActive(isPicked);
}

void DraftingView::SetUnselectable(bool isUnselectable) {
  _isUnselectable = isUnselectable;
  if (_unselectedFlag) _unselectedFlag->SetActive(isUnselectable);
}

void DraftingView::AnimateTake() {
  if (const Ref<Animator> animator = Find<Animator>()) animator->SetTrigger("Take");
}

std::string DraftingView::ItemName() const { return _textName->GetText(); }

}  // namespace gearlock
