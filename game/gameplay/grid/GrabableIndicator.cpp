#include "game/gameplay/grid/GrabableIndicator.h"

#include "engine/object/Describe.h"
#include "engine/render/SpriteRenderer.h"
#include "engine/tween/Tween.h"
#include "game/character/Crew.h"

namespace gearlock {

DESCRIBE(GrabableIndicator) { FIELDS(worldParent, _rings, _badge, _through, _numbers, _hold, _held); }

void GrabableIndicator::OnWake() {
  if (worldParent) return;
  worldParent = NewObject(Name() + "WorldParent", GetObject().Parent());
  GetObject().SetParent(worldParent);
}

void GrabableIndicator::OnStart() {
  for (const Ref<SpriteRenderer>& ring : _rings)
    Tween::Scale(&ring->GetObject(), 1.08f, 0.5f).SetLoops(Tween::Endless, Loop::BackAndForth);
}

void GrabableIndicator::ShowPlayer(int number, Color color) {
  for (const Ref<SpriteRenderer>& ring : _rings) ring->SetColor(color);
  if (!_badge) return;
  const bool isNumbered = CrewSize() > 1 && number > 0 && number <= _numbers.Count();
  _badge->SetSprite(isNumbered ? _numbers[number - 1] : nullptr);
  _badge->SetColor(color);
  constexpr float kCorner = 0.95f;  // from the middle, to the side and up
  _badge->GetObject().SetLocalPosition({number % 2 == 1 ? -kCorner : kCorner, number <= 2 ? kCorner : -kCorner, 0});
}

void GrabableIndicator::ShowRing(bool isShown) {
  for (const Ref<SpriteRenderer>& ring : _rings) ring->SetEnabled(isShown);
}

void GrabableIndicator::ShowThrough(const Ref<SpriteRenderer>& picture) {
  if (!_through) return;
  _through->SetSprite(picture ? picture->GetSprite() : nullptr);
  if (!picture) return;
  SceneObject& copy = _through->GetObject();
  copy.SetPosition(picture->Position());
  copy.SetRotation(picture->GetObject().Rotation());
  copy.SetLocalScale(picture->GetObject().WorldScale());
}

void GrabableIndicator::ShowHold(bool isNeeded, float share) {
  if (_hold) _hold->SetActive(isNeeded);
  if (_held) _held->SetLocalScale({std::min(share, 1.0f), 1, 1});
}

}  // namespace gearlock
