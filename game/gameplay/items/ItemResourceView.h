#pragma once
#include "engine/tween/Tween.h"
#include "game/core/ui/BaseView.h"
#include "game/gameplay/items/ItemResourceInstanceData.h"

namespace engine {
class SphereCollider;
}

namespace gearlock {

class AtlasPicker;
class GameEvent;
class GameEventItemRes;
class IItemResourceHandler;
class ItemColorView;

/// A projectile inside the tank. A belt or machine holds it; without one it falls to the floor, where it is lost or
/// turns into an enemy. Only the host has these; clients see mirrors.
class ItemResourceView : public BaseView {
  ENGINE_CLASS(ItemResourceView, BaseView)

 public:
  /// From the pool, showing a new projectile of that kind.
  static Ref<ItemResourceView> FetchPooledResourceItem(Ref<ItemResourceData> itemTemplate);

  void Init(Shared<ItemResourceModel> model);
  void Invalidate() override;
  void UpdateProjectileVisual();
  Shared<ItemResourceInstanceData> GetData() const { return _model ? _model->Data : nullptr; }
  Ref<ItemColorView> ColorView() const { return _colorView; }

  /// Grows out of nothing, where it is.
  void Spawn();
  /// False when it is the last of its chain.
  bool Upgrade();

  Ref<IItemResourceHandler> CurrentHandler() const { return currentHandler; }
  void AssignItemToHandler(Ref<IItemResourceHandler> newHandler);
  /// Only if that is its handler.
  void RemoveHandler(Ref<IItemResourceHandler> handler);
  void RemoveCurrentHandler();

  void TossByDirection(Vector3 direction);
  void TossToPosition(Vector3 target);

  /// A machine swallows it: from now on it doesn't fall, and nothing else catches it.
  void ShrinkAnimation();
  bool IsBeingSwallowed() const { return _isBeingSwallowed; }
  /// Uses it up.
  void Consume();
  void SpawnEnemy();
  void ExecuteVFXSpawnerOnInstanceData();

 private:
  void PostAwake() override;
  void OnEnabled() override;
  void OnDisabled() override;
  void OnDestroyed() override;
  void OnUpdate() override;

  void StopListening();
  void Straighten();
  void Tilt(float degrees);
  bool CatchBeltUnderneath();
  Routine Toss(Vector3 target);
  void LandOnFloor();
  Routine Shrink();

  Ref<ItemColorView> _colorView;
  Ref<AtlasPicker> _spritePicker;
  Ref<GameEventItemRes> eventItemUsed;
  Ref<GameEvent> _eventItemFallToGround;
  Ref<SceneObject> _fallToGroundParticle;

  Shared<ItemResourceModel> _model;
  Ref<SphereCollider> sphereCol;
  Ref<IItemResourceHandler> currentHandler;
  Shared<ItemResourceInstanceData> _listenedData;
  Tween spawnTween;
  Routine tossCoroutine;
  bool _isBeingSwallowed = false;
  List<Ref<SceneObject>> debuffEffects;
};

using ItemResViewEvent = WiredEvent<Ref<ItemResourceView>>;

}  // namespace gearlock
