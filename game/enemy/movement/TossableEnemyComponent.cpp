/*
 * Tosses an enemy into a hop along its walking direction, provided its state takes the signal, and
 * reports the landing.
 */
#include "game/enemy/movement/TossableEnemyComponent.h"

#include "engine/navigation/NavMeshAgent.h"
#include "engine/physics/Rigidbody.h"
#include "game/enemy/EnemyBehaviour.h"
#include "game/gameplay/damage/Hop.h"

namespace gearlock {

DESCRIBE(TossableEnemyComponent) {}

bool TossableEnemyComponent::TossedUpward() {
  if (!_main || !_main->Transition("Tossed")) return false;
  // The direction is read before TakeOff switches the agent off.
  _toss = StartRoutine(Toss(_main->agent->Velocity().XZ().Normalized()));
  _main->AddStateCoroutine(_toss);  // a blow may reach it in the air
  return true;
}

Routine TossableEnemyComponent::Toss(Vector2 direction) {
  Activity flight(*this);
  _main->movement->TakeOff(flight);
  co_await Hop(_main->Find<Rigidbody>(), direction);
  // Ended before the callback, which so finds the enemy on its feet.
  flight.End();
  onLand();
}

}  // namespace gearlock
