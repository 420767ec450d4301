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

/// A step whose work is done at once. The timed form does it too, then lets a frame pass.
class InstantInitiator : public InitiatorFunction {
  ENGINE_CLASS(InstantInitiator, InitiatorFunction)

  Routine TimedWork(Ref<GameInitiator> initiator) override;
};

/// A step that needs the scene to have started. The immediate form sets the timed one going and doesn't wait for it.
class DeferredInitiator : public InitiatorFunction {
  ENGINE_CLASS(DeferredInitiator, InitiatorFunction)

 public:
  void Execute(Ref<GameInitiator> initiator) override;
};

}  // namespace gearlock
