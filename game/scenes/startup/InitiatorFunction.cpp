#include "game/scenes/startup/InitiatorFunction.h"

#include "game/scenes/startup/GameInitiator.h"

namespace gearlock {

DESCRIBE(InitiatorFunction) {}

Routine InitiatorFunction::ExecuteAsync(Ref<GameInitiator> initiator, Callback<void()> onComplete) {
  co_await TimedWork(initiator);
  onComplete();
}

Routine InitiatorFunction::TimedWork(Ref<GameInitiator>) { co_await NextFrame(); }

DESCRIBE(InstantInitiator) {}

Routine InstantInitiator::TimedWork(Ref<GameInitiator> initiator) {
  Execute(initiator);
  co_await NextFrame();
}

DESCRIBE(DeferredInitiator) {}

void DeferredInitiator::Execute(Ref<GameInitiator> initiator) { initiator->StartRoutine(ExecuteAsync(initiator, {})); }

}  // namespace gearlock
