#pragma once
#include "game/core/Core.h"

namespace gearlock {

class GameInitiator;

/// One step of a scene's start-up. Its initiator runs either the immediate form or the timed one, never both.
class InitiatorFunction : public DataAsset {
  ENGINE_CLASS(InitiatorFunction, DataAsset)

 public:
  virtual void Execute(Ref<GameInitiator> initiator) {}
  /// Reports completion also when the work failed, so that one broken step can't hold up its scene for ever.
  virtual Routine ExecuteAsync(Ref<GameInitiator> initiator, Callback<void()> onComplete);
  virtual void OnRestartGame() {}

 protected:
  /// The work of the timed form. Without one of its own a step does nothing there, and costs a frame.
  virtual Routine TimedWork(Ref<GameInitiator> initiator);
};

}  // namespace gearlock
