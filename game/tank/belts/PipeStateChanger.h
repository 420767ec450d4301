#pragma once
#include "engine/net/NetworkBehaviour.h"
#include "game/tank/belts/ConnectibleDirection.h"

namespace gearlock {

class ConnectibleObject;
class PipeView;

struct PipeRotationState {
  Ref<SceneObject> stateVisualGameObject;
  ConnectibleState connectibleState;
  ENGINE_STRUCT(PipeRotationState, stateVisualGameObject, connectibleState)
};

/// The ways in which a piece can lie, each with a look of its own. It stands on a child of the piece.
class PipeStateChanger : public NetworkBehaviour {
  ENGINE_CLASS(PipeStateChanger, NetworkBehaviour)

 public:
  /// On every peer; the host alone can. 0 is clockwise.
  void Rotate(int direction);
  void RotateAction(int direction);
  void RotateLeft();
  void RotateRight();
  void OnRotate();

  void RandomizeInitialState();
  /// Takes items from another side and gives them to the same.
  void RandomizeIntakeDirection();

  /// Shows the look of that state and changes nothing else.
  void SetRotationState(ConnectibleState state);
  /// An empty one when the piece can't lie so.
  PipeRotationState GetRotationState(const ConnectibleState& state) const;
  void SwitchVisual(Ref<SceneObject> visual);
  void HitSound();
  void SetOnStateChange(Callback<void()> listener) { onStateChange += listener; }

  void RPC_BroadcastRotate();
  void RPC_IntakeDirection(int stateIndex);

 private:
  void OnWake() override;
  void OnSpawned() override;
  int IndexOf(const ConnectibleState& state) const;
  void TakeOrientation(int index);
  void StateChanged();
  void ShareOrientation();
  void FollowHost();

  Ref<SceneObject> visualsParent;
  Ref<PipeView> pipeView;
  List<PipeRotationState> pipeStates;
  WiredEvent<> onStateChange;

  Replicated<int> rotateDirection;
  Replicated<int> _orientation{-1};  // the place in `pipeStates`, for peers that have missed the calls
  Ref<ConnectibleObject> compConnectible;
};

}  // namespace gearlock
