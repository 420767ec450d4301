#include "game/enemy/movement/TossableEnemyComponent.h"

#include "engine/navigation/NavMeshAgent.h"
#include "engine/physics/Rigidbody.h"
#include "game/enemy/EnemyBehaviour.h"
#include "game/gameplay/damage/Hop.h"

namespace gearlock {

DESCRIBE(TossableEnemyComponent) {}

bool TossableEnemyComponent::TossedUpward() {
  if (!_main || !_main->Transition("Tossed")) return false;
  const Vector2 direction = _main->agent->Velocity().XZ().Normalized();
  _main->ToggleWalkmapAgent(false);
  _toss = StartRoutine(Toss(direction));
  _main->AddStateCoroutine(_toss);  // it may die in the air
  return true;
}

Routine TossableEnemyComponent::Toss(Vector2 direction) {
  co_await Hop(_main->Find<Rigidbody>(), direction);
  _main->movement->BackOnFeet();
  onLand();
}

}  // namespace gearlock
