#include "game/enemy/states/EnemyActions.h"

#include "engine/navigation/NavMeshAgent.h"
#include "game/battle/effects/SpecialEffects.h"
#include "game/character/CharacterView.h"
#include "game/character/combat/Weapon.h"
#include "game/core/events/GameEvent.h"
#include "game/data/registry/CharacterSet.h"
#include "game/data/registry/ProjectileScrapSet.h"
#include "game/data/registry/VariableGetter.h"
#include "game/enemy/EnemyBehaviour.h"
#include "game/enemy/species/EnemyScrapCarrier.h"
#include "game/gameplay/grid/ItemGridPositionManager.h"
#include "game/tank/belts/ConveyorBeltSet.h"
#include "game/tank/belts/PipeAssembler.h"
#include "game/tank/scrap/ProjectileScrapController.h"

namespace gearlock {

namespace {

void WalkToFreeCell(EnemyBehaviour& enemy, float within) {
  Vector3 tile;
  if (!ItemGridPositionManager::GetRandomEmptyTileWithEpicenter(tile, enemy.Position(), within,
                                                                {.allowOnGrabable = true}))
    return;
  enemy.currentMovementTargetPosition = tile;
  enemy.movement->SetDestination(tile);
}

void FaceTarget(EnemyBehaviour& enemy) {
  if (const Ref<SceneObject> target = enemy.currentTarget.targetTransform()) enemy.movement->Face(target->Position());
}

}  // namespace

// Choosing a target.

DESCRIBE(EBAFindNearestChar) {
  FIELDS(characterSet);
  REQUIRED(characterSet);
}
void EBAFindNearestChar::Act(EnemyBehaviour& enemy) {
  enemy.currentTarget.SetTarget(characterSet->GetNearestCharacterFrom(enemy.Position()));
}

DESCRIBE(EBAFindNearestScrap) {
  FIELDS(scrapSet);
  REQUIRED(scrapSet);
}
void EBAFindNearestScrap::Act(EnemyBehaviour& enemy) {
  enemy.currentTarget.SetTarget(scrapSet->GetNearestScrapOnGroundFrom(enemy.Position()));
}

DESCRIBE(EBAFindNearestConveyor) {
  FIELDS(conveyorSet, chanceToPrioritizeConnected);
  REQUIRED(conveyorSet);
}
void EBAFindNearestConveyor::Act(EnemyBehaviour& enemy) {
  Ref<PipeAssembler> belt;
  if (Random::Current().Range(0.0f, 1.0f) <= chanceToPrioritizeConnected)
    belt = conveyorSet->GetRandomConnectedConveyor();
  enemy.currentTarget.SetTarget(belt ? belt : conveyorSet->GetNearestConveyorBelt(enemy.Position()));
}

// Moving.

DESCRIBE(EBAChaseTarget) { FIELDS(onTargetInvalid); }
void EBAChaseTarget::Act(EnemyBehaviour& enemy) {
  if (!enemy.currentTarget.IsTargetValid() && onTargetInvalid) onTargetInvalid->Act(enemy);
  if (enemy.currentTarget.IsTargetValid()) enemy.movement->HeadForTarget();
}

DESCRIBE(EBARoaming) {}
void EBARoaming::Act(EnemyBehaviour& enemy) { WalkToFreeCell(enemy, 10); }

DESCRIBE(EBAFleeing) {}
void EBAFleeing::Act(EnemyBehaviour& enemy) {
  const NavMeshAgent& agent = *enemy.agent;
  const bool isMoving = agent.IsPathPending() || agent.HasPath() || agent.Velocity().LengthSquared() > 0.001f;
  if (!isMoving || Distance(enemy.Position(), enemy.currentMovementTargetPosition) <= 0.1f) WalkToFreeCell(enemy, 15);
}

DESCRIBE(EBAStopMoving) {}
void EBAStopMoving::Act(EnemyBehaviour& enemy) { enemy.agent->ResetPath(); }

DESCRIBE(EBABlockCurrentTile) { FIELDS(isBlocking); }
void EBABlockCurrentTile::Act(EnemyBehaviour& enemy) { enemy.movement->SetTileBlockade(isBlocking); }

DESCRIBE(EBASetSpeed) { FIELDS(isUsingAbsolute, variableName, absoluteSpeed); }
void EBASetSpeed::Act(EnemyBehaviour& enemy) {
  enemy.movement->SetSpeed(isUsingAbsolute ? absoluteSpeed : enemy.GetFloatValue(variableName));
}

DESCRIBE(EBALeapToRandomPos) { FIELDS(animatorBoolName, distance); }
void EBALeapToRandomPos::Act(EnemyBehaviour& enemy) { enemy.StartStateCoroutine(Leap(&enemy)); }

Routine EBALeapToRandomPos::Leap(Ref<EnemyBehaviour> enemy) {
  Vector3 tile;
  if (!ItemGridPositionManager::GetRandomEmptyTileWithEpicenter(tile, enemy->Position(), distance,
                                                                {.allowOnConveyor = true, .allowOnGrabable = true}))
    tile = enemy->Position();
  Activity leap(*enemy);
  enemy->SetAnimatorBool(animatorBoolName, true);
  leap.AtEnd({enemy.Get(), [=, this] { enemy->SetAnimatorBool(animatorBoolName, false); }});
  enemy->movement->TakeOff(leap);
  enemy->SetColliderEnabled(false);  // until it has landed
  co_await enemy->movement->JumpTo(tile);
  leap.End();
  SpecialEffects::ShowAll(&SpecialEffects::Poof, tile, 1);
  SpecialEffects::ShowAll(&SpecialEffects::Pulse, tile, 1.5f);
  enemy->Transition("Landing");
}

// Attacking.

DESCRIBE(EBAAttackChar) { FIELDS(damageType); }
void EBAAttackChar::Act(EnemyBehaviour& enemy) {
  FaceTarget(enemy);
  RaiseIfSet(VariableGetter::GetMonsterAttackEvent());
  enemy.attacks->Swing(damageType);
}

DESCRIBE(EBALeapAttackToConveyor) { FIELDS(damageType); }
void EBALeapAttackToConveyor::Act(EnemyBehaviour& enemy) {
  FaceTarget(enemy);
  enemy.attacks->Swing(damageType);
  enemy.GetWeapon()->SetOnAnticipationFinish({&enemy, [this, &enemy] { enemy.StartStateCoroutine(Dash(&enemy)); }});
}

Routine EBALeapAttackToConveyor::Dash(Ref<EnemyBehaviour> enemy) {
  const Ref<SceneObject> target = enemy->currentTarget.targetTransform();
  if (!target) co_return;
  const Vector3 start = enemy->Position(), end(target->Position().x, 0, target->Position().z);
  const float duration = enemy->GetWeapon()->static1.tAction;
  Activity dash(*enemy);
  enemy->movement->TakeOff(dash);
  enemy->SetColliderEnabled(false);  // until it has landed
  for (float time = 0; time < duration; time += Time::Delta()) {
    enemy->SetPosition(Lerp(start, end, time / duration));
    co_await NextFrame();
  }
  enemy->raid->ThrowConveyorByJump();
  co_await Frames(2);  // until the mesh has closed where the belt lay
}

DESCRIBE(EBAWarn) {}
void EBAWarn::Act(EnemyBehaviour& enemy) {
  FaceTarget(enemy);
  enemy.SetAnimatorBool("isAttack", true);
  enemy.attacks->ShowWarning();
}

DESCRIBE(EBAPauseAfterAttack) {}
void EBAPauseAfterAttack::Act(EnemyBehaviour& enemy) {
  enemy.agent->ResetPath();
  enemy.attacks->PauseAfterAttack();
}

DESCRIBE(EBAAttackInterupt) {}
void EBAAttackInterupt::Act(EnemyBehaviour& enemy) { enemy.StopStateCoroutine(); }

DESCRIBE(EBAAbsorbNearbyScrap) {}
void EBAAbsorbNearbyScrap::Act(EnemyBehaviour& enemy) {
  if (const Ref<EnemyScrapCarrier> carrier = enemy.Find<EnemyScrapCarrier>())
    enemy.AddStateCoroutine(carrier->StartRoutine(carrier->AbsorbCoroutine(&enemy)));
}

// Being hit.

DESCRIBE(EBAStagger) {}
void EBAStagger::Act(EnemyBehaviour& enemy) { enemy.Stagger(); }

DESCRIBE(EBADie) {}
void EBADie::Act(EnemyBehaviour& enemy) { enemy.Die(); }

// Animation.

DESCRIBE(EBASetAnimation) { FIELDS(isLooping, clipUsed); }
void EBASetAnimation::Act(EnemyBehaviour& enemy) {
  enemy.OverrideAnimatorClip(isLooping ? "c_cs_action_loop" : "c_cs_action", clipUsed);
  enemy.SetAnimatorBool(isLooping ? "csActionLoop" : "csAction", true);
}

DESCRIBE(EBASetAnimationClear) {}
void EBASetAnimationClear::Act(EnemyBehaviour& enemy) {
  enemy.SetAnimatorBool("csActionLoop", false);
  enemy.SetAnimatorBool("csAction", false);
}

DESCRIBE(EBASetAnimatorBool) { FIELDS(paramName, value); }
void EBASetAnimatorBool::Act(EnemyBehaviour& enemy) { enemy.SetAnimatorBool(paramName, value); }

}  // namespace gearlock
