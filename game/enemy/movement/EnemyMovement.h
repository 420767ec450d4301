#pragma once
#include "engine/scene/Activity.h"
#include "game/core/Core.h"

namespace gearlock {

class EnemyBehaviour;

/// How an enemy walks, faces, is pushed and leaves the floor. Its agent moves it, or its body while the agent is off.
class EnemyMovement : public Record {
 public:
  explicit EnemyMovement(EnemyBehaviour& enemy) : _enemy(enemy) {}

  /// Scaled by the battle's effects and the difficulty.
  void SetSpeed(float speed);
  /// For this life.
  void SetDefaultSpeed(float speed);
  void SetDestination(Vector3 position);
  /// How far it wanders.
  void InitOverrideData(float extent);
  /// To the target, on the side that the chase offset asks for.
  void HeadForTarget();
  /// Also when there is no mesh to walk on.
  bool HasArrived() const;
  /// Waits for the end of the present path, and clears it. Gives up when others keep the enemy from getting there.
  Routine Arrival();
  /// Like Arrival, but ends at once when the path doesn't lead all the way.
  Routine RunTo(Vector3 destination);

  /// Ignored while a path sets the direction.
  void SetDirection(Vector2 direction);
  /// Clears the path for it.
  void Face(const Vector3& point);
  void UpdateFacing();

  /// What is asked for within one frame adds up.
  void SetVelocity(const Vector3& velocity);
  void ApplyVelocity();
  void Knockback(const Vector3& speed);
  bool IsKnockedBack() const { return _kbCoroutine.IsRunning(); }

  void ToggleWalkmapAgent(bool isOn);
  void SetWalkmapAgentPos(Vector3 position);
  void AdjustAgentPosition(float reach = 10);
  void DetectAirborne();
  void SetAirborneEnabled(bool isEnabled) { isAirborneDetectionEnabled = isEnabled; }
  void SetTileBlockade(bool isBlocking);
  bool IsBlockingTile() const;
  /// Whoever moves the enemy through the air begins with this. When the flight ends, however it does, the enemy is back
  /// on its feet on the nearest point of the mesh.
  void TakeOff(Activity& flight);
  /// On an arc, after a take-off.
  Routine JumpTo(Vector3 target);
  void BackOnFeet();

  bool isAirborne = false, isAirborneDetectionEnabled = false;
  float colliderWidth = 0;  // half of it

 private:
  Routine Slide(Vector2 speed);

  EnemyBehaviour& _enemy;
  std::optional<Vector3> _velocity;
  Routine _kbCoroutine;
  Ref<SceneObject> currentTileBlockade;
};

}  // namespace gearlock
