#include "game/battle/ai/TankAIVar.h"

namespace gearlock {

DESCRIBE(TankAIVar) { FIELDS(OrderedAIState); }

Ref<TankAIVar> TankAIVar::Copy() {
  const Ref<TankAIVar> copy = AssetStore::Copy(Ref(this));
  copy->_projectiles = _projectiles;
  for (TankAIStateData& state : copy->OrderedAIState) {
    state.aiState = AssetStore::Copy(state.aiState);
    for (TankAIPaternData& entry : state.aiState->OrderedAIPatterns) entry.pattern = AssetStore::Copy(entry.pattern);
  }
  return copy;
}

}  // namespace gearlock
