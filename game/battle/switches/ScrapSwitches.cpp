/*
 * Two switches that are set off by scrap and shut their absorber until the cooldown is over. One
 * hides the scrap and gives it back at the end, the other has it absorbed at once. The host
 * decides whether a round starts and where released scrap flies, while hiding and showing are
 * broadcast.
 */
#include "game/battle/switches/ScrapSwitches.h"

#include "engine/net/Describe.h"
#include "game/core/events/GameEvent.h"
#include "game/core/observable/Variables.h"
#include "game/gameplay/grab/GrabableAbsorber.h"
#include "game/gameplay/grab/GrabableComponent.h"
#include "game/session/Role.h"

namespace gearlock {

DESCRIBE(BeltSpeedSwitchController) {
  REQUIRES(GrabableAbsorber);
  FIELDS(scrapThrowDistanceOnCooldown, _onActivatedEvent, _onCoolDownEvent, _speedCooldown, _speedDuration);
  REQUIRED(_speedCooldown, _speedDuration);
  OPERATIONS(AbsorbScrap);
  REMOTE(Rpc_BroadcastAbsorbScrap, Host, Everyone);
  REMOTE(Rpc_ReleaseScrap, Host, Everyone);
}

void BeltSpeedSwitchController::AbsorbScrap(Ref<GrabableComponent> grabable) {
  // The round starts before the scrap is hidden. If it is refused, the host throws the scrap away
  // from the switch, and a client leaves it alone.
  if (TryTrigger())
    Rpc_BroadcastAbsorbScrap(grabable);
  else if (Role::IsHostOrOffline())
    grabable->TossToRandomPositon(scrapThrowDistanceOnCooldown);
}

void BeltSpeedSwitchController::Rpc_BroadcastAbsorbScrap(Ref<GrabableComponent> absorbed) {
  REMOTE_CALL(Rpc_BroadcastAbsorbScrap, absorbed);
  holdedGrabable = absorbed;
  // Hidden and not destroyed, since the same object comes out again.
  if (absorbed) absorbed->SetActive(false);
}

SwitchModel BeltSpeedSwitchController::Times() const {
  return {ScaledDuration(_speedDuration->Value()), ScaledCooldown(_speedCooldown->Value())};
}

void BeltSpeedSwitchController::OnTriggered() {
  // Stays off through the duration as well as the cooldown, as the switch has room for one piece.
  Find<GrabableAbsorber>()->SetEnabled(false);
  RaiseIfSet(_onActivatedEvent);
}

void BeltSpeedSwitchController::OnDurationFinished() { RaiseIfSet(_onCoolDownEvent); }

void BeltSpeedSwitchController::OnCooldownFinished() {
  // Disabling ends a round too, so this can run during destruction, when the absorber shouldn't be
  // looked up.
  if (IsBeingDestroyed()) return;
  Find<GrabableAbsorber>()->SetEnabled(true);
  if (Role::IsHostOrOffline()) Rpc_ReleaseScrap();  // a guest's round may end sooner or later
}

void BeltSpeedSwitchController::Rpc_ReleaseScrap() {
  REMOTE_CALL(Rpc_ReleaseScrap);
  // Emptied as it is read, so a second release finds nothing and returns.
  const Ref<GrabableComponent> scrap = std::exchange(holdedGrabable, nullptr);
  if (!scrap) return;
  // Moved while still hidden, so that it appears at the switch and not where it was picked up.
  scrap->SetPosition(Position());
  scrap->SetActive(true);
  // The target is random, so peers that each chose one would disagree.
  if (Role::IsHostOrOffline()) scrap->TossToRandomPositon(scrapThrowDistanceOnCooldown);
}

DESCRIBE(MedusaPowerSwitchController) {
  FIELDS(_absorber);
  REQUIRED(_absorber);
  OPERATIONS(OnScrapEnter);
}

void MedusaPowerSwitchController::OnScrapEnter(Ref<GrabableComponent> enteringScrap) {
  // TryTrigger comes first, so a round starts even when the reference is null. Scrap that arrives
  // during a round isn't absorbed.
  if (TryTrigger() && enteringScrap) enteringScrap->Absorbed();
}

void MedusaPowerSwitchController::OnTriggered() {
  _absorber->SetEnabled(false);
  ActiveEvent()->Raise();
}

void MedusaPowerSwitchController::OnCooldownFinished() {
  if (!IsBeingDestroyed()) _absorber->SetEnabled(true);
}

}  // namespace gearlock
