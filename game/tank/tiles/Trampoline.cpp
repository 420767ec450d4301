/*
 * Tosses an arriving item onward in the direction it was travelling, and announces its own
 * landings. While enabled it is listed both as an item handler and among the active trampolines,
 * and OnDisabled must undo both. On clients it also switches its navigation obstacle according to
 * its movement.
 */
#include "game/tank/tiles/Trampoline.h"

#include "engine/animation/Animator.h"
#include "engine/navigation/NavMeshObstacle.h"
#include "engine/net/NetworkAnimator.h"
#include "engine/object/Describe.h"
#include "game/core/events/GameEvent.h"
#include "game/gameplay/grab/GrabableComponent.h"
#include "game/gameplay/grid/ItemGridPositionManager.h"
#include "game/gameplay/items/ItemDispenserView.h"
#include "game/gameplay/items/ItemResourceView.h"
#include "game/session/Role.h"

namespace gearlock {

DESCRIBE(Trampoline) {
  FIELDS(_animator, _eventOnBouncingObject, _eventOnGrounded, _eventOnLandingInFrontOfDispenser, _isTutorialMode);
  OPERATIONS(OnLanding, SetTutorialMode);
}

void Trampoline::OnEnabled() {
  AddActiveHandlerSet(this);
  _activeTrampolines->Add(this);
}

/// A guest's copy glides after the host's, and would push away the hero who has just put it down.
void Trampoline::OnUpdate() {
  if (!Role::IsClient()) return;
  constexpr float kStep = 0.01f;
  // The exchange stores the new place and yields last frame's: a shift of 0.02 turns the obstacle
  // off, one of 0.005 counts as rest.
  const bool hasMoved = Distance(std::exchange(_place, Position()), Position()) > kStep;
  Find<NavMeshObstacle>()->SetEnabled(!hasMoved && !Find<GrabableComponent>()->IsCurrentlyInteracted());
}

void Trampoline::OnDisabled() {
  RemoveActiveHandlerSet(this);
  _activeTrampolines->Remove(this);
}

void Trampoline::AddItemResources(Ref<ItemResourceView> item) {
  constexpr float kDeadCentre = 0.01f;
  const Vector3 from = item->Position() - Position();
  Vector3 onward;
  // The longer axis decides the way, and a tie goes to z. An item at x 1, z 0.3 is sent two cells
  // towards negative x; one within 0.01 of the centre on both axes gets no direction and is tossed
  // to the trampoline's own position.
  if (std::abs(from.x) > std::max(std::abs(from.z), kDeadCentre))
    onward.x = from.x > 0 ? -1 : 1;
  else if (std::abs(from.z) > kDeadCentre)
    onward.z = from.z > 0 ? -1 : 1;

  // Once spawned, the trigger goes through the network animator; the local animator is only the
  // fallback.
  if (const Ref<NetworkAnimator> shared = Find<NetworkAnimator>(); shared && shared->IsSpawned())
    shared->SetTrigger("Activated");
  else if (_animator)
    _animator->SetTrigger("Activated");
  item->TossToPosition(Position() + onward * 2 * ItemGridPositionManager::CellSize());
  RaiseIfSet(_eventOnBouncingObject);
}

void Trampoline::OnLanding() {
  RaiseIfSet(_eventOnGrounded);
  const Ref<ItemDispenserView> dispenser = _isTutorialMode ? ItemDispenserView::GetRandomActiveDispenser() : nullptr;
  if (dispenser &&
      dispenser->GetNextEmptyGridPositionAfterStatics() == ItemGridPositionManager::GetIntGridPositionAt(Position()))
    RaiseIfSet(_eventOnLandingInFrontOfDispenser);
}

}  // namespace gearlock
