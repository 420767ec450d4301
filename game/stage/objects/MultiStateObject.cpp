/*
 * Hands the object's id, position and own active flag to the current chapter, and applies a stored
 * position and flag on request; without a manager or chapter, saving does nothing.
 */
#include "game/stage/objects/MultiStateObject.h"

#include "engine/object/Describe.h"
#include "game/gameplay/GameplayManager.h"

namespace gearlock {

DESCRIBE(MultiStateObject) { OPERATIONS(SaveState); }

void MultiStateObject::SaveState() {
  if (const auto battle = GameplayManager::Instance(); battle && battle->currentChapter)
    battle->currentChapter->SaveObjectState(objectId, Position(), GetObject().IsActiveSelf());
}

void MultiStateObject::LoatState(const MultiStateOjectData& stateData) {
  SetPosition(stateData.position);
  SetActive(stateData.isActivated);
}

}  // namespace gearlock
