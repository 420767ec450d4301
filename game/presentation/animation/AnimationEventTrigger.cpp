#include "engine/animation/AnimationMachine.h"
#include "engine/object/Describe.h"
#include "game/core/Core.h"
#include "game/core/events/GameEvent.h"

namespace gearlock {

/// On a state of an animation machine: raises a channel whenever the state is entered.
class AnimationEventTrigger : public StateBehaviour {
  ENGINE_CLASS(AnimationEventTrigger, StateBehaviour)

  void OnStateEntered(Animator&) override { RaiseIfSet(AssetStore::Load<GameEvent>(Path + "/" + EventName)); }

  std::string Path, EventName;
};

DESCRIBE(AnimationEventTrigger) { FIELDS(Path, EventName); }

}  // namespace gearlock
