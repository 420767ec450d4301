#pragma once
#include "game/core/Core.h"
#include "game/stage/GameChapter.h"

namespace gearlock {

/// Has the chapter remember where its object is and whether it is there, for when the crew comes back to the room.
class MultiStateObject : public Component, public IMultiStateObject {
  ENGINE_CLASS(MultiStateObject, Component)

 public:
  void SetObjectId(int id) override { objectId = id; }
  void SaveState();
  void LoatState(const MultiStateOjectData& stateData) override;

 private:
  int objectId = 0;
};

}  // namespace gearlock
