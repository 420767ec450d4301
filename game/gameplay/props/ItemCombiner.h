#pragma once
#include "engine/net/NetworkBehaviour.h"
#include "game/gameplay/items/ItemResourceData.h"

namespace gearlock {

class ItemRecipePool : public DataAsset {
  ENGINE_CLASS(ItemRecipePool, DataAsset)

 public:
  /// Of the first recipe that takes both, in either order; none when there is none.
  Ref<ItemResourceData> ResultOf(const Ref<ItemResourceData>& a, const Ref<ItemResourceData>& b) const;

  List<ItemRecipe> recipesAvailable;
};

/// Swallows the projectiles that reach its trigger and makes one of every two that fit a recipe. Of two that don't,
/// the older comes out again.
class ItemCombiner : public NetworkBehaviour {
  ENGINE_CLASS(ItemCombiner, NetworkBehaviour)

 public:
  static const List<Ref<ItemCombiner>>& Active() { return *_active; }

  void Buffer(Ref<ItemResourceData> item);
  Vector3 Outlet() const { return dispensingPlatform->Position(); }

 private:
  void OnEnabled() override { _active->Add(this); }
  void OnDisabled() override { _active->Remove(this); }
  void OnTriggerEntered(Collider& other) override;
  void RPCSquash();
  Routine Spawn(HeldItemData itemData);

  Ref<SceneObject> dispensingPlatform;  // over the cell where results come out
  Ref<SceneObject> objectBody;
  Ref<ItemRecipePool> itemRecipePool;
  WiredEvent<> _onSquash;  // on all peers

  static inline GameLocal<List<Ref<ItemCombiner>>> _active;
  HeldItemData _waiting;
};

}  // namespace gearlock
