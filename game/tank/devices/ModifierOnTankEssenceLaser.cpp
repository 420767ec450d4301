/*
 * Fires a beam along a fixed direction, draws it to the tank hitbox it meets, and lets it fade.
 * Each call casts anew, and just the host or an offline game passes a hit on to the hitbox.
 */
#include "game/tank/devices/ModifierOnTankEssenceLaser.h"

#include "engine/net/Describe.h"
#include "engine/physics/Physics2D.h"
#include "engine/render/LineRenderer.h"
#include "game/battle/hud/UITankHitboxView.h"
#include "game/core/events/GameEvent.h"
#include "game/gameplay/items/ItemResourceInstanceData.h"
#include "game/modifier/effects/ShotEffects.h"
#include "game/session/Role.h"

namespace gearlock {

namespace {

constexpr float kReach = 100;

}  // namespace

DESCRIBE(ModifierOnTankEssenceLaser) {
  FIELDS(laserAngle, shootTransform, line, laserColor, laserParticle, _onShot, laserItemResource);
  REQUIRED(shootTransform, line, laserParticle, laserItemResource);
  OPERATIONS(ShootLaser);
}

void ModifierOnTankEssenceLaser::ShootLaser(int damage) {
  RaiseIfSet(_onShot);
  const Vector3 from = shootTransform->Position();
  for (const CastHit2D& hit : Physics2D::RayCastAll({from.x, from.y}, laserAngle.Normalized(), kReach)) {
    const Ref<UITankHitboxView> hitbox = hit.collider->Find<UITankHitboxView>();
    // Colliders without a hitbox don't stop the beam; the first one that has a hitbox takes the
    // whole shot.
    if (!hitbox) continue;
    // The cast is flat and gives no depth, so the end takes the muzzle's z.
    line->SetPoints({from, {hit.point.x, hit.point.y, from.z}});
    if (Role::IsHostOrOffline()) {
      // A new one each time: what modifiers add to one hit must not stay for the next.
      const auto beam = Make<ItemResourceInstanceData>(laserItemResource);
      beam->AddDamageEffector(ShotEffector(static_cast<float>(damage), 1));
      hitbox->OnGetHit(beam);
    }
    break;
  }
  // An older fade left running would fight over the colour and switch the new beam off too early.
  _fade.Stop();
  _fade = StartRoutine(Fade());
}

Routine ModifierOnTankEssenceLaser::Fade() {
  line->SetActive(true);
  laserParticle->SetActive(true);
  // Alpha falls by 1 a second, so the beam shows for about one second.
  for (float alpha = 1; alpha > 0; alpha -= Time::Delta()) {
    line->SetColor(laserColor.WithAlpha(alpha));
    co_await NextFrame();
  }
  line->SetActive(false);
  laserParticle->SetActive(false);
}

}  // namespace gearlock
