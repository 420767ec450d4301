#include "game/gameplay/grid/GrabableIndicator.h"

#include "engine/object/Describe.h"
#include "engine/render/SpriteRenderer.h"
#include "engine/tween/Tween.h"
#include "game/character/Crew.h"

namespace gearlock {

DESCRIBE(GrabableIndicator) { FIELDS(worldParent, _arrow, _badge, _numbers, _hold, _held); }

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

void GrabableIndicator::ShowPlayer(int number, Color color) {
  if (_arrow) _arrow->SetColor(color);
  if (!_badge) return;
  const bool isNumbered = CrewSize() > 1 && number > 0 && number <= _numbers.Count();
  _badge->SetSprite(isNumbered ? _numbers[number - 1] : nullptr);
  _badge->SetColor(color);
}

void GrabableIndicator::ShowHold(bool isNeeded, float share) {
  if (_hold) _hold->SetActive(isNeeded);
  if (_held) _held->SetLocalScale({std::min(share, 1.0f), 1, 1});
}

}  // namespace gearlock
