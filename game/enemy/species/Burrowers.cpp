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
  _main->SetFsmMethod("OnExitBurrowing", {this, [this] { UseBurrowedCollider(false); }});
  _main->SetFsmMethod("OnEnterVulnerable", {this, [this] { _main->StartStateCoroutine(VulnerableCoroutine()); }});
}

void EnemyDrillWormBehaviour::OnDisabled() {
  if (IsBeingDestroyed() || _main->GetObject().IsActiveInHierarchy()) return;
  burrowedSuperArmor->isArmorActive = false;
  _main->onStomp = nullptr;
}

Routine EnemyDrillWormBehaviour::DiggingAfterHit(float seconds) {
  _main->agent->ResetPath();
  _main->SetAnimatorBool("isResurfacing", false);
  _main->SetAnimatorBool("isStomped", false);
  _main->SetAnimatorBool("isBurrowed", true);
  burrowedSuperArmor->isArmorActive = true;
  co_await Seconds(seconds);
  _main->Transition("Burrow");
}

Routine EnemyDrillWormBehaviour::BurrowingAway() {
  UseBurrowedCollider(true);
  _main->onStomp = {this, [this](Ref<SceneObject>) { _main->Transition("Stomped"); }};
  _main->agent->SetSpeed(burrowSpeed);
  co_await _main->movement->RunTo(PickSurfacingPoint());

  _main->agent->SetSpeed(0);
  _main->SetAnimatorBool("isResurfacing", true);
  _main->SetAnimatorBool("isBurrowed", false);
  co_await Seconds(unburrowDuration);
  _main->onStomp = nullptr;
  burrowedSuperArmor->isArmorActive = false;
  _main->Transition("Emerge");
}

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
  _main->onStomp = nullptr;
  _main->agent->ResetPath();
  _main->agent->SetSpeed(0);
  _main->SetAnimatorBool("isStomped", true);
  _main->SetAnimatorBool("isBurrowed", false);
  co_await Seconds(forcedUnburrowDuration);
  burrowedSuperArmor->isArmorActive = false;
  co_await Seconds(staggerDuration);
  co_await DiggingAfterHit(burrowAfterStaggerDuration);
}

void EnemyDrillWormBehaviour::UseBurrowedCollider(bool isBurrowed) {
  burrowedCollider->SetEnabled(isBurrowed);
  defaultCollider->SetEnabled(!isBurrowed);
}

DESCRIBE(EnemyDiggerBehaviour) { OPERATIONS(ApplySuperArmor); }

void EnemyDiggerBehaviour::OnStart() {
  _main->damageCondition = {this, [this](Ref<IDamageSource>, int&) { return !_main->GetAnimatorBool("isBurrowed"); }};
}

DamageHitInfo EnemyDiggerBehaviour::TryGetDamaged(int, Ref<IDamageSource> attacker) {
  return attacker && attacker->GetGameObject()->Find<StompComponent>() ? DamageHitInfo::success
                                                                       : DamageHitInfo::ignored;
}

Ref<SceneObject> EnemyDiggerBehaviour::GetTransform() { return _main->GetTransform(); }

}  // namespace gearlock
