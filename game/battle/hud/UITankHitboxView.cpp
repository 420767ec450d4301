#include "game/battle/hud/UITankHitboxView.h"

#include "game/battle/flight/TankProjectileMidAirView.h"
#include "game/core/events/TypedEvents.h"
#include "game/gameplay/items/ItemResourceInstanceData.h"

namespace gearlock {

DESCRIBE(UITankHitboxView) {
  FIELDS(onGetHitEvent);
  REQUIRED(onGetHitEvent);
}

void UITankHitboxView::OnGetHit(Shared<ItemResourceInstanceData> data) { onGetHitEvent->Raise(data); }

void UITankHitboxView::OnGetHit(Ref<TankProjectileMidAirView> midAir) { OnGetHit(midAir->data); }

}  // namespace gearlock
