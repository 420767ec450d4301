#include "game/tank/cannon/TankCannonStateChanger.h"

#include "engine/animation/Animator.h"
#include "game/core/events/GameEvent.h"
#include "game/core/observable/Variables.h"
#include "game/session/Role.h"
#include "game/tank/cannon/ItemResourceConsumer.h"

namespace gearlock {

DESCRIBE(TankCannonStateChanger) {
  FIELDS(changeCannonDirectionTrigger, switchAnimator, _tankAimUpVariable);
  OPERATIONS(SendChangeStateSignal, OnBattleStart, OnBattleFinished, ResetCannonDirection);
}

BoolVariable& TankCannonStateChanger::AimUp() {
  if (!_tankAimUpVariable) _tankAimUpVariable = ItemResourceConsumer::TankAimUpVariable();
  return *_tankAimUpVariable;
}

void TankCannonStateChanger::OnEnabled() { Follow(AimUp().OnValueChange(), {this, &Self::OnAimChange}); }

void TankCannonStateChanger::OnAimChange() {
  if (switchAnimator) switchAnimator->SetInteger("direction", ItemResourceConsumer::GetDirectionInt(AimUp().Value()));
}

void TankCannonStateChanger::SendChangeStateSignal() {
  if (Role::IsClient()) return;  // two peers may disagree whether a fist has reached the lever
  ResetCannonDirection(!AimUp().Value());
  RaiseIfSet(changeCannonDirectionTrigger);
}

void TankCannonStateChanger::ResetCannonDirection(bool isAimUp) {
  if (Role::IsHostOrOffline() && AimUp().Value() != isAimUp) AimUp().SetValue(isAimUp);
}

}  // namespace gearlock
