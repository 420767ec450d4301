/*
 * Trigger volumes on the world map that react only to a collider carrying the tank's marker. One
 * raises an event, one sets an animator's action, and one may spawn a template.
 */
#include "game/worldmap/view/WorldMapTriggerViews.h"

#include "engine/animation/Animator.h"
#include "engine/object/Describe.h"
#include "engine/physics/Collider.h"
#include "game/core/events/GameEvent.h"

namespace gearlock {

DESCRIBE(WorldMapTankTriggerView) {}
DESCRIBE(WorldMapTriggeredAreaView) { FIELDS(_triggeredEvent); }
DESCRIBE(WorldMapDecorationAnimatorView) { FIELDS(ActionRange); }
DESCRIBE(WorldMapDecorationPrefabView) { FIELDS(_chance, _prefabPath); }

void WorldMapTriggeredAreaView::Setup(Ref<GameEvent> triggeredEvent, float radius) {
  _triggeredEvent = triggeredEvent;
  // A collider that is already there is reused, so a second Setup only changes its radius.
  const Ref<SphereCollider> area = Find<SphereCollider>() ? Find<SphereCollider>() : GetObject().Add<SphereCollider>();
  area->SetRadius(radius);
  area->SetIsTrigger(true);
}

void WorldMapTriggeredAreaView::OnTriggerEntered(Collider& other) {
  if (other.Find<WorldMapTankTriggerView>()) RaiseIfSet(_triggeredEvent);
}

void WorldMapDecorationAnimatorView::OnTriggerEntered(Collider& other) {
  if (!other.Find<WorldMapTankTriggerView>()) return;
  // The upper end of an integer range is left out, hence the + 1: (1, 3) gives 1, 2 or 3.
  FindBelow<Animator>(true)->SetInteger("Action", Random::Current().Range(ActionRange.x, ActionRange.y + 1));
}

void WorldMapDecorationPrefabView::OnTriggerEntered(Collider& other) {
  // The exchange comes second so that other colliders do not use up the only try. A failed roll
  // below does use it up.
  if (!other.Find<WorldMapTankTriggerView>() || std::exchange(_passed, true)) return;
  if (Random::Current().Range(0.0f, 100.0f) > _chance) return;
  if (const Ref<SceneObject> original = AssetStore::Load<SceneObject>(_prefabPath))
    Copy(original, {.parent = &GetObject()});
}

}  // namespace gearlock
