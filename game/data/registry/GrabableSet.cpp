/*
 * Keeps the grabable things and answers questions about them by passing the list to the shared
 * helpers in members.
 */
#include "game/data/registry/GrabableSet.h"

#include "engine/object/Describe.h"
#include "game/data/registry/SetQueries.h"
#include "game/gameplay/grab/GrabableComponent.h"

namespace gearlock {

DESCRIBE(GrabableSet) {}

// Only this path goes through AddOnce; code that adds to the public items list directly bypasses
// it.
void GrabableSet::Add(Ref<GrabableComponent> grabable) { members::AddOnce(items, grabable); }

Ref<GrabableComponent> GrabableSet::GetNearestConveyorBelt(const Vector3& initialPosition) const {
  return members::Nearest(items, initialPosition);
}

Ref<GrabableComponent> GrabableSet::GetFurthestConveyorBelt(const Vector3& initialPosition) const {
  return members::Furthest(items, initialPosition);
}

// Draws from the same list as the distance queries, with no filter by kind here.
Ref<GrabableComponent> GrabableSet::GetRandomGrabable() const { return members::PickOne(items); }

List<Ref<GrabableComponent>> GrabableSet::GetArray() const { return members::Living(items); }

}  // namespace gearlock
