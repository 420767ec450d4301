/*
 * Keeps a ring on whatever BlowTarget::Of picks for the hero. Look makes the search on one frame
 * in four and stores what it found; OnLateUpdate reads the bounds of that on every frame, so the
 * ring follows a moving target between searches.
 */
#include "game/character/combat/BlowMark.h"

#include "engine/object/Describe.h"
#include "engine/physics/Collider.h"
#include "engine/render/SpriteRenderer.h"
#include "game/character/CharacterView.h"
#include "game/character/combat/BlowTarget.h"
#include "game/core/util/TransformExtension.h"

namespace gearlock {

DESCRIBE(BlowMark) {
  FIELDS(_hero, _ring);
  REQUIRED(_hero, _ring);
}

void BlowMark::OnLateUpdate() {
  constexpr int kFramesBetweenLooks = 4;  // and no two players look in the same one
  if ((Time::FrameCount() + _hero->PlayerNumber()) % kFramesBetweenLooks == 0) Look();
  const bool isShown = _body && _body->GetObject().IsActiveInHierarchy() && _hero->IsInputEnabled();
  _ring->SetActive(isShown);
  if (!isShown) return;
  constexpr float kUsualWidth = 1.7f, kLargest = 1.8f;
  constexpr Vector3 kHairAndHorns{0, 0.3f, 0};
  const Bounds bounds = _body->GetBounds();
  _ring->SetPosition(_picture ? _picture->GetBounds().center - kHairAndHorns : bounds.center);
  // A body 2.55 wide gives a scale of 1.5; below 1.7 it stays at 1, and beyond 3.06 at 1.8.
  _ring->SetLocalScale(Vector3::One() * std::clamp(bounds.Size().x / kUsualWidth, 1.0f, kLargest));
}

void BlowMark::Look() {
  // The empty BlowTarget also clears the body and picture below, which hides the ring.
  const BlowTarget found = _hero->IsOwnedHere() && !_hero->IsHoldingItem() ? BlowTarget::Of(*_hero) : BlowTarget();
  _target = found.thing;
  _body = _target ? _target->Find<Collider>() : nullptr;
  // Spiders and bats have their bodies above what a fist has to meet.
  const Ref<SceneObject> trunk = found.isFoe ? TransformExtension::FindDeepChild(_target, "Body") : nullptr;
  _picture = trunk ? trunk->Find<SpriteRenderer>() : nullptr;
}

}  // namespace gearlock
