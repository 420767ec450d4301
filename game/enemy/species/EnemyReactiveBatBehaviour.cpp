/*
 * Turns heroes' own actions into a trigger for a dive. Hooks set at the start call OnDetectMethod,
 * which remembers a hero within reach and asks the enemy for its attack state; Attack then waits,
 * switches on damage, armour and speed for the length of the state, and runs to where the hero is.
 */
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

void EnemyReactiveBatBehaviour::OnStart() {
  // Armour that is already active at the start is not taken over, so a dive leaves it as it is.
  if (const Ref<SuperArmor> own = _main->Find<SuperArmor>(); own && !own->isArmorActive) superArmor = own;
  // Covers the heroes who are in the set at this moment; one who joins later gets no hook from
  // here.
  for (const Ref<CharacterView>& hero : VariableGetter::GetActiveGameCharacterSet()->items)
    for (const char* hook : {"OnEnterAttackingAction", "OnEnterHelpingHandAction", "OnEnterHeavyAttackingAction",
                             "OnEnterSkillCastingAction"})
      if (hero) hero->SetFsmMethod(hook, {this, [this, hero] { OnDetectMethod(hero); }});
  _main->postAttackDelay = postAttackFatigueDuration;
  _main->SetFsmMethod("OnEnterRecovering", {_main.Get(), &EnemyBehaviour::ResetAllAggro});
}

void EnemyReactiveBatBehaviour::OnDetectMethod(Ref<CharacterView> character) {
  if (!IsActiveAndEnabled() || Distance(character->Position(), Position()) > sensorDistance) return;
  // Stored before the transition, because Attack falls back on it when it is given no target.
  currentTarget = character;
  if (_main->Transition("Attack")) _main->currentTarget.SetTarget(character);
}

Routine EnemyReactiveBatBehaviour::Attack(Ref<CharacterView> target, Ref<EnemyBehaviour> attacker) {
  if (!target) target = currentTarget;
  attacker->agent->ResetPath();
  EnemyBehaviourManager::NotifyAggro(attacker);
  co_await Seconds(attackAnticipation);
  // The hero may have gone during the wait. The position is read only after it, and once for the
  // whole dive: a hero who moves on afterwards is not followed.
  if (!target) co_return;

  Activity& attack = attacker->InState();
  attack.Switch(damager, &PortableDamagingBody::SetActive, true);
  if (superArmor) attack.Set(superArmor.Get(), &SuperArmor::isArmorActive, true);
  Hurry(attack, speed);
  const Routine dive = attacker->StartRoutine(attacker->movement->RunTo(target->Position()));
  // The dive is a routine of its own, so the state has to know of it to stop it together with the
  // attack.
  attacker->AddStateCoroutine(dive);
  while (dive.IsRunning()) {
    // Renewed each frame, since the enemy's direction can change along its path.
    damager->presetDirection = attacker->direction;
    co_await NextFrame();
  }
  attacker->ResetAllAggro();
}

}  // namespace gearlock
