/*
 * Turns the start and end of a switch's round into events for the battle. A blow goes through
 * TryTrigger, and an accepted one comes back as OnTriggered, which reports the hit and then calls
 * SetWorking(true).
 */
#include "game/battle/switches/HitSwitches.h"

#include "engine/net/Describe.h"
#include "game/core/events/GameEvent.h"
#include "game/core/events/TypedEvents.h"
#include "game/data/registry/VariableGetter.h"
#include "game/replication/MachineControllerNetwork.h"
#include "game/session/Role.h"

namespace gearlock {

DESCRIBE(HitSwitchController) { OPERATIONS(OnGetHit); }

void HitSwitchController::OnTriggered() {
  RaiseIfSet(VariableGetter::GetObjectHitEvent());
  SetWorking(true);
}

DESCRIBE(PowerBuffSwitchController) {}

void PowerBuffSwitchController::SetWorking(bool isWorking) { ActiveEvent()->Raise(isWorking); }

DESCRIBE(EnhancedDefenseSwitchController) {}

void EnhancedDefenseSwitchController::SetWorking(bool isWorking) { ActiveEvent()->Raise(isWorking); }

DESCRIBE(DodgeSwitchController) {}

// This channel carries no value, so the end of the duration raises nothing.
void DodgeSwitchController::SetWorking(bool isWorking) {
  if (isWorking) ActiveEvent()->Raise();
}

DESCRIBE(BulletTimeSwitchController) {}

// TryTrigger refuses on a client, which therefore passes its blow on through the network object.
// The local cooldown check spares calls during a round.
void BulletTimeSwitchController::OnGetHit() {
  if (Role::IsHostOrOffline())
    TryTrigger();
  else if (!IsOnCooldown() && MachineControllerNetwork::instance)
    MachineControllerNetwork::instance->RPCModifier_Object_BulletTime();
}

void BulletTimeSwitchController::SetWorking(bool isWorking) { ActiveEvent()->Raise(isWorking); }

DESCRIBE(ArmoredSkinSwitchController) {}

void ArmoredSkinSwitchController::SetWorking(bool isWorking) {
  InvulnerableEvent()->Raise(isWorking);
  // A round raises invulnerable true, invulnerable false, vulnerable true and at last vulnerable
  // false.
  if (!isWorking) VulnerableEvent()->Raise(true);
}

void ArmoredSkinSwitchController::OnCooldownFinished() { VulnerableEvent()->Raise(false); }

}  // namespace gearlock
