#include "game/gameplay/grab/ItemGrabber.h"

#include "engine/object/Describe.h"
#include "engine/physics/Physics.h"
#include "game/battle/effects/SpecialEffects.h"
#include "game/character/CharacterController.h"
#include "game/character/CharacterParameterData.h"
#include "game/character/CharacterView.h"
#include "game/data/registry/GlobalConstant.h"
#include "game/gameplay/grab/AirborneComponent.h"
#include "game/gameplay/grab/GrabableAbsorber.h"
#include "game/gameplay/grab/GrabableComponent.h"
#include "game/gameplay/grid/GrabableIndicator.h"
#include "game/gameplay/grid/GridVisualTester.h"
#include "game/gameplay/grid/ItemGridPositionManager.h"
#include "game/replication/AuthorityHandler.h"
#include "game/replication/CharacterPosSynch.h"
#include "game/session/Role.h"
#include "game/session/spawn/ParentNetworkedObject.h"
#include "game/stage/GameStageManager.h"
#include "game/tank/belts/ConnectibleObject.h"

namespace gearlock {

DESCRIBE(ItemGrabber) {
  FIELDS(itemCarrySlot, gridVisualTemplate, gridVisualTester, indicator, characterController, autoUpdateGridindicator);
  OPERATIONS(ThrowForward, DropToRandomPosition, OnDestroyHeldItem);
}

// The cursor.

void ItemGrabber::OnWake() { Cursor(); }

Ref<GridVisualTester> ItemGrabber::Cursor() {
  if (!gridVisualTester && gridVisualTemplate) {
    const Ref<SceneObject> body = GetObject().Parent();
    gridVisualTester = Copy(gridVisualTemplate, {.parent = body ? body->Parent() : nullptr});
    gridVisualTester->characterController = characterController;
  }
  return gridVisualTester;
}

void ItemGrabber::InitColor(Color color) {
  if (Cursor()) Cursor()->InitBaseColor(color);
}

void ItemGrabber::SetPosSync(Ref<CharacterPosSynch> posSync) {
  _characterPosSync = posSync;
  if (Cursor()) Cursor()->isAllowToShownInNetwork = posSync && posSync->IsAuthorityMine();
}

void ItemGrabber::SetIndicator(bool isShown) {
  if (indicator) indicator->SetActive(isShown);
}

void ItemGrabber::OnUpdate() {
  if (_isHolding && !_heldItem) OnDestroyHeldItem();
  if (!gridVisualTester) return;
  // It would stay beside a friend who aims elsewhere.
  if (!gridVisualTester->IsOwn()) return gridVisualTester->SetVisualActive(false);
  // Empty hands have a cursor while their owner points with it.
  if (!_heldItem) return gridVisualTester->SetVisualActive(!autoUpdateGridindicator);
  if (Vector3 cell; autoUpdateGridindicator && GetDropSnapPosition(charDirection, cell))
    gridVisualTester->SetPosition(cell, false);
  gridVisualTester->SetVisualActive(true);
  UpdateArrowVisual();
}

void ItemGrabber::UpdateArrowVisual() {
  if (!_heldItem || !gridVisualTester || !gridVisualTester->gridVisualArrow) return;
  if (const Ref<ConnectibleObject> piece = _heldItem->FindBelow<ConnectibleObject>(true)) {
    const ConnectibleState& state = piece->connectibleState;
    gridVisualTester->gridVisualArrow->SetVisual(state.InwardDirection(), state.OutwardDirection(), true, true);
  }
}

// Taking.

void ItemGrabber::SetHeldItem(Ref<GrabableComponent> item) {
  _heldItem = item;
  _isHolding = static_cast<bool>(item);
  OnHoldItem(_isHolding);
}

void ItemGrabber::NoteGrabbingNearestItem(Ref<GrabableComponent> grabbedItem) {
  if (grabbedItem && grabbedItem == _heldItem) return;  // the host hears its own answer too
  if (Role::IsClient()) {
    if (grabbedItem) ShowTaking(*grabbedItem);
    const bool isInOtherHands = _heldItem && _heldItem->FindAbove<ParentNetworkedObject>();
    if (_heldItem && !isInOtherHands) _heldItem->Drop();
  }
  SetHeldItem(grabbedItem);
  if (grabbedItem) grabbedItem->Grab(this);
}

void ItemGrabber::ShowTaking(const GrabableComponent& item) const {
  const Vector3 between = Lerp(item.Position(), Position(), 0.5f);
  SpecialEffects::GetEffect(between + Vector3::Up() * CharacterParameterData::instance()->thrownItemYPosition, 1);
}

void ItemGrabber::GrabItem(Ref<GrabableComponent> grabbedItem, Ref<SceneObject> parent) {
  NoteGrabbingNearestItem(grabbedItem);
  if (!grabbedItem) return;
  if (Role::IsConnected()) {
    if (const Ref<AuthorityHandler> handler = grabbedItem->authorityHandler())
      handler->SetAuthority(Role::LocalPlayer());
    if (characterController && characterController->ParentGrabNetworked())
      parent = &characterController->ParentGrabNetworked()->GetObject();
  }
  grabbedItem->GetObject().SetParent(parent ? parent : itemCarrySlot);
  grabbedItem->GetObject().SetLocalPosition({});
  grabbedItem->GetObject().SetLocalScale(Vector3::One());  // whoever is in a portal is small just now
  ShowTaking(*grabbedItem);
}

bool ItemGrabber::TryToGrabItemOnChild() {
  const Ref<GrabableComponent> item = itemCarrySlot ? itemCarrySlot->FindBelow<GrabableComponent>(true) : nullptr;
  if (!item) return false;
  GrabItem(item);
  return true;
}

void ItemGrabber::OnTriggerEntered(Collider& other) {
  if (Role::IsClient()) return;
  const Ref<GrabableComponent> item = other.FindBelow<GrabableComponent>();
  if (_heldItem || !item || item->IsHarmful() || item->isInteracted) return;
  if (characterController) {
    // Heroes catch what others throw: not their own throw to the next cell, nor what lies where a portal shrinks them.
    if (!item->airborne() || item->GetLastGrabber() == this) return;
    // Nor what comes down into the machine beside them.
    const auto machine = GrabableAbsorber::GetAbsorberOnPosition(ItemGridPositionManager::Snap(item->Position()));
    if (machine && machine->isAccepting(item->GetGrabableType())) return;
  }
  GrabItem(item);
  onReceiveTossedItem();
}

bool ItemGrabber::RotateCarriedObject(int direction) {
  if (_heldItem) _heldItem->Rotate(direction);
  UpdateArrowVisual();
  return false;
}

// Letting go.

template <class Send>
bool ItemGrabber::LetGo(Send&& send) {
  const Ref<GrabableComponent> item = _heldItem;
  if (!item) return false;
  item->Drop();
  // Before it is sent: that lands an item that was caught in flight, and whoever is hit by it may hit back.
  SetHeldItem(nullptr);
  if (item) send(*item);
  return true;
}

Ref<GrabableComponent> ItemGrabber::ReleaseItem() {
  const Ref<GrabableComponent> item = _heldItem;
  if (item && GameStageManager::currentActiveStage()) item->Drop();
  SetHeldItem(nullptr);
  return item;
}

bool ItemGrabber::TryDropHeldItem(Vector2 direction) {
  return LetGo([&](GrabableComponent& item) {
    const Ref<CharacterParameterData> tuning = CharacterParameterData::instance();
    const Vector3 way(direction.x, tuning->dropItemVerticalSpeed, direction.y);
    AirborneComponent::ApplyThrow(item.GetTransform(), way * tuning->dropItemHorizontalSpeed, 0);
  });
}

bool ItemGrabber::GetDropSnapPosition(Vector2 direction, Vector3& snap) const {
  const Vector2 ahead = direction * CharacterParameterData::instance()->snapDropDistance;
  const CastHit ground =
      Physics::RayCast(Position() + Vector3(ahead.x, 1, ahead.y), Vector3::Down(), 2, LayerMask::Of({"Ground"}));
  snap = ground ? ItemGridPositionManager::Snap(ground.point) : Vector3();
  return static_cast<bool>(ground);
}

bool ItemGrabber::TrySnapDropHeldItem(Vector2 direction) {
  Vector3 cell;
  return GetDropSnapPosition(direction, cell) && DropAction(cell);
}

bool ItemGrabber::DropAction(Vector3 target) { return DropAction(target, target); }

bool ItemGrabber::DropAction(Vector3 target, Vector3& droppedItemPosition) {
  droppedItemPosition = {};
  return LetGo([&](GrabableComponent& item) {
    droppedItemPosition = ItemGridPositionManager::Snap(target);
    AirborneComponent::ApplySnapToPosition(item.GetTransform(), droppedItemPosition);
  });
}

void ItemGrabber::ThrowToPosition(Vector3 target) {
  LetGo([&](GrabableComponent& item) { item.TossToPosition(target); });
}

void ItemGrabber::ThrowForward() {
  LetGo([&](GrabableComponent& item) { item.TossForward(charDirection); });
}

void ItemGrabber::DropToRandomPosition(bool) {
  LetGo([](GrabableComponent& item) { item.TossToRandomPositon(GlobalConstant::instance()->gridSize * 2.8f); });
}

void ItemGrabber::OnDestroyHeldItem() {
  onDestroyHeldItem();
  SetHeldItem(nullptr);
}

}  // namespace gearlock
