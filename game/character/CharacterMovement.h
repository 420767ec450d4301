#pragma once
#include <limits>
#include <optional>

#include "game/core/Core.h"

namespace engine {
class NavMeshAgent;
class Rigidbody;
}  // namespace engine

namespace gearlock {

class CharacterView;

/// How a hero walks, slides, turns and is pushed. The agent moves the hero over the mesh, or the body while the agent
/// is off.
class CharacterMovement : public Record {
 public:
  /// The directions (-1, 0 or 1 for x and z) in which the hero may not go on, if there are any.
  using MovementLimitCorrection = Callback<std::optional<Vector2>()>;

  explicit CharacterMovement(Ref<CharacterView> hero) : _hero(hero) {}
  void Wake();
  void Start();

  // The steps of a frame.
  void BeginFrame();
  void ManageControl();
  void EndFrame();

  /// On, the agent moves the hero over the mesh; off, the body or a flight does.
  void ToggleAgentMovement(bool toggle);
  /// False when no mesh is near.
  bool ReturnToMesh();
  void HaltMovement();
  /// Stops the body along the floor.
  void HaltBody();
  void SetVelocity(Vector3 velocity);
  Vector3 GetVelocity() const;
  bool IsMoving() const;
  /// As far as the picture allows.
  void ApplyModifiedVelocity(Vector3 velocity);
  void SetAgentSpeed(Vector3 velocity);
  /// A knockback's part of this frame, on top of what else moves the agent.
  void AddPush(Vector3 velocity);
  float GetCurrentPlayerSpeed() const;
  void SetSlipperyState(bool isSlippery) { _isOnSlipperyGround = isSlippery; }
  /// The player is at the controls, and need not be taken along.
  void NotePresence() { _awaitedFor = 0; }

  void UpdateDirectionFromInput();
  void ShowFacing();
  void AlignCharacterToGround();
  float GetYPointAboveGround(float height) const;

  /// How far two heroes may part: along x, and in depth plus height.
  Vector2 characterMaxDistance = Vector2::One() * std::numeric_limits<float>::infinity();
  MovementLimitCorrection movementLimitCorrection;

 private:
  void Accelerate(const Vector3& current);
  void KeepUp();
  void SettleAgentVelocity();
  void UpdateCameraBound();
  void StopAlongFloor();
  bool IsInFlight() const;
  Routine Slide();

  Ref<CharacterView> _hero;
  Ref<NavMeshAgent> _agent;
  Ref<Rigidbody> _rb;
  List<Vector3> agentVelocityBuffer;  // what was asked for in this frame; the agent gets the sum
  Vector2 _push, _lastPush;           // the part of it that is no walking, in this frame and in the one before
  float _awaitedFor = 0;              // seconds that friends were held back since the last press
  float _movementAnimationBlend = 0;
  bool _isJustStartingToMove = false, _isSkidding = false, _isSkiddingBackward = false;
  bool _isOnSlipperyGround = false;
};

}  // namespace gearlock
