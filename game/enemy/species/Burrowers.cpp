/*
 * Drives two burrowing enemies. The drill worm hangs its routines on three states of its enemy: it
 * digs in armoured, runs below ground to a random point and surfaces with "Emerge". A stomp on the
 * way sends "Stomped" instead, and VulnerableCoroutine leaves it open before DiggingAfterHit leads
 * back to "Burrow". The digger sets a damage condition on its enemy and answers hits on its own
 * component separately.
 */
#include "game/enemy/species/Burrowers.h"

#include "engine/navigation/NavMeshAgent.h"
#include "engine/physics/Collider.h"
#include "game/character/combat/SuperArmor.h"
#include "game/enemy/EnemyBehaviour.h"
#include "game/gameplay/damage/StompComponent.h"

namespace gearlock {

DESCRIBE(EnemyDrillWormBehaviour) {
  FIELDS(burrowedSuperArmor, burrowAreaRadius, burrowSpeed, burrowOnAttackDuration, unburrowDuration,
         forcedUnburrowDuration, staggerDuration, burrowAfterStaggerDuration, defaultCollider, burrowedCollider);
  REQUIRED(burrowedSuperArmor, defaultCollider, burrowedCollider);
}

void EnemyDrillWormBehaviour::OnStart() {
  _main->SetFsmMethod("OnEnterStaggerDigging",
                      {this, [this] { _main->StartStateCoroutine(DiggingAfterHit(burrowOnAttackDuration)); }});
  _main->SetFsmMethod("OnEnterBurrowing", {this, [this] { _main->StartStateCoroutine(BurrowingAway()); }});
  _main->SetFsmMethod("OnEnterVulnerable", {this, [this] { _main->StartStateCoroutine(VulnerableCoroutine()); }});
}

Routine EnemyDrillWormBehaviour::DiggingAfterHit(float seconds) {
  _main->agent->ResetPath();
  _main->Pose("isBurrowed");
  _main->InState().Set(burrowedSuperArmor.Get(), &SuperArmor::isArmorActive, true);
  co_await Seconds(seconds);
  _main->Transition("Burrow");
}

Routine EnemyDrillWormBehaviour::BurrowingAway() {
  Activity& below = _main->InState();
  below.Set(burrowedSuperArmor.Get(), &SuperArmor::isArmorActive, true);
  below.Switch(defaultCollider, &Collider::SetEnabled, false);
  below.Switch(burrowedCollider, &Collider::SetEnabled, true);
  below.Set(_main.Get(), &EnemyBehaviour::onStomp, {this, [this](Ref<SceneObject>) { _main->Transition("Stomped"); }});
  _main->Pose("isBurrowed");
  Hurry(below, burrowSpeed);
  co_await _main->movement->RunTo(PickSurfacingPoint());

  _main->SetAnimatorBool("isBurrowed", false);
  _main->Pose("isResurfacing");
  co_await Seconds(unburrowDuration);
  _main->Transition("Emerge");
}

// Tries up to five random points in a disc around the worm and takes the first with walkable mesh
// within 1. With a radius of 4, an offset of (0.5, -0.25) means 2 along x and -1 along z. After
// five misses the last point is returned as it is.
Vector3 EnemyDrillWormBehaviour::PickSurfacingPoint() const {
  Vector3 point;
  for (int attempt = 0; attempt < 5; ++attempt) {
    const Vector2 offset = Random::Current().InUnitDisc() * burrowAreaRadius;
    point = _main->Position() + Vector3(offset.x, 0, offset.y);
    if (const NavMeshHit onMesh = NavMesh::SamplePosition(point, 1)) return onMesh.position;
  }
  return point;
}

Routine EnemyDrillWormBehaviour::VulnerableCoroutine() {
  _main->agent->ResetPath();
  _main->Pose("isStomped");
  // An activity of its own, so that the armour can end before the state does. With durations of 1,
  // 3 and 0.5, the worm is armoured for the first second, open until 4 and armoured again by
  // DiggingAfterHit until it goes to "Burrow" at 4.5.
  Activity comingOut(*this);
  comingOut.Set(burrowedSuperArmor.Get(), &SuperArmor::isArmorActive, true);
  co_await Seconds(forcedUnburrowDuration);
  comingOut.End();
  co_await Seconds(staggerDuration);
  _main->SetAnimatorBool("isStomped", false);
  co_await DiggingAfterHit(burrowAfterStaggerDuration);
}

DESCRIBE(EnemyDiggerBehaviour) { OPERATIONS(ApplySuperArmor); }

void EnemyDiggerBehaviour::OnStart() {
  _main->damageCondition = {this, [this](Ref<IDamageSource>, int&) { return !_main->GetAnimatorBool("isBurrowed"); }};
}

void EnemyDiggerBehaviour::ApplySuperArmor() { PutOnArmor(_main->InState()); }

DamageHitInfo EnemyDiggerBehaviour::TryGetDamaged(int, Ref<IDamageSource> attacker) {
  // The damage is not applied: success just tells the caller that the stomp landed. A hit without
  // an attacker is ignored, as is one whose object has no StompComponent.
  return attacker && attacker->GetGameObject()->Find<StompComponent>() ? DamageHitInfo::success
                                                                       : DamageHitInfo::ignored;
}

Ref<SceneObject> EnemyDiggerBehaviour::GetTransform() { return _main->GetTransform(); }

}  // namespace gearlock
