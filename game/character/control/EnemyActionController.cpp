/*
 * Walks an enemy to a commanded point with its navigation agent; a new command stops the walk in
 * progress, and a walk that runs to its end calls its completion.
 */
#include "game/character/control/EnemyActionController.h"

#include "engine/navigation/NavMeshAgent.h"
#include "engine/object/Describe.h"

namespace gearlock {

DESCRIBE(EnemyActionController) {}

void EnemyActionController::CommandMoveTo(Vector3 destination, Callback<void()> onComplete, float speedMod) {
  autoCoroutine.Stop();
  interruptSignal = false;
  autoOnCompleteAction = std::move(onComplete);
  SetSpeedModifier(speedMod);
  autoCoroutine = Move(destination);
  StartRoutine(autoCoroutine);
}

Routine EnemyActionController::Move(Vector3 destination) {
  if (CanWalk()) {
    Agent()->SetDestination(destination);
    autoDestination = destination;
    while (CanWalk() && !HasArrived() && !interruptSignal) co_await NextFrame();
    if (CanWalk()) Agent()->ResetPath();
    autoDestination.reset();
  }
  // Taken out before it is called, so a completion that commands another move doesn't have its
  // successor wiped.
  std::exchange(autoOnCompleteAction, {})();
}

}  // namespace gearlock
