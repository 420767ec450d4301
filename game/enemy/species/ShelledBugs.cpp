#include "game/enemy/species/ShelledBugs.h"

#include "engine/navigation/NavMeshAgent.h"
#include "game/character/CharacterView.h"
#include "game/character/combat/SuperArmor.h"
#include "game/data/registry/CharacterSet.h"
#include "game/enemy/EnemyBehaviour.h"
#include "game/presentation/effects/SpriteRecolor.h"

namespace gearlock {

DESCRIBE(EnemyArmoredBugBehaviour) {
  FIELDS(superArmors, shellObject, onShellDestroy);
  REQUIRED(shellObject);
}

void EnemyArmoredBugBehaviour::OnEnabled() { SetShell(HasShell()); }

void EnemyArmoredBugBehaviour::OnDisabled() {
  if (!IsBeingDestroyed() && !_main->GetObject().IsActiveInHierarchy()) SetShell(true);  // for its next life
}

void EnemyArmoredBugBehaviour::SetShell(bool isWorn) {
  shellObject->SetActive(isWorn);
  for (const Ref<SuperArmor>& armor : superArmors) armor->isArmorActive = isWorn;
  _main->OverrideAttackingSuperArmor(isWorn ? Find<SuperArmor>() : nullptr);
  _main->onStomp = isWorn ? EnemyBehaviour::OnStomp(this, &Self::BreakShell) : nullptr;
}

void EnemyArmoredBugBehaviour::BreakShell(Ref<SceneObject>) {
  if (onShellDestroy) Copy(onShellDestroy, {.position = shellObject->Position()});
  SetShell(false);
}

DESCRIBE(EnemyArmoredFrostBugBehaviour) {
  FIELDS(shellformSafeDistance, shellformingDuration, playerCharacters);
  REQUIRED(playerCharacters);
}

void EnemyArmoredFrostBugBehaviour::OnStart() {
  _main->SetFsmMethod("OnEnterWandering", {this, &Self::FleeIfBare});
  _main->SetFsmMethod("OnEnterChasing", {this, &Self::FleeIfBare});
  _main->SetFsmMethod("OnEnterRunningAway", {this, [this] { _main->StartStateCoroutine(RunningAway()); }});
  _main->SetFsmMethod("OnEnterShellforming", {this, [this] { _main->StartStateCoroutine(Shellforming()); }});
}

void EnemyArmoredFrostBugBehaviour::FleeIfBare() {
  if (!HasShell() && _main->GetTarget()) _main->Transition("RunAway");
}

Routine EnemyArmoredFrostBugBehaviour::RunningAway() {
  _main->Pose("isGroundMovement");
  for (bool isCornered = false;
       !isCornered && playerCharacters->GetNearestCharacterDistanceFrom(Position()) < shellformSafeDistance;) {
    Vector3 away;
    for (const Ref<CharacterView>& hero : playerCharacters->items)
      if (hero) away += (Position() - hero->Position()).Normalized();
    const NavMeshHit step = NavMesh::SamplePosition(Position() + away.Normalized(), 0.5f);
    isCornered = !step;
    if (step) _main->movement->SetDestination(step.position);
    co_await NextFrame();
  }
  _main->Transition("Shellform");
}

Routine EnemyArmoredFrostBugBehaviour::Shellforming() {
  _main->agent->ResetPath();
  Tint(_main->InState(), Color::White());
  for (float time = 0; !HasShell() && time < shellformingDuration; time += Time::Delta()) {
    const float warmth = 1 - time / shellformingDuration;
    _main->spriteRecolor->SetColor({warmth, warmth, 1, 1});
    co_await NextFrame();
  }
  SetShell(true);
  _main->Transition("ShellformComplete");
}

}  // namespace gearlock
