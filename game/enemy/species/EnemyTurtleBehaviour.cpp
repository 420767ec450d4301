#include "game/enemy/species/EnemyTurtleBehaviour.h"

#include "engine/navigation/NavMeshAgent.h"
#include "engine/physics/Collider.h"
#include "engine/render/SpriteRenderer.h"
#include "game/character/CharacterView.h"
#include "game/character/combat/SuperArmor.h"
#include "game/enemy/EnemyBehaviour.h"
#include "game/enemy/movement/TossableEnemyComponent.h"
#include "game/gameplay/damage/StompComponent.h"

namespace gearlock {

DESCRIBE(EnemyTurtleBehaviour) {
  FIELDS(flippingDuration, vulnerabilityDuration, damage, knockback, selfKnockback, tossableComp, armorVisual);
  REQUIRED(tossableComp, armorVisual);
}

namespace {

Vector3 Push(const Vector3& from, const Vector3& to, float strength) {
  return Vector3(to.x - from.x, 0, to.z - from.z).Normalized() * strength;
}

}  // namespace

void EnemyTurtleBehaviour::OnStart() {
  tossableComp->SetEnemyParameters(_main);
  tossableComp->SetOnLand({this, &Self::Flip});
  _main->damageCondition = {this, &Self::WatchForStomp};
  _main->SetFsmMethod("OnEnterFlipped", {this, [this] { _main->StartStateCoroutine(VulnerabilityCoroutine()); }});
  _shell = _main->GetObject().Add<SuperArmor>();
  _shell->isStaggerable = true;
  _shell->knockbackReduction = 0;
}

Routine EnemyTurtleBehaviour::Attack(Ref<CharacterView> target, Ref<EnemyBehaviour> attacker) {
  for (hasHitPlayer = false; !hasHitPlayer && target && !target->IsDead();) {
    attacker->movement->SetDestination(target->Position());
    co_await NextFrame();
  }
}

void EnemyTurtleBehaviour::OnTriggerEntered(Collider& other) {
  const Ref<IDamageable> victim = other.Find<IDamageable>();
  if (!victim || other.GetObject().Layer() != LayerByName("Player") || _main->health->GetHealth() < 1) return;
  if (victim->TryGetDamaged(damage, _main) != DamageHitInfo::success) return;
  victim->GetKnockbacked(Push(Position(), other.Position(), knockback));
  hasHitPlayer = true;
}

bool EnemyTurtleBehaviour::WatchForStomp(Ref<IDamageSource> attacker, int&) {
  if (!isVulnerable && attacker && attacker->GetGameObject()->Find<StompComponent>()) Flip();
  return true;
}

DamageHitInfo EnemyTurtleBehaviour::GetStomped(Ref<StompComponent> stomper) {
  Flip();
  _main->GetKnockbacked(Push(stomper->Position(), Position(), selfKnockback));
  return DamageHitInfo::success;
}

void EnemyTurtleBehaviour::Flip() {
  if (_main->health->GetHealth() > 0) _main->Transition("Flip");
}

Routine EnemyTurtleBehaviour::VulnerabilityCoroutine() {
  Activity& onBack = _main->InState();
  onBack.Set(this, &Self::isVulnerable, true);
  onBack.Switch(Find<Collider>(), &Collider::SetEnabled, false);
  onBack.Switch(armorVisual, &SpriteRenderer::SetActive, false);
  _main->agent->ResetPath();
  co_await Seconds(flippingDuration);

  onBack.Set(_shell.Get(), &SuperArmor::isArmorActive, false);
  Tint(onBack, {1, 235 / 255.0f, 4 / 255.0f, 1});
  for (float time = 0; time < vulnerabilityDuration; time += Time::Delta()) {
    if (_main->health->GetHealth() < 1) _main->Transition("Die");
    co_await NextFrame();
  }
  _main->Transition("Unflip");
}

}  // namespace gearlock
