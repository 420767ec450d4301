/*
 * Switches a thrown object's colliders and navigation obstacles off while it is held or flying,
 * and applies its impact when it lands. Waking wires the grab and flight callbacks; landing
 * restores collision, plays the effects, strikes the cell and, if so configured, destroys the
 * object.
 */
#include "game/gameplay/props/TankThrowableHazzard.h"

#include "engine/navigation/NavMeshObstacle.h"
#include "engine/physics/Physics.h"
#include "engine/tween/Tween.h"
#include "game/battle/effects/SpecialEffects.h"
#include "game/character/CharacterView.h"
#include "game/data/registry/GlobalConstant.h"
#include "game/enemy/EnemyBehaviour.h"
#include "game/gameplay/grab/AirborneComponent.h"
#include "game/gameplay/grab/GrabableComponent.h"
#include "game/tank/belts/BeltSystemManagerSetting.h"
#include "game/tank/belts/PipeAssembler.h"

namespace gearlock {

DESCRIBE(TankThrowableHazzard) {
  FIELDS(isDestroyOnLanding, isDamagePlayer, isDamangeEnemy, isTossConveyor);
  OPERATIONS(SetCollision);
}

Ref<GrabableComponent> TankThrowableHazzard::GetGrabable() const { return Find<GrabableComponent>(); }

// Both components are optional. Grabbing and taking off each switch collision off, so it is off
// whichever comes first; only landing switches it on here.
void TankThrowableHazzard::OnWake() {
  const Callback<void()> liftOff(this, [this] { SetCollision(false); });
  if (GetGrabable()) GetGrabable()->SetOnGrab(liftOff);
  if (const Ref<AirborneComponent> flight = Find<AirborneComponent>()) {
    flight->SetOnStartAirborne(liftOff);
    flight->SetOnLanding({this, &Self::Land});
  }
}

void TankThrowableHazzard::SetCollision(bool isColOn) {
  for (const Ref<Collider>& collider : GetObject().FindAllBelow<Collider>(true)) collider->SetEnabled(isColOn);
  for (const Ref<NavMeshObstacle>& obstacle : GetObject().FindAllBelow<NavMeshObstacle>(true))
    obstacle->SetEnabled(isColOn);
}

void TankThrowableHazzard::Land() {
  Tween::Scale(this, 1, 0.2f).SetFrom(Vector3(0.5f, 2.5f, 0.5f)).SetEase(Ease::OutExpo);
  SpecialEffects::Poof(Position(), 1);
  SpecialEffects::Pulse(Position(), 1.2f);
  SetCollision(true);
  ConveyorDamageOnLanding(Position());
  // Destruction comes last, since the steps before it still use this object's position.
  if (isDestroyOnLanding) Destroy(&GetObject());
}

// The box is 0.1 narrower than a cell so that it stays off the neighbours: a grid size of 1 gives
// a half width of 0.45. It reaches from the landing height to 1 above it.
void TankThrowableHazzard::ConveyorDamageOnLanding(Vector3 position) {
  const float half = (GlobalConstant::instance()->gridSize - 0.1f) / 2;
  bool hasHit = false;
  for (const Ref<Collider>& collider : Physics::OverlapBox(position + Vector3::Up() * 0.5f, {half, 0.5f, half})) {
    if (!collider) continue;
    if ((isDamangeEnemy && collider->Find<EnemyBehaviour>()) || (isDamagePlayer && collider->Find<CharacterView>()))
      hasHit |= collider->Find<IDamageable>()->TryGetDamaged(
                    BeltSystemManagerSetting::Instance()->conveyorDamageOnDrop) == DamageHitInfo::success;
    // The first belt found ends the search, so one landing knocks away one belt at most.
    if (const Ref<PipeAssembler> belt = collider->Find<PipeAssembler>(); belt && isTossConveyor) {
      belt->GetReflected();
      hasHit = true;
      break;
    }
  }
  if (hasHit) SpecialEffects::ConveyorDamage(position + Vector3::Up() * 0.1f, 1);
}

}  // namespace gearlock
