#include "game/tank/devices/ModifierObjectDamageMitigationController.h"

#include "engine/animation/Animator.h"
#include "engine/net/Describe.h"
#include "engine/net/NetworkRunner.h"
#include "engine/ui/Image.h"
#include "game/core/events/GameEvent.h"
#include "game/data/registry/EnemySet.h"
#include "game/data/registry/VariableGetter.h"
#include "game/enemy/EnemyBehaviour.h"
#include "game/gameplay/grab/GrabableAbsorber.h"
#include "game/gameplay/grab/GrabableComponent.h"
#include "game/gameplay/grab/HeroReach.h"
#include "game/session/Role.h"
#include "game/tank/devices/ModifierObjectDamageMitigationHomingRocket.h"

namespace gearlock {

using RocketLauncher = ModifierObjectDamageMitigationController;

DESCRIBE(ModifierObjectDamageMitigationController) {
  FIELDS(damageDealt, numOfShootPerActivation, delayBetweenShot, windupDuration, windownDuration, cooldownDuration,
         enemySet, rocketPrefab, shootSources, _animator, imageCooldownFill, cooldownMinFill, cooldownMaxFill,
         fillColorCooldown, fillColorReady, activationStarted, activationEnded, _compGrabableAbsorber);
  REQUIRED(enemySet, rocketPrefab, shootSources, _animator, imageCooldownFill, _compGrabableAbsorber);
  OPERATIONS(OnPunched, OnReceiveScrap);
  REMOTE(RpcShootToServer, Anyone, Host);
  REMOTE(Rpc_Activate, Host, Everyone);
}

void RocketLauncher::OnReceiveScrap(Ref<GrabableComponent> scrap) {
  scrap->Absorbed();
  OnPunched();
}

void RocketLauncher::OnPunched() {
  if (!isOnCooldown) RpcShootToServer();
}

void RocketLauncher::RpcShootToServer() {
  REMOTE_CALL(RpcShootToServer);
  if (!isOnCooldown && MayReach(RemoteSender(), Position())) Rpc_Activate();
}

void RocketLauncher::Rpc_Activate() {
  REMOTE_CALL(Rpc_Activate);
  RaiseIfSet(VariableGetter::GetObjectHitEvent());
  _activation.Stop();  // a client's cooldown may lag behind the host's
  _activation = StartRoutine(Activation());
}

Routine RocketLauncher::Activation() {
  SetCooldown(true);
  RaiseIfSet(activationStarted);
  _animator->SetBool("isAction", true);
  _compGrabableAbsorber->SetEnabled(false);
  co_await Seconds(windupDuration);
  co_await Volley();
  co_await Seconds(windownDuration);
  RaiseIfSet(activationEnded);

  for (float t = 0; t < cooldownDuration; t += Time::Delta()) {
    imageCooldownFill->SetFillAmount(Lerp(cooldownMinFill, cooldownMaxFill, t / cooldownDuration));
    co_await NextFrame();
  }
  imageCooldownFill->SetFillAmount(1);
  SetCooldown(false);
  _animator->SetBool("isAction", false);
  _compGrabableAbsorber->SetEnabled(true);
}

Routine RocketLauncher::Volley() {
  const List<Ref<EnemyBehaviour>> boarders = enemySet->items;
  int index = 0;
  for (int rocket = 0; rocket < numOfShootPerActivation; ++rocket) {
    Ref<SceneObject> target;
    for (int tries = 0; tries < boarders.Count() && !target; ++tries) {
      index = (index + 1) % boarders.Count();
      // A dead one goes back to its pool, and so still exists.
      if (boarders[index] && enemySet->items.Contains(boarders[index])) target = &boarders[index]->GetObject();
    }
    ShootRocket(target);
    _animator->SetTrigger("shoot");
    co_await Seconds(delayBetweenShot);
  }
}

void RocketLauncher::ShootRocket(Ref<SceneObject> target) {
  if (Role::IsClient()) return;
  const Vector3 hole = shootSources[lastShootHole]->Position();
  lastShootHole = (lastShootHole + 1) % shootSources.Count();

  Ref<ModifierObjectDamageMitigationHomingRocket> rocket;
  if (!IsSpawned())
    rocket = Copy(rocketPrefab, {.parent = GetObject().Parent(), .position = hole, .rotation = Quaternion()});
  else if (const Ref<NetworkObject> spawned = Runner()->Spawn(rocketPrefab, hole))
    rocket = spawned->Find<ModifierObjectDamageMitigationHomingRocket>();
  if (rocket) rocket->ShootTo(target, damageDealt, hole);
}

void RocketLauncher::SetCooldown(bool isCoolingDown) {
  isOnCooldown = isCoolingDown;
  _animator->SetBool("isReady", !isCoolingDown);
  imageCooldownFill->SetColor(isCoolingDown ? fillColorCooldown : fillColorReady);
}

}  // namespace gearlock
