#include "game/stage/objects/CollectibleItem.h"

#include "engine/net/Describe.h"
#include "engine/physics/Collider.h"
#include "engine/tween/Tween.h"
#include "game/battle/effects/SpecialEffects.h"
#include "game/character/CharacterView.h"
#include "game/core/events/GameEvent.h"
#include "game/core/observable/Variables.h"
#include "game/session/Role.h"
#include "game/stage/objects/MultiStateObject.h"

namespace gearlock {

DESCRIBE(CollectibleItem) {
  FIELDS(visual, pointValue);
  REQUIRED(visual);
  OPERATIONS(Collected);
  REPLICATED_WITH_NOTICE(IsTaken, FollowHost);
}

void CollectibleItem::OnStart() {
  Tween::LocalRotation(visual, visual->LocalEulerAngles() + Vector3(0, 100, 0), 1, Turn::Full)
      .SetEase(Ease::Linear)
      .SetLoops(Tween::Endless, Loop::Incremental);
  Tween::LocalPositionY(visual, 0.2f, 1).SetEase(Ease::InOutSine).SetLoops(Tween::Endless, Loop::BackAndForth);
}

/// A hero with a collector leaves it to that, or the item could be gone before it has counted.
void CollectibleItem::OnTriggerEntered(Collider& other) {
  if (other.Find<CharacterView>() && !other.Find<CollectibleCollector>()) Collected();
}

void CollectibleItem::Collected() {
  SpecialEffects::ManaPulse(Position(), 2);
  SetActive(false);
  if (const auto memory = Find<MultiStateObject>()) memory->SaveState();
}

void CollectibleItem::Take() {
  if (IsSpawned() && HasStateAuthority()) IsTaken = true;
  if (const auto collector = SceneManager::FindFirst<CollectibleCollector>()) collector->Count(pointValue);
  Collected();
}

void CollectibleItem::FollowHost() {
  if (*IsTaken && !HasStateAuthority() && GetObject().IsActiveSelf()) Take();
}

DESCRIBE(CollectibleCollector) {
  FIELDS(playerScore, collectibleCollected);
  REQUIRED(playerScore, collectibleCollected);
}

void CollectibleCollector::OnTriggerEntered(Collider& other) {
  const Ref<CollectibleItem> item = other.Find<CollectibleItem>();
  if (item && item->IsActiveAndEnabled() && Role::IsHostOrOffline()) item->Take();
}

void CollectibleCollector::Count(float points) {
  playerScore->SetValue(playerScore->Value() + points);
  collectibleCollected->Raise();
}

}  // namespace gearlock
