#include "game/enemy/species/EnemyReactiveBatBehaviour.h"

#include "engine/navigation/NavMeshAgent.h"
#include "game/character/CharacterView.h"
#include "game/character/combat/SuperArmor.h"
#include "game/data/registry/CharacterSet.h"
#include "game/data/registry/VariableGetter.h"
#include "game/enemy/EnemyBehaviour.h"
#include "game/enemy/EnemyBehaviourManager.h"
#include "game/gameplay/damage/PortableDamagingBody.h"

namespace gearlock {

DESCRIBE(EnemyReactiveBatBehaviour) {
  FIELDS(speed, sensorDistance, attackAnticipation, postAttackFatigueDuration, damager);
  REQUIRED(damager);
}

namespace {
constexpr float kRestingDistance = 2.8f;  // within a punch
}

void EnemyReactiveBatBehaviour::OnStart() {
  if (const Ref<SuperArmor> own = _main->Find<SuperArmor>(); own && !own->isArmorActive) superArmor = own;
  for (const Ref<CharacterView>& hero : VariableGetter::GetActiveGameCharacterSet()->items)
    for (const char* hook : {"OnEnterAttackingAction", "OnEnterHelpingHandAction", "OnEnterHeavyAttackingAction",
                             "OnEnterSkillCastingAction"})
      if (hero) hero->SetFsmMethod(hook, {this, [this, hero] { OnDetectMethod(hero); }});
  _main->postAttackDelay = postAttackFatigueDuration;
  _main->SetFsmMethod("OnEnterRecovering", {_main.Get(), &EnemyBehaviour::ResetAllAggro});
}

void EnemyReactiveBatBehaviour::OnDetectMethod(Ref<CharacterView> character) {
  if (!IsActiveAndEnabled() || Distance(character->Position(), Position()) > sensorDistance) return;
  currentTarget = character;
  if (_main->Transition("Attack")) _main->currentTarget.SetTarget(character);
}

Routine EnemyReactiveBatBehaviour::Attack(Ref<CharacterView> target, Ref<EnemyBehaviour> attacker) {
  if (!target) target = currentTarget;
  attacker->agent->ResetPath();
  EnemyBehaviourManager::NotifyAggro(attacker);
  co_await Seconds(attackAnticipation);
  if (!target) co_return;

  {
    Activity dive(*this);
    dive.Switch(damager, &PortableDamagingBody::SetActive, true);
    if (superArmor) dive.Set(superArmor.Get(), &SuperArmor::isArmorActive, true);
    Hurry(dive, speed);
    const Routine flight = FlyTo(target->Position());
    while (flight.IsRunning()) {
      damager->presetDirection = attacker->direction;
      co_await NextFrame();
    }
  }
  if (target) {  // nobody sees a bat that hangs right over a hero
    const Vector3 aside = Position() - target->Position();
    const Vector2 way = aside.XZ().Length() > 0.1f ? aside.XZ().Normalized() : -attacker->direction;
    const Routine flight = FlyTo(target->Position() + Vector3(way.x, 0, way.y) * kRestingDistance);
    while (flight.IsRunning()) co_await NextFrame();
  }
  attacker->ResetAllAggro();
}

Routine EnemyReactiveBatBehaviour::FlyTo(const Vector3& place) {
  const Routine flight = _main->StartRoutine(_main->movement->RunTo(place));
  _main->AddStateCoroutine(flight);
  return flight;
}

}  // namespace gearlock
