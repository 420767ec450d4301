/*
 * Waits for a step's timed work to end before it reports completion; the default work lasts one
 * frame.
 */
#include "game/core/startup/InitiatorFunction.h"

namespace gearlock {

DESCRIBE(InitiatorFunction) {}

Routine InitiatorFunction::ExecuteAsync(Ref<GameInitiator> initiator, Callback<void()> onComplete) {
  co_await TimedWork(initiator);
  onComplete();
}

Routine InitiatorFunction::TimedWork(Ref<GameInitiator>) { co_await NextFrame(); }

}  // namespace gearlock
