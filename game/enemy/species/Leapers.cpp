#include "game/enemy/species/Leapers.h"

#include "engine/navigation/NavMeshAgent.h"
#include "engine/physics/Physics.h"
#include "engine/render/Camera.h"
#include "engine/render/SpriteRenderer.h"
#include "game/battle/effects/SpecialEffects.h"
#include "game/character/CharacterView.h"
#include "game/character/combat/SuperArmor.h"
#include "game/core/util/GlobalFunction.h"
#include "game/enemy/EnemyBehaviour.h"
#include "game/enemy/attacks/EnemyDamagingTrigger.h"
#include "game/enemy/movement/EnemyLeapBehaviour.h"
#include "game/gameplay/damage/PortableDamagingBody.h"
#include "game/gameplay/damage/StompComponent.h"
#include "game/gameplay/grid/ItemGridPositionManager.h"

namespace gearlock {

DESCRIBE(EnemyLeapStompBehaviour) {
  FIELDS(higherTargetThreshold, lowerTargetThreshold, attackAnticipation, postAttackDelay, stomper, damager);
  REQUIRED(damager);
}

void EnemyLeapStompBehaviour::OnStart() {
  if (stomper) FindAbove<EnemyLeapBehaviour>()->SetOnFalling({this, [this] { stomper->SetActive(true); }});
  _main->extraRangeCondition = {this, &Self::IsChasingOnOwnLevel};
}

bool EnemyLeapStompBehaviour::IsChasingOnOwnLevel() const {
  if (!_main->IsInState("Chasing") || !_main->GetTarget()) return false;
  const float above = _main->Position().y - _main->GetTarget()->Position().y;
  return above > 0 ? above < lowerTargetThreshold : -above < higherTargetThreshold;
}

Routine EnemyLeapStompBehaviour::Attack(Ref<CharacterView> target, Ref<EnemyBehaviour> attacker) {
  co_await Seconds(attackAnticipation);
  if (!target) co_return;
  const Vector3 landing = target->Position();
  Activity leap(*this);
  leap.Switch(damager, &PortableDamagingBody::SetActive, true);
  leap.AtEnd({this, &Self::StowStomper});
  co_await FindAbove<EnemyLeapBehaviour>()->LeapTo(landing, attacker);
  SpecialEffects::ShowAll(&SpecialEffects::GroundCrack, landing, 2);
  leap.End();
  co_await Seconds(postAttackDelay);
}

void EnemyLeapStompBehaviour::StowStomper() {
  if (!stomper) return;
  stomper->SetActive(false);
  stomper->ResetHitColliders();
}

DESCRIBE(EnemySpikyJumperBehaviour) {
  FIELDS(harmfulDuration, dormantDuration, damage, knockback, reflectedAttackerKnockback, spike, spikeImage);
  REQUIRED(spike, spikeImage);
}

void EnemySpikyJumperBehaviour::OnStart() {
  spike->SetDamage(damage);
  spike->onHitEffect = {this, [this](Collider& victim) {
                          GlobalFunction::ApplyKnockback(victim.Find<IDamageable>(), &GetObject(), knockback);
                        }};
}

Routine EnemySpikyJumperBehaviour::Attack(Ref<CharacterView> target, Ref<EnemyBehaviour> attacker) {
  if (!target) co_return;
  Activity attack(*this);
  ApplySuperArmor(attack);
  co_await FindAbove<EnemyLeapBehaviour>()->LeapTo(target->Position(), attacker);
  Tint(attack, Color::Red());
  attack.Switch(spike, &EnemyDamagingTrigger::SetActive, true);
  attack.Switch(spikeImage, &SpriteRenderer::SetActive, true);
  co_await Seconds(harmfulDuration);
  attack.End();
  co_await Seconds(dormantDuration);
}

void EnemySpikyJumperBehaviour::ApplySuperArmor(Activity& attack) {
  PutOnArmor(attack).attackerKnockback = reflectedAttackerKnockback;
}

DESCRIBE(EnemyShieldChargeBehaviour) {
  FIELDS(damage, knockback, shield);
  REQUIRED(shield);
}

void EnemyShieldChargeBehaviour::OnStart() {
  _main->damageCondition = {this, &Self::GetsPastShield};
  shield->SetDamage(damage);
  shield->onHitEffect = {this, [this](Collider& victim) {
                           GlobalFunction::ApplyKnockback(victim.Find<IDamageable>(), &GetObject(),
                                                          shield->GetObject().Forward(), knockback, 0);
                         }};
}

bool EnemyShieldChargeBehaviour::GetsPastShield(Ref<IDamageSource> attacker, int&) const {
  if (!attacker) return true;
  const Vector3 heart = _main->EnemyCollider()->GetBounds().center, way = attacker->GetGameObject()->Position() - heart;
  return !Physics::RayCastAll(heart, way, way.Length()).Any([this](const CastHit& hit) {
    return hit.collider == shield->Find<Collider>();
  });
}

Routine EnemyShieldChargeBehaviour::Attack(Ref<CharacterView>, Ref<EnemyBehaviour> attacker) {
  constexpr float kMarch = 30;
  const Vector3 edge = RightEdge();
  co_await FindAbove<EnemyLeapBehaviour>()->LeapTo(edge, attacker);

  const int healthOnStart = attacker->health->GetHealth();
  attacker->InState().Switch(shield, &EnemyDamagingTrigger::SetActive, true);
  const NavMeshHit end = NavMesh::SamplePosition(edge + Vector3::Left() * kMarch, kMarch);
  attacker->movement->SetDestination(end.position);
  const Routine march = attacker->StartRoutine(attacker->movement->Arrival());
  attacker->AddStateCoroutine(march);
  while (march.IsRunning() && attacker->health->GetHealth() >= healthOnStart) co_await NextFrame();
  OnAdvanceEnd();
  attacker->Transition("Stop");
}

/// The floor at the screen's right edge. When the screen shows more than the floor, that is the end of the own row.
Vector3 EnemyShieldChargeBehaviour::RightEdge() const {
  using Grid = ItemGridPositionManager;
  Vector3 edge =
      Grid::GetWorldPositionByGrid(Grid::ClampPositionToInsideGrid({1000, Grid::GetIntGridPositionAt(Position()).y}));
  if (const Ref<Camera> camera = Camera::Main()) {
    const Ray ray = camera->ViewportPointToRay({1, 0.5f, 0});
    if (const CastHit ground =
            Physics::RayCast(ray.origin, ray.direction, Physics::kAnyLength, LayerMask::Of({"Ground"})))
      edge = ground.point;
  }
  const NavMeshHit onMesh = NavMesh::SamplePosition(edge, 10);
  return onMesh ? onMesh.position : Position();
}

void EnemyShieldChargeBehaviour::OnAdvanceEnd() { shield->SetActive(false); }

}  // namespace gearlock
