#include "game/mainmenu/merchant/UIMerchantUpgradeView.h"

#include "engine/object/Describe.h"
#include "engine/ui/Button.h"
#include "engine/ui/Label.h"
#include "engine/ui/Rectangle.h"
#include "game/core/events/GameEvent.h"
#include "game/core/input/SwipeTouchInputDetect.h"
#include "game/core/ui/AtlasPicker.h"
#include "game/data/definitions/ProjectileDatabase.h"
#include "game/data/registry/VariableGetter.h"
#include "game/gameplay/items/ItemColorView.h"
#include "game/gameplay/items/ItemResourceData.h"
#include "game/mainmenu/merchant/MerchantExtension.h"
#include "game/mainmenu/merchant/MerchantRelay.h"
#include "game/mainmenu/ui/DetailPanels.h"
#include "game/mainmenu/ui/MenuWidgets.h"
#include "game/presentation/widgets/UIStaticFunction.h"
#include "game/session/Role.h"

namespace gearlock {

DESCRIBE(UIMerchantUpgradeView) {
  FIELDS(_selectedImage, _nextImage, _upgradePriceText, _upgradeButton, _shownWithUpgrade, _noUpgradeText,
         _projectileDetailView, vfxUpgradeTemplate, _eventOnChange, _eventOnUpgrade, _swipeTouchInputDetect);
  REQUIRED(_selectedImage, _nextImage, _upgradePriceText, _upgradeButton, _noUpgradeText, _projectileDetailView);
  OPERATIONS(AnimRight, AnimLeft, ButtonBuyItemUprade);
}

static constexpr float kSlideWidth = 300, kSlideSeconds = 0.3f;

static std::string PriceText(int price) { return price == 0 ? TextOf("merchant-free") : std::to_string(price); }

void UIMerchantUpgradeView::OnWake() {
  if (_swipeTouchInputDetect)
    _swipeTouchInputDetect->RegisterSwipeAction({this, [this](float axis) { Move(axis > 0 ? 1 : -1); }});
}

void UIMerchantUpgradeView::Invalidate() {
  _currentSelected = 0;
  Show(Selected(), 0);
  BaseView::Invalidate();
}

void UIMerchantUpgradeView::OnUpdate() {
  MerchantServiceView::OnUpdate();
  if (const int step = MenuInput::Direction(InputButtons::UIHorizontal)) Move(step);
}

void UIMerchantUpgradeView::Move(int step) {
  if (!TakesInput() || _slide.IsActive() || !Model()) return;
  const int count = Model()->ItemOnSell.Count();
  if (count < 2 && !Role::IsHost()) {
    _slide =
        Tween::AnchoredPositionX(_selectedImage->Find<Rectangle>(), 0, kSlideSeconds);  // a held stick is refused once
    return UIStaticFunction::OnButtonNegative();
  }
  if (count == 0) return;
  _currentSelected = (_currentSelected + step + count) % count;
  Show(Selected(), step);
}

void UIMerchantUpgradeView::ButtonBuyItemUprade() {
  const MerchantUpradeData slot = Selected();
  if (!TakesInput() || _slide.IsActive() || !slot.UpradeInto()) return;
  const char* question = slot.Price == 0 ? "upgrade-confirmation-free" : "upgrade-confirmation";
  ConfirmPayment(slot.Price, {.Text = TextOf(question, slot.ProjectileData->GetName(), slot.Price),
                              .OnYes = {this, &Self::Upgrade}});
}

void UIMerchantUpgradeView::Upgrade() {
  Model()->Upgrade(_currentSelected);
  Show(Selected(), 0);
  RaiseIfSet(_eventOnUpgrade);
  ShowEffect(vfxUpgradeTemplate, *_selectedImage);
}

MerchantUpradeData UIMerchantUpgradeView::Selected() const {
  return Model() && !Model()->ItemOnSell.IsEmpty() ? Model()->ItemOnSell[_currentSelected] : MerchantUpradeData();
}

void UIMerchantUpgradeView::SetImageDataFromRPC(const std::string& projectileID, int price, int slide) {
  Show({VariableGetter::GetProjectileDatabase()->Get(projectileID), price}, Clamp(slide, -1, 1));
}

void UIMerchantUpgradeView::Show(const MerchantUpradeData& slot, int slide) {
  const Ref<ItemResourceData> projectile = slot.ProjectileData;
  if (slide != 0) Slide(slide);
  _selectedImage->SetActive(static_cast<bool>(projectile));
  if (projectile) {
    _selectedImage->ChangeSprite(projectile->TankSpriteName);
    _selectedImage->Find<ItemColorView>()->SetItemColor(projectile->GetColor());
  }
  _projectileDetailView->UpdateData(slot.UpradeInto());
  _upgradePriceText->SetText(PriceText(slot.Price));
  for (const Ref<SceneObject>& part : _shownWithUpgrade) part->SetActive(static_cast<bool>(slot.UpradeInto()));
  _noUpgradeText->SetActive(!slot.UpradeInto());
  _upgradeButton->SetInteractable(static_cast<bool>(slot.UpradeInto()));
  if (const Ref<MerchantRelay> guests = MerchantExtension::Guests())
    guests->RPC_SendMerchantUpgradeData(projectile ? projectile->GetID() : "", slot.Price, slide);
}

/// The second picture takes over what was in front, and leaves.
void UIMerchantUpgradeView::Slide(int direction) {
  const Ref<Rectangle> entering = _selectedImage->Find<Rectangle>(), leaving = _nextImage->Find<Rectangle>();
  _nextImage->ChangeSprite(_selectedImage->AssetName());
  _nextImage->Find<ItemColorView>()->SetItemColor(_selectedImage->Find<ItemColorView>()->ItemColor());
  Tween::AnchoredPositionX(leaving, -direction * kSlideWidth, kSlideSeconds).SetFrom(0);
  _slide = Tween::AnchoredPositionX(entering, 0, kSlideSeconds).SetFrom(direction * kSlideWidth);
  RaiseIfSet(_eventOnChange);
}

}  // namespace gearlock
