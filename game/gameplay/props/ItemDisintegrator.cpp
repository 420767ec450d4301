/*
 * Shrinks grabbable things that enter the trigger to nothing within 0.75 seconds and then destroys
 * them, except on clients. Only objects on the grid's occupying layers count.
 */
#include "game/gameplay/props/ItemDisintegrator.h"

#include "engine/object/Describe.h"
#include "engine/physics/Collider.h"
#include "engine/tween/Tween.h"
#include "game/gameplay/grab/GrabableComponent.h"
#include "game/gameplay/grid/ItemGridPositionManager.h"
#include "game/session/Role.h"

namespace gearlock {

DESCRIBE(ItemDisintegrator) { FIELDS(_sparedTypes); }

void ItemDisintegrator::OnTriggerEntered(Collider& other) {
  const Ref<GrabableComponent> item = other.Find<GrabableComponent>();
  if (!item || Role::IsClient() || !ItemGridPositionManager::OccupyingLayers().Contains(item->GetObject().Layer()))
    return;
  // Spared types are tossed away by a cell size instead, unless somebody is interacting with them.
  if (!_sparedTypes.Contains(item->GetGrabableType()))
    Tween::Scale(item, 0, 0.75f).OnEnd({item.Get(), [item] { Destroy(&item->GetObject()); }});
  else if (!item->IsCurrentlyInteracted())
    item->TossToRandomPositon(ItemGridPositionManager::CellSize());
}

}  // namespace gearlock
