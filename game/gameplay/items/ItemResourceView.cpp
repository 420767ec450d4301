/*
 * Shows one projectile inside a tank and carries it from belt to belt, to the floor or back to the
 * pool. Init binds a pooled view to a model; from then on, a view without a handler looks for a
 * belt underneath and otherwise starts a toss. A toss that runs its course ends on a belt or on
 * the floor, where the projectile turns into enemies or counts as fired. The link to a handler is
 * kept on both sides, so changes go through AssignItemToHandler and RemoveCurrentHandler.
 */
#include "game/gameplay/items/ItemResourceView.h"

#include "engine/physics/Physics.h"
#include "game/battle/buffs/TankBuff.h"
#include "game/core/events/GameEvent.h"
#include "game/core/events/TypedEvents.h"
#include "game/core/pool/GlobalPool.h"
#include "game/core/ui/AtlasPicker.h"
#include "game/data/definitions/DifficultySettingExtension.h"
#include "game/data/registry/GlobalConstant.h"
#include "game/data/registry/ItemResourceSet.h"
#include "game/data/registry/ModifierExtension.h"
#include "game/data/registry/VariableGetter.h"
#include "game/enemy/EnemyBehaviour.h"
#include "game/enemy/EnemyBehaviourManager.h"
#include "game/gameplay/items/ItemColorView.h"
#include "game/presentation/effects/VFXSpawner.h"
#include "game/replication/ProjectileMgrRPC.h"
#include "game/tank/belts/BeltSystemManagerSetting.h"
#include "game/tank/belts/IItemResourceHandler.h"

namespace gearlock {

DESCRIBE(ItemResourceView) {
  FIELDS(_colorView, _spritePicker, eventItemUsed, _eventItemFallToGround, _fallToGroundParticle);
  OPERATIONS(Upgrade, Consume, TossByDirection);
}

namespace {

constexpr float kTossTilt = 20;  // degrees

/// The share of a fall that one frame takes.
float FallStep() {
  // With a frame of 0.02 s, a multiplier of 1 and a duration of 0.5 s, the step is 0.04, so a fall
  // takes about 25 frames.
  return Time::Delta() * DifficultySettingExtension::CurrentSetting()->ConveyorBeltSpeedMultiplier /
         GlobalConstant::instance()->itemResourceFallDuration;
}

Vector3 OnArc(const Vector3& start, const Vector3& target, float share) {
  const GlobalConstant& rules = *GlobalConstant::instance();
  return Lerp(start, target, share) +
         Vector3::Up() * (rules.itemResTossHeight * rules.itemResTossCurve.Evaluate(share));
}

}  // namespace

Ref<ItemResourceView> ItemResourceView::FetchPooledResourceItem(Ref<ItemResourceData> itemTemplate) {
  const Ref<SceneObject> object = GlobalPool::Instance->Fetch(GlobalConstant::instance()->projectilePrefabOnTank);
  const Ref<ItemResourceView> view = object->Find<ItemResourceView>();
  // Init comes before the relay is told, so the object already has its model when it is announced.
  view->Init(Make<ItemResourceModel>(itemTemplate, true));
  if (const auto relay = ProjectileMgrRPC::OnHost()) relay->SpawnAmmoViewNetwork(object);
  return view;
}

void ItemResourceView::PostAwake() { sphereCol = Find<SphereCollider>(); }

void ItemResourceView::OnEnabled() {
  GlobalConstant::instance()->itemResInactiveSet->Remove(this);
  GlobalConstant::instance()->itemResActiveSet->Add(this);
}

void ItemResourceView::OnDisabled() {
  for (const Ref<SceneObject>& effect : std::exchange(debuffEffects, {})) Destroy(effect);  // and their mirrors
  GlobalConstant::instance()->itemResActiveSet->Remove(this);
  if (!IsBeingDestroyed()) GlobalConstant::instance()->itemResInactiveSet->Add(this);
  RemoveCurrentHandler();
  StopListening();
}

// A view destroyed while pooled went into the inactive set when it was disabled, so it has to be
// taken out here.
void ItemResourceView::OnDestroyed() { GlobalConstant::instance()->itemResInactiveSet->Remove(this); }

// A pooled view can bring leftovers of its last use: a running shrink, the swallowed flag, a
// reduced scale, a tilt. They are cleared before the new data is bound.
void ItemResourceView::Init(Shared<ItemResourceModel> model) {
  StopAllRoutines();
  _isBeingSwallowed = false;
  GetObject().SetLocalScale(Vector3::One());
  Straighten();
  SetBaseModel(model);
  StopListening();
  // Remembered apart from the model, so that StopListening unregisters from the data it registered
  // with even after the model has changed.
  _listenedData = model->Data;
  _listenedData->RegisterOnAddingVFXSpawner({this, &Self::ExecuteVFXSpawnerOnInstanceData});
}

void ItemResourceView::StopListening() {
  if (const auto data = std::exchange(_listenedData, nullptr))
    data->UnregisterOnAddingVFXSpawner({this, &Self::ExecuteVFXSpawnerOnInstanceData});
}

void ItemResourceView::Invalidate() {
  if (const auto model = BaseModel().As<ItemResourceModel>()) {
    _model = model;
    UpdateProjectileVisual();
  }
  BaseView::Invalidate();
}

void ItemResourceView::UpdateProjectileVisual() {
  if (_spritePicker) _spritePicker->ChangeSprite(GetData()->currentData->TankSpriteName);
  if (_colorView) _colorView->Init(_model);
  for (const Ref<SceneObject>& effect : std::exchange(debuffEffects, {})) Destroy(effect);
  for (const Ref<TankBuff>& debuff : GetData()->Debuffs)
    if (debuff && debuff->vfxEffectOnBelt)
      debuffEffects.Add(
          Copy(debuff->vfxEffectOnBelt, {.parent = &GetObject(), .position = Position(), .rotation = Quaternion()}));
}

void ItemResourceView::ExecuteVFXSpawnerOnInstanceData() {
  const Ref<VFXSpawner> spawner = Find<VFXSpawner>();
  // Taking the list empties it, so without a spawner the gathered effects are dropped.
  for (const Shared<VFXSpawnerData>& effect : GetData()->TakeDelayedVFXSpawn())
    if (spawner) spawner->ExecuteSpawnerData(effect);
}

void ItemResourceView::Spawn() {
  SetEnabled(true);
  if (!_spritePicker) return;
  spawnTween.Kill();
  spawnTween = Tween::Scale(_spritePicker, 1, GlobalConstant::instance()->itemResourceSpawnDuration)
                   .SetFrom(Vector3::Zero())
                   .SetEase(Ease::OutBack);
}

bool ItemResourceView::Upgrade() {
  const Ref<ItemResourceData> next = GetData()->currentData->upgradableInto;
  if (!next) return false;
  GetData()->ChangeTo(next);
  UpdateProjectileVisual();
  return true;
}

// Handlers.

void ItemResourceView::AssignItemToHandler(Ref<IItemResourceHandler> newHandler) {
  if (currentHandler == newHandler) return;
  // The old handler lets go before the new one takes over, and currentHandler is set before
  // AddItemResources so that a handler calling back sees the new state. Straighten turns the
  // collider on again, which a stopped toss has left off.
  RemoveCurrentHandler();
  tossCoroutine.Stop();
  Straighten();
  currentHandler = newHandler;
  newHandler->AddItemResources(this);
}

void ItemResourceView::RemoveHandler(Ref<IItemResourceHandler> handler) {
  if (currentHandler == handler) RemoveCurrentHandler();
}

void ItemResourceView::RemoveCurrentHandler() {
  // Cleared before the handler is called, so a call back into RemoveHandler finds nothing to
  // remove and cannot recurse.
  if (const auto handler = std::exchange(currentHandler, nullptr)) handler->RemoveItemResource(this);
}

/// Undoes what a toss does to its looks and its collider.
void ItemResourceView::Straighten() {
  Tilt(0);
  if (sphereCol) sphereCol->SetEnabled(true);
  // A running spawn tween owns the scale; setting it here would cut into its growth.
  if (_spritePicker && !spawnTween.IsActive()) _spritePicker->GetObject().SetLocalScale(Vector3::One());
}

void ItemResourceView::Tilt(float degrees) {
  if (_colorView) _colorView->GetObject().SetLocalEulerAngles({0, 0, degrees});
}

// Falling.

void ItemResourceView::OnUpdate() {
  if (!_model || currentHandler || _isBeingSwallowed || tossCoroutine.IsRunning()) return;
  if (!CatchBeltUnderneath()) TossByDirection({});
}

bool ItemResourceView::CatchBeltUnderneath() {
  // The ray starts 1.5 above the view and is 5 long, so it reaches 3.5 below. Hits without a
  // handler are passed over.
  for (const CastHit& hit : Physics::RayCastAll(Position() + Vector3::Up() * 1.5f, Vector3::Down(), 5)) {
    if (const auto handler = hit.collider->Find<IItemResourceHandler>()) {
      AssignItemToHandler(handler);
      return true;
    }
  }
  return false;
}

void ItemResourceView::TossByDirection(Vector3 direction) {
  TossToPosition({Position().x + direction.x, 0, Position().z + direction.z});
}

void ItemResourceView::TossToPosition(Vector3 target) {
  if (!GetObject().IsActiveInHierarchy()) return;
  tossCoroutine.Stop();
  tossCoroutine = StartRoutine(Toss(target));
}

Routine ItemResourceView::Toss(Vector3 target) {
  RemoveCurrentHandler();
  if (sphereCol) sphereCol->SetEnabled(false);
  const Vector3 start = Position();
  Tilt(target.x < start.x ? kTossTilt : -kTossTilt);

  const float catchingHeight = target.y + BeltSystemManagerSetting::Instance()->beltHeight;
  for (float share = 0; share < 1; share += FallStep()) {
    SetPosition(OnArc(start, target, share));
    // Catching waits for the second half of the arc and for belt height; otherwise the belt that
    // it has just left could take it back at once.
    if (share > 0.5f && Position().y < catchingHeight && CatchBeltUnderneath()) co_return;
    co_await NextFrame();
  }
  // The last step can jump from, say, 0.98 past 1 and leave the loop, so the end point is set
  // explicitly.
  SetPosition(OnArc(start, target, 1));
  if (!CatchBeltUnderneath()) LandOnFloor();
}

void ItemResourceView::LandOnFloor() {
  const int additional = ModifierExtension::GetWholeSum("Projectile Fall Additional Monster");
  // Runs once more than the bonus: 2 gives three spawns, and 0 or a negative sum still gives one.
  for (int i = 0; i <= std::max(0, additional); ++i) SpawnEnemy();
  if (_fallToGroundParticle) {
    const Ref<SceneObject> dust =
        Copy(_fallToGroundParticle, {.parent = GetObject().Parent(), .position = Position(), .rotation = Quaternion()});
    if (const auto relay = ProjectileMgrRPC::OnHost())
      relay->SpawnVFXNetwork(dust, _fallToGroundParticle->Name(), true);
  }
  GlobalPool::Instance->ReturnToPool(&GetObject());
  RaiseIfSet(_eventItemFallToGround);
}

void ItemResourceView::SpawnEnemy() {
  const Shared<ItemResourceInstanceData> data = GetData();
  const HeldItemData kind = data->currentData;  // becoming an enemy resets the card
  Ref<EnemyBehaviour> enemy;
  if (!kind->SpawnedEnemyName.empty())
    enemy = EnemyBehaviourManager::SpawnEnemyWithRandomPosition(kind->SpawnedEnemyName, Position());
  if (enemy) {
    RaiseIfSet(VariableGetter::GetItemDroppedTrigger());
    enemy->SetEnemyItem(data);
  }
  RaiseIfSet(eventItemUsed, kind);
  // With no enemy to carry the card on, its owner hears at once that it was fired.
  if (!enemy) data->Fired();
}

// Being swallowed.

void ItemResourceView::ShrinkAnimation() {
  // The flag keeps OnUpdate from tossing the view while it shrinks; Init clears it.
  _isBeingSwallowed = true;
  tossCoroutine.Stop();
  StartRoutine(Shrink());
}

Routine ItemResourceView::Shrink() {
  for (float share = 0; share < 1; share += FallStep()) {
    GetObject().SetLocalScale(Vector3::One() * GlobalConstant::instance()->itemResAbsorbedCurve.Evaluate(share));
    co_await NextFrame();
  }
}

void ItemResourceView::Consume() {
  // Held locally, so that the data can still send its notice after the view has gone back to the
  // pool.
  const Shared<ItemResourceInstanceData> data = GetData();
  RaiseIfSet(eventItemUsed, HeldItemData(data->currentData));
  GlobalPool::Instance->ReturnToPool(&GetObject());
  data->Fired();
}

}  // namespace gearlock
