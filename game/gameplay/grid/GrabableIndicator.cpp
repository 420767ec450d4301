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
  // As its own world parent it is put at the item's height, so its picture has to do the bobbing.
  const Ref<SceneObject> own = &GetObject();
  const Ref<SceneObject> bobbing = worldParent == own && own->ChildCount() > 0 ? own->Child(0) : own;
  Tween::LocalPositionY(bobbing, 3.2f, 0.5f).SetFrom(2.6f).SetLoops(Tween::Endless, Loop::BackAndForth);
}

}  // namespace gearlock
