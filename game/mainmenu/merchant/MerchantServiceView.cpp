/*
 * Gives the service screens their way back, their payment question and their effects. SetupEvent
 * stores the way back and locks the screen, which has to be unlocked before ButtonBack does
 * anything.
 */
#include "game/mainmenu/merchant/MerchantServiceView.h"

#include "engine/object/Describe.h"
#include "engine/render/RenderSystem.h"
#include "engine/ui/Rectangle.h"
#include "game/core/events/GameEvent.h"
#include "game/data/definitions/MoneyRegulator.h"
#include "game/mainmenu/ui/MenuWidgets.h"
#include "game/presentation/effects/VFXOverlay.h"
#include "game/presentation/widgets/UIStaticFunction.h"

namespace gearlock {

DESCRIBE(MerchantServiceView) {
  FIELDS(_eventOnButtonPressSucess, _eventOnButtonPressFailed);
  OPERATIONS(ButtonBack);
}

void MerchantServiceView::SetupEvent(Callback<void()> onBack) {
  _onBack = onBack;
  DeactivateInteractable();
}

void MerchantServiceView::OnUpdate() {
  if (TakePress(InputButtons::UICancel)) ButtonBack();
}

void MerchantServiceView::ButtonBack() {
  // Cancel is read on locked screens, too, so the check belongs here. Locking before _onBack keeps
  // a second press from going back twice.
  if (!TakesInput()) return;
  DeactivateInteractable();
  UIStaticFunction::OnButtonNegative();
  _onBack();
}

// Takes no money: what runs on yes has to pay. The exact sum is enough, so 50 against a price of
// 50 asks, while 49 only brings the message.
void MerchantServiceView::ConfirmPayment(int price, YesNoQuestion question) {
  if (MoneyRegulator().Current() < price) {
    RaiseIfSet(_eventOnButtonPressFailed);
    return Tell(TextOf("buy-notenough"));
  }
  RaiseIfSet(_eventOnButtonPressSucess);
  Ask(std::move(question));
}

void MerchantServiceView::ShowEffect(const Ref<SceneObject>& effect, const Component& picture) {
  const Rectangle& area = *picture.Find<Rectangle>();
  // The overlay takes the place as a share of the screen: a centre at (960, 270) on 1920 by 1080
  // becomes (0.5, 0.25).
  const Vector2 point = area.LocalToScreen(area.LocalRect().Center()), screen = RenderSystem::Current().ScreenSize();
  if (const Ref<SceneObject> shown = VFXOverlay::SpawnEffect(effect, {point.x / screen.x, point.y / screen.y}))
    Destroy(shown, 1);
}

}  // namespace gearlock
