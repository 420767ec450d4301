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
  /// 0 is clockwise. In a session the host alone can.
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

  /// The present one's place in `pipeStates`, or -1.
  int Orientation() const;
  void TakeOrientation(int index);

  /// What clients see and hear of a turn, beside the new orientation.
  void RPC_BroadcastRotate();

 private:
  void OnWake() override;
  int IndexOf(const ConnectibleState& state) const;
  void StateChanged();
  void Answer();
  void Swing();

  Ref<SceneObject> visualsParent;
  Ref<PipeView> pipeView;
  List<PipeRotationState> pipeStates;
  WiredEvent<> onStateChange;

  Ref<ConnectibleObject> compConnectible;
};

}  // namespace gearlock
