/*
 * Two kinds of shuttle go round a list of stops without end, each in a routine that steps an index
 * modulo the count and waits in GoTo until the nav agent has arrived. The train puts its starting
 * place in front of its list, while the bug warps to its first stop. The running check before each
 * start keeps two routines from steering one agent.
 */
#include "game/stage/objects/Shuttles.h"

#include "engine/animation/Animator.h"
#include "engine/navigation/NavMeshAgent.h"
#include "engine/object/Describe.h"

namespace gearlock {

namespace {

/// A room's mesh may be there a frame later than what stands on it.
Routine GoTo(Ref<NavMeshAgent> agent, Vector3 stop) {
  while (!agent->SetDestination(stop)) co_await NextFrame();
  // Gives up at least one frame, so that a stop already reached can't make the callers' endless
  // loops spin within a single frame.
  do co_await NextFrame();
  while (!agent->IsOnNavMesh() || !agent->HasArrived());
  agent->ResetPath();
}

}  // namespace

DESCRIBE(MerchantTrain) {
  REQUIRES(NavMeshAgent);
  FIELDS(trainStops, isLooping);
  OPERATIONS(StartTrain);
}

void MerchantTrain::OnStart() {
  Find<NavMeshAgent>()->SetUpdateRotation(false);
  trainStopsList = {Position()};
  trainStopsList.AddRange(trainStops);
  StartTrain();
}

void MerchantTrain::StartTrain() {
  if (!_drive.IsRunning() && !trainStopsList.IsEmpty()) _drive = StartRoutine(TrainCoroutine());
}

Routine MerchantTrain::TrainCoroutine() {
  const Ref<NavMeshAgent> agent = Find<NavMeshAgent>();
  while (true) {
    // The index steps before the drive, so three stops are visited as 1, 2, 0, 1 and so on.
    currentStop = (currentStop + 1) % trainStopsList.Count();
    if (currentStop == 0 && !isLooping) agent->Warp(trainStopsList.First());
    co_await GoTo(agent, trainStopsList[currentStop]);
  }
}

DESCRIBE(PlatformBug) {
  REQUIRES(NavMeshAgent);
  FIELDS(bugStops);
  OPERATIONS(StartMoving);
}

void PlatformBug::OnStart() {
  Find<NavMeshAgent>()->SetUpdateRotation(false);
  if (!bugStops.IsEmpty()) Find<NavMeshAgent>()->Warp(bugStops.First().position);
  StartMoving();
}

void PlatformBug::StartMoving() {
  if (!_walk.IsRunning() && !bugStops.IsEmpty()) _walk = StartRoutine(MoveCoroutine());
}

Routine PlatformBug::MoveCoroutine() {
  while (true) {
    // It already stands at stop 0, so it sets out for stop 1 without resting first.
    currentStop = (currentStop + 1) % bugStops.Count();
    ShowMoving(true);
    co_await GoTo(Find<NavMeshAgent>(), bugStops[currentStop].position);
    ShowMoving(false);
    co_await Seconds(bugStops[currentStop].stopDuration);
  }
}

void PlatformBug::ShowMoving(bool isMoving) {
  if (const Ref<Animator> animator = FindBelow<Animator>()) animator->SetBool("IsMoving", isMoving);
}

}  // namespace gearlock
