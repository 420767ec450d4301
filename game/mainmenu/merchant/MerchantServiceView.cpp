#include "game/mainmenu/merchant/MerchantServiceView.h"

#include "engine/object/Describe.h"
#include "engine/render/RenderSystem.h"
#include "engine/ui/EventSystem.h"
#include "engine/ui/Rectangle.h"
#include "engine/ui/Selectable.h"
#include "game/core/events/GameEvent.h"
#include "game/data/definitions/MoneyRegulator.h"
#include "game/mainmenu/merchant/MerchantExtension.h"
#include "game/mainmenu/merchant/MerchantRelay.h"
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
  FollowChoice();
  if (TakePress(InputButtons::UICancel)) ButtonBack();
}

void MerchantServiceView::ButtonBack() {
  if (!TakesInput()) return;
  DeactivateInteractable();
  UIStaticFunction::OnButtonNegative();
  _onBack();
}

void MerchantServiceView::LookAt(int index) {
  if (const Ref<Selectable> item = ItemAt(index)) item->Select();
}

void MerchantServiceView::ShowGuests(int index) {
  if (const auto guests = MerchantExtension::Guests()) guests->RPC_MerchantLookAt(index);
}

void MerchantServiceView::ConfirmPayment(int price, YesNoQuestion question) {
  if (MoneyRegulator().Current() < price) {
    UIStaticFunction::OnButtonRefused(_eventOnButtonPressFailed);
    return Tell(TextOf("buy-notenough"));
  }
  RaiseIfSet(_eventOnButtonPressSucess);
  const bool isDear = 2 * price > MoneyRegulator().Current();
  const bool isClear = IsChosen() && !isDear && !question.IsLoss;
  _chosenAt.reset();  // a press too many must not pay twice
  isClear ? question.OnYes() : Ask(std::move(question));
}

void MerchantServiceView::FollowChoice() {
  const Ref<SceneObject> selected = TakesInput() ? EventSystem::Current()->Selected() : nullptr;
  const Ref<SceneObject> before = std::exchange(_inFront, selected);
  if (!selected || !before)
    _chosenAt.reset();
  else if (selected != before)
    NoteChoice();
}

void MerchantServiceView::NoteChoice() {
  _chosenAt = Time::Now();
  _chooser.Remember();
}

/// A finger comes to an item and presses it at once, perhaps only to look.
bool MerchantServiceView::IsChosen() const {
  constexpr float kToLook = 0.3f;
  return _chosenAt && Time::Now() >= *_chosenAt + kToLook && !_chooser.IsFriendsPress();
}

void MerchantServiceView::ShowEffect(const Ref<SceneObject>& effect, const Component& picture) {
  const Rectangle& area = *picture.Find<Rectangle>();
  const Vector2 point = area.LocalToScreen(area.LocalRect().Center()), screen = RenderSystem::Current().ScreenSize();
  if (const Ref<SceneObject> shown = VFXOverlay::SpawnEffect(effect, {point.x / screen.x, point.y / screen.y}))
    Destroy(shown, 1);
}

}  // namespace gearlock
