#include "game/gameplay/grid/GrabableIndicator.h"

#include "engine/object/Describe.h"
#include "engine/tween/Tween.h"

namespace gearlock {

DESCRIBE(GrabableIndicator) { FIELDS(worldParent); }

void GrabableIndicator::OnWake() {
  if (worldParent) return;
  worldParent = NewObject(Name() + "WorldParent", GetObject().Parent());
  GetObject().SetParent(worldParent);
}

void GrabableIndicator::OnStart() {
  Tween::LocalPositionY(this, 3.2f, 0.5f).SetFrom(2.6f).SetLoops(Tween::Endless, Loop::BackAndForth);
}

}  // namespace gearlock
