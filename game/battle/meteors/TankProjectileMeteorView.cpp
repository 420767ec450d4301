#include "game/battle/meteors/TankProjectileMeteorView.h"

#include "game/battle/flight/FlightEffects.h"
#include "game/core/ui/AtlasPicker.h"
#include "game/gameplay/items/ItemResourceInstanceData.h"

namespace gearlock {

DESCRIBE(TankProjectileMeteorView) {
  FIELDS(atlasPicker, explosionEffect);
  REQUIRED(atlasPicker, explosionEffect);
}

namespace {

constexpr float kAttackAngle = 20;  // degrees above the floor
constexpr float kMaxDistance = 150;

}  // namespace

Vector3 TankProjectileMeteorView::GetPosition(Vector3 target, float offset) {
  const float angle = kAttackAngle * DegreesToRadians;
  return target + Vector3(kMaxDistance * std::cos(angle), kMaxDistance * std::sin(angle), 0) * offset;
}

void TankProjectileMeteorView::Init(const ItemResourceInstanceData& data, Vector3 target) {
  atlasPicker->ChangeSprite(data.currentData->MidAirSpriteName);
  atlasPicker->GetObject().SetLocalEulerAngles({0, 0, kAttackAngle});
  targetPosition = target;
}

void TankProjectileMeteorView::Explode() {
  UpdatePosition(0);
  FlightEffects::ShowClientsAsAura(FlightEffects::Beside(explosionEffect, GetObject()));
  Clear();
}

void TankProjectileMeteorView::Clear() {
  OnMeteorDestroyed(this);
  Destroy(&GetObject());
}

}  // namespace gearlock
