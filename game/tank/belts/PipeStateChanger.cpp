#include "game/tank/belts/PipeStateChanger.h"

#include "engine/net/Describe.h"
#include "engine/tween/Tween.h"
#include "game/core/events/GameEvent.h"
#include "game/core/util/RandomItem.h"
#include "game/data/registry/VariableGetter.h"
#include "game/session/Role.h"
#include "game/tank/belts/ConnectibleObject.h"
#include "game/tank/belts/PipeView.h"

namespace gearlock {

DESCRIBE(PipeStateChanger) {
  FIELDS(visualsParent, pipeView, pipeStates, onStateChange);
  OPERATIONS(Rotate, RotateAction, RotateLeft, RotateRight, RandomizeInitialState, SwitchVisual, HitSound);
  REMOTE(RPC_BroadcastRotate, Host, Clients);
}

void PipeStateChanger::OnWake() {
  compConnectible = FindAbove<ConnectibleObject>(true);
  if (compConnectible) SetRotationState(compConnectible->connectibleState);
}

// Turning.

void PipeStateChanger::Rotate(int direction) {
  if (IsSpawned() && !HasStateAuthority()) return;
  RotateAction(direction);
  if (IsSpawned()) RPC_BroadcastRotate();
}

void PipeStateChanger::RPC_BroadcastRotate() {
  REMOTE_CALL(RPC_BroadcastRotate);
  Answer();
  Swing();
}

void PipeStateChanger::RotateAction(int direction) {
  Answer();
  if (direction == 0)
    RotateRight();
  else
    RotateLeft();
}

void PipeStateChanger::RotateLeft() {
  compConnectible->connectibleState.RotateAntiClockwise();
  OnRotate();
}

void PipeStateChanger::RotateRight() {
  compConnectible->connectibleState.RotateClockwise();
  OnRotate();
}

void PipeStateChanger::OnRotate() {
  Swing();
  StateChanged();
}

void PipeStateChanger::Swing() {
  if (pipeView) pipeView->OnRotate();
  if (!visualsParent) return;
  Tween::KillAllOf(visualsParent);
  visualsParent->SetLocalScale({0.7f, 1.5f, 0.7f});
  visualsParent->SetLocalEulerAngles({0, -20, 0});
  Tween::Scale(visualsParent, 1, 0.3f).SetEase(Ease::OutBack);
  Tween::LocalRotation(visualsParent, {}, 0.15f).SetEase(Ease::OutExpo);
}

void PipeStateChanger::Answer() { HitSound(); }

void PipeStateChanger::HitSound() { RaiseIfSet(VariableGetter::GetRotatedObjectEvent()); }

// Other orientations.

void PipeStateChanger::RandomizeInitialState() {
  if (pipeStates.IsEmpty() || Role::IsClient()) return;
  if (!compConnectible) compConnectible = FindAbove<ConnectibleObject>(true);
  TakeOrientation(Random::Current().Range(0, pipeStates.Count()));
}

void PipeStateChanger::RandomizeIntakeDirection() {
  List<int> candidates;
  for (int i = 0; i < pipeStates.Count(); ++i) {
    const ConnectibleState& state = pipeStates[i].connectibleState;
    if (ConnectibleState::AreSame(state.outwardDirections, compConnectible->outwardDirections()) &&
        !ConnectibleState::AreSame(state.inwardDirections, compConnectible->inwardDirections()))
      candidates.Add(i);
  }
  if (candidates.IsEmpty()) return;
  TakeOrientation(RandomItem(candidates));
}

int PipeStateChanger::Orientation() const { return compConnectible ? IndexOf(compConnectible->connectibleState) : -1; }

void PipeStateChanger::TakeOrientation(int index) {
  if (index < 0 || index >= pipeStates.Count() || !compConnectible) return;
  if (index == Orientation()) return;
  compConnectible->ChangeState(pipeStates[index].connectibleState);
  StateChanged();
}

void PipeStateChanger::StateChanged() {
  SetRotationState(compConnectible->connectibleState);
  onStateChange();
}

// Looks.

int PipeStateChanger::IndexOf(const ConnectibleState& state) const {
  return pipeStates.FindIndex([&](const PipeRotationState& known) { return known.connectibleState.IsEqual(state); });
}

PipeRotationState PipeStateChanger::GetRotationState(const ConnectibleState& state) const {
  const int index = IndexOf(state);
  return index < 0 ? PipeRotationState() : pipeStates[index];
}

void PipeStateChanger::SetRotationState(ConnectibleState state) {
  SwitchVisual(GetRotationState(state).stateVisualGameObject);
}

void PipeStateChanger::SwitchVisual(Ref<SceneObject> visual) {
  if (!visualsParent) return;
  for (const Ref<SceneObject>& child : visualsParent->Children()) child->SetActive(child == visual);
}

}  // namespace gearlock
