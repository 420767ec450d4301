#pragma once
#include "engine/navigation/NavMesh.h"
#include "engine/scene/Component.h"

namespace engine {

/// Walks its object over the navigation mesh, once a frame after the physics steps. A body on the object should then be
/// kinematic. Switching it off and on attaches it to the mesh anew.
class NavMeshAgent : public Component {
  ENGINE_CLASS(NavMeshAgent, Component)

 public:
  bool IsOnNavMesh() const { return _isOnMesh; }
  /// No mesh here has links, so this is always false.
  bool IsOnOffMeshLink() const { return false; }

  /// False when the agent is off or not on the mesh. The path is there by the next frame.
  bool SetDestination(const Vector3& destination);
  Vector3 Destination() const { return _destination; }
  bool IsPathPending() const { return _isPending; }
  bool HasPath() const { return _hasPath; }
  NavMeshPathStatus PathStatus() const { return _path.status; }
  const NavMeshPath& Path() const { return _path; }
  bool SetPath(const NavMeshPath& path);
  /// Where it would walk to without walking.
  NavMeshPath CalculatePath(const Vector3& target) const;
  /// Keeps the velocity, which then fades.
  void ResetPath();
  /// The corner it is heading for.
  Vector3 SteeringTarget() const;
  /// Along the path; infinite while the path is pending, 0 without one.
  float RemainingDistance() const;
  /// It stands as near to its destination as it should, or has none.
  bool HasArrived() const;
  /// For how many seconds others have kept it from getting on.
  float HeldUpFor() const;

  bool IsStopped() const { return _isStopped; }
  void SetIsStopped(bool isStopped) { _isStopped = isStopped; }

  /// Reads back as written, and moves the agent in its next step instead of the path.
  Vector3 Velocity() const { return _velocity; }
  void SetVelocity(const Vector3& velocity);

  /// Puts it on the mesh near a point, its path cleared. False when there is no mesh there; then nothing changes.
  bool Warp(const Vector3& position);
  /// A step besides the path, kept on the mesh.
  void Move(const Vector3& way);

  float Speed() const { return _speed; }
  void SetSpeed(float speed) { _speed = speed; }
  float Acceleration() const { return _acceleration; }
  void SetAcceleration(float acceleration) { _acceleration = acceleration; }
  float StoppingDistance() const { return _stoppingDistance; }
  void SetStoppingDistance(float distance) { _stoppingDistance = distance; }
  float Radius() const { return _radius; }
  void SetRadius(float radius) { _radius = radius; }
  float Height() const { return _height; }
  void SetHeight(float height) { _height = height; }
  void SetUpdateRotation(bool update) { _updateRotation = update; }

 private:
  friend class NavigationSystem;
  void OnEnabled() override;
  void OnDisabled() override;

  /// Looks for the mesh near a place of the object.
  bool Attach(const Vector3& position);
  void Step(float seconds);
  void FollowPath(float seconds);
  void StepTo(const Vector3& point);
  void NoteHeadway(float seconds);

  float _speed = 3.5f, _acceleration = 8, _stoppingDistance = 0;
  float _angularSpeed = 120;  // degrees a second
  float _radius = 0.5f, _height = 2;
  float _baseOffset = 0;  // how far the object's origin stands above the mesh
  bool _updateRotation = true;
  bool _keepsApart = true;  // from others that do so too, by their radii

  bool _isOnMesh = false, _isPending = false, _hasPath = false, _isStopped = false, _isVelocityWritten = false;
  Vector3 _destination, _velocity;
  Vector3 _position;  // on the mesh, where the agent last stood
  Vector3 _placed;    // where its object was then; any other place is somebody else's doing
  Vector3 _stepOut;   // what the object still lags behind, after an obstacle has covered it
  int _meshVersion = 0;
  bool _needsNewPath = false;
  NavMeshPath _path;
  int _corner = 0;  // of the path, next to come

  Vector3 _headwayFrom;  // where it last got on
  float _heldUp = 0;     // seconds since, also of walking freely
  float _slimness = 0;   // from 0 to 1: an agent that others hold up makes itself slim to get past them
};

}  // namespace engine
