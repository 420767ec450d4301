/*
 * Takes in projectiles at a trigger, keeps at most one waiting, and pairs it with the next. The
 * trigger reduces each view to its kind, returns the view to the pool and has all peers play the
 * squash, while Buffer decides what comes out and Spawn delivers it a second later.
 */
#include "game/gameplay/props/ItemCombiner.h"

#include "engine/net/Describe.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "engine/tween/Tween.h"
#include "game/core/pool/GlobalPool.h"
#include "game/data/definitions/ProjectileDatabase.h"
#include "game/data/registry/VariableGetter.h"
#include "game/gameplay/grid/ItemGridPositionManager.h"
#include "game/gameplay/items/ItemResourceInstanceData.h"
#include "game/gameplay/items/ItemResourceView.h"

namespace gearlock {

DESCRIBE(ItemRecipePool) { FIELDS(recipesAvailable); }

// An entry without a result doesn't end the search; a later one for the same pair can still match.
Ref<ItemResourceData> ItemRecipePool::ResultOf(const Ref<ItemResourceData>& a, const Ref<ItemResourceData>& b) const {
  for (const ItemRecipe& recipe : recipesAvailable) {
    const bool fits =
        (recipe.material1 == a && recipe.material2 == b) || (recipe.material1 == b && recipe.material2 == a);
    if (fits && recipe.result) return recipe.result;
  }
  return {};
}

DESCRIBE(ItemCombiner) {
  FIELDS(dispensingPlatform, objectBody, itemRecipePool, _onSquash);
  REQUIRED(dispensingPlatform, objectBody, itemRecipePool);
  OPERATIONS(Buffer);
  REMOTE(RPCSquash, Host, Everyone);
}

void ItemCombiner::OnTriggerEntered(Collider& other) {
  const Ref<ItemResourceView> item = other.Find<ItemResourceView>();
  if (!item || !item->IsActiveAndEnabled() || !item->GetData()) return;
  // Recipes name the kinds themselves, and a shot that was upgraded on its way holds a copy of its new one.
  ItemResourceInstanceData& data = *item->GetData();
  // The database turns the copy back into the shared kind by its ID. If it knows none, the kind
  // that the shot started as is used.
  const Ref<ItemResourceData> kind = VariableGetter::GetProjectileDatabase()->Get(data.currentData->GetID());
  Buffer(kind ? kind : data.initialData);
  data.Merged();
  item->RemoveCurrentHandler();
  GlobalPool::Instance->ReturnToPool(&item->GetObject());
  RPCSquash();
}

void ItemCombiner::RPCSquash() {
  REMOTE_CALL(RPCSquash);
  _onSquash();
  Sequence::New().Append(Tween::Scale(objectBody, {1.2f, 0.5f, 1}, 0.25f)).Append(Tween::Scale(objectBody, 1, 0.25f));
}

// The newcomer takes the waiting place before anything is decided. With A waiting and B arriving,
// a recipe empties the place and sends out the result; without one, B stays and A comes out. A
// first arrival just waits.
void ItemCombiner::Buffer(Ref<ItemResourceData> item) {
  const HeldItemData first = std::exchange(_waiting, item);
  if (!first) return;
  const Ref<ItemResourceData> result = itemRecipePool->ResultOf(first, item);
  if (result) _waiting = nullptr;
  StartRoutine(Spawn(result ? HeldItemData(result) : first));
}

// The ray starts 5 above the platform and is 6 long, so it finds surfaces down to 1 below it. A
// hit is snapped to the grid; otherwise the item appears at the platform itself.
Routine ItemCombiner::Spawn(HeldItemData itemData) {
  co_await Seconds(1);
  const Vector3 platform = Outlet();
  const CastHit hit = Physics::RayCast(platform + Vector3::Up() * 5, Vector3::Down(), 6,
                                       LayerMask::Of({"Ground", "Default", "ConveyorBelt"}));
  ItemResourceView::FetchPooledResourceItem(itemData)->SetPosition(hit ? ItemGridPositionManager::Snap(hit.point)
                                                                       : platform);
}

}  // namespace gearlock
