#include "game/battle/flight/TankProjectileState.h"

#include "game/battle/flight/TankProjectileAction.h"
#include "game/battle/flight/TankProjectileCollision.h"
#include "game/battle/flight/TankProjectileDecision.h"
#include "game/battle/flight/TankProjectileMidAirView.h"

namespace gearlock {

DESCRIBE(TankProjectileState) { FIELDS(actions, transitions, collisions); }

void TankProjectileState::ManageAction(TankProjectileMidAirView& projectile) const {
  for (const Ref<TankProjectileAction>& action : actions) {
    if (!action)
      LogWarning("TPA Null on TPS " + Name());
    else if (!projectile.isCurrentlyOnTie || action->GetActionType() != TankProjectileActionType::movement)
      action->Act(&projectile);
  }
}

void TankProjectileState::ManageTransitions(TankProjectileMidAirView& projectile) const {
  for (const TankProjectileTransition& transition : transitions) transition.ManageTransition(projectile);
}

void TankProjectileState::ManageTransitionsEvent(TankProjectileMidAirView& projectile,
                                                 std::string_view eventName) const {
  for (const TankProjectileTransition& transition : transitions) transition.ManageTransition(projectile, eventName);
}

void TankProjectileState::CheckIfNullExist() const {
  for (const Ref<TankProjectileAction>& action : actions)
    if (!action) LogWarning("TPA Null on TPS " + Name());
  for (const TankProjectileTransition& transition : transitions)
    if (transition.IsTransitionContainNull()) LogWarning("Transition Null on TPS transition " + Name());
  for (const Ref<TankProjectileCollision>& collision : collisions)
    if (!collision) LogWarning("Transition Null on TPC " + Name());
}

void TankProjectileTransition::ManageTransition(TankProjectileMidAirView& projectile) const {
  Check(projectile, requiredEventName.empty());
}

void TankProjectileTransition::ManageTransition(TankProjectileMidAirView& projectile,
                                                std::string_view eventName) const {
  Check(projectile, !requiredEventName.empty() && requiredEventName == eventName);
}

void TankProjectileTransition::Check(TankProjectileMidAirView& projectile, bool mayFire) const {
  const bool fires = mayFire && !decisions.Any([&](const auto& decision) { return !decision->Decide(projectile); });
  if (fires) TankProjectileAction::ActAll(actions, &projectile);
  if (const auto& target = fires ? targetTrueState : targetFalseState) projectile.ChangeStateTo(target);
}

bool TankProjectileTransition::IsTransitionContainNull() const {
  return decisions.Contains(nullptr) || actions.Contains(nullptr);
}

}  // namespace gearlock
