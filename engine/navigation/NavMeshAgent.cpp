/*
 * Walks a point along a list of corners on the mesh and carries the object with it, the base
 * offset above. SetDestination just leaves a request; Step answers it with a path. Step first
 * finds out whether the object or the mesh was moved, then renews the path, moves by path or by
 * written velocity, keeps out of obstacles and places the object through StepTo. `_position` and
 * `_placed` have to change together, since Step takes a difference between `_placed` and the
 * object's place for a move by somebody else.
 */
#include "engine/navigation/NavMeshAgent.h"

#include "engine/math/Scalar.h"
#include "engine/navigation/NavigationSystem.h"
#include "engine/object/Describe.h"

namespace engine {

DESCRIBE(NavMeshAgent) {
  description.Field("speed", _speed);
  description.Field("acceleration", _acceleration);
  description.Field("angularSpeed", _angularSpeed);
  description.Field("stoppingDistance", _stoppingDistance);
  description.Field("radius", _radius);
  description.Field("height", _height);
  description.Field("baseOffset", _baseOffset);
  description.Field("updateRotation", _updateRotation);
  description.Field("keepsApart", _keepsApart);
  OPERATIONS(SetIsStopped, ResetPath, SetSpeed, SetUpdateRotation);
}

namespace {

constexpr float kAttachReach = 2;
constexpr float kCarvedOutReach = 10;  // an agent that an obstacle covers steps out this far at most
constexpr float kCarvedOutPace = 14;   // units a second

}  // namespace

void NavMeshAgent::OnEnabled() {
  NavigationSystem::Current().Add(*this);
  _isOnMesh = Attach(Position());
}

void NavMeshAgent::OnDisabled() {
  NavigationSystem::Current().Remove(*this);
  ResetPath();
  _isOnMesh = _isVelocityWritten = _isStopped = false;
  _velocity = {};
}

bool NavMeshAgent::Attach(const Vector3& position) {
  // The object's origin stands the base offset above the mesh, so the search begins that much
  // lower: with an offset of 1, an object at height 1 looks round height 0.
  const NavMeshHit hit = NavMesh::SamplePosition(position - Vector3::Up() * _baseOffset, kAttachReach);
  if (!hit) return false;
  _position = hit.position;
  _placed = position;
  _stepOut = {};
  return true;
}

bool NavMeshAgent::Warp(const Vector3& position) {
  if (!Attach(position)) return false;
  // An agent that is off is placed too but doesn't count as on the mesh, so SetDestination still
  // refuses it.
  _isOnMesh = IsActiveAndEnabled();
  ResetPath();
  StepTo(_position);
  return true;
}

void NavMeshAgent::Move(const Vector3& way) {
  if (_isOnMesh) StepTo(NavigationSystem::Current().Tiles().Slide(_position, _position + way));
}

void NavMeshAgent::StepTo(const Vector3& point) {
  _position = point;
  const Vector3 wanted = point + Vector3::Up() * _baseOffset + _stepOut;
  if (wanted != Position()) SetPosition(wanted);
  // Read back instead of taken from `wanted`: Step compares exactly, and a place that came back
  // rounded would look like a move from outside.
  _placed = Position();
}

bool NavMeshAgent::SetDestination(const Vector3& destination) {
  if (!_isOnMesh) return false;
  _destination = destination;
  _isPending = true;
  return true;
}

NavMeshPath NavMeshAgent::CalculatePath(const Vector3& target) const {
  return _isOnMesh ? NavMesh::CalculatePath(Position() - Vector3::Up() * _baseOffset, target) : NavMeshPath();
}

bool NavMeshAgent::SetPath(const NavMeshPath& path) {
  if (!_isOnMesh) return false;
  _path = path;
  _isPending = false;
  _hasPath = !_path.corners.IsEmpty();
  // Corner 0 is where the path begins, so the agent heads for corner 1. A path of one corner gives
  // 0, an empty one -1, which `_hasPath` keeps from being used.
  _corner = std::min(1, _path.corners.Count() - 1);
  if (_hasPath) _destination = _path.corners.Last();
  return _hasPath;
}

void NavMeshAgent::ResetPath() {
  _isPending = _hasPath = false;
  _path.corners.Clear();
}

Vector3 NavMeshAgent::SteeringTarget() const { return _hasPath ? _path.corners[_corner] : Position(); }

float NavMeshAgent::RemainingDistance() const {
  if (_isPending) return std::numeric_limits<float>::infinity();
  if (!_hasPath) return 0;
  // Straight to the next corner, then along the legs behind it: 2 to the corner and legs of 3 and
  // 4 make 9.
  float distance = Distance(_position, _path.corners[_corner]);
  for (int i = _corner + 1; i < _path.corners.Count(); ++i)
    distance += Distance(_path.corners[i - 1], _path.corners[i]);
  return distance;
}

bool NavMeshAgent::HasArrived() const {
  return !_isPending && RemainingDistance() <= _stoppingDistance && (!_hasPath || _velocity == Vector3());
}

/// Getting on takes a large or slow one some time too.
float NavMeshAgent::HeldUpFor() const {
  const float speed = std::max(_speed, 1.0f);
  // Takes off the time to cover its own radius and the time lost in speeding up. With speed 3.5,
  // radius 0.5 and acceleration 8 that is 0.14 + 0.22, so the first 0.36 seconds don't count. The
  // floor of 1 keeps a speed of 0 out of the division.
  return std::max(0.0f, _heldUp - _radius / speed - speed / (2 * _acceleration));
}

void NavMeshAgent::SetVelocity(const Vector3& velocity) {
  _velocity = velocity;
  _isVelocityWritten = true;
}

void NavMeshAgent::Step(float seconds) {
  NavigationSystem& navigation = NavigationSystem::Current();
  const NavTiles& tiles = navigation.Tiles();
  // Has to come after Tiles(), which builds old tiles anew and raises the version.
  const bool meshChanged = std::exchange(_meshVersion, navigation.Version()) != navigation.Version();
  const bool wasMoved = Position() != _placed;
  if (!_isOnMesh || wasMoved) {
    // An agent off the mesh tries again at every step, so it gets on as soon as there is mesh near
    // it.
    _isOnMesh = Attach(Position());
  } else if (meshChanged) {
    const NavMeshHit hit = tiles.Nearest(_position, kCarvedOutReach, NavMesh::kAllAreas);
    _isOnMesh = hit.hit;
    if (hit) {
      // The point jumps out of the carved place and the lag takes up the difference, so the object
      // stays where it is and then glides after. A jump of 7 takes half a second.
      _stepOut += _position - hit.position;
      _position = hit.position;
    }
  }
  if (!_isOnMesh) return ResetPath();
  const bool wasPushed = std::exchange(_needsNewPath, false);
  if (_isPending || (_hasPath && (meshChanged || wasMoved || wasPushed))) {
    // SetPath overwrites the destination with the path's last corner, so the one asked for is kept
    // here.
    const Vector3 wanted = _destination;
    NavMeshPath path = tiles.Path(_position, wanted, NavMesh::kAllAreas);
    navigation.LeadRoundObstacles(path, _radius);
    SetPath(path);
    if (_path.status != NavMeshPathStatus::Complete) _destination = wanted;  // the way there may open later
  }
  // With no time passing, the agent still gets its path and its place on the mesh, but doesn't
  // move.
  if (seconds <= 0) return;
  NoteHeadway(seconds);
  _stepOut = MoveTowards(_stepOut, {}, kCarvedOutPace * seconds);

  const Vector3 before = _position;
  // A written velocity holds for one step. Without a path to follow it then fades by the
  // acceleration.
  const bool isWritten = std::exchange(_isVelocityWritten, false);
  if (!isWritten && _hasPath && !_isStopped) {
    FollowPath(seconds);
  } else {
    if (!isWritten) _velocity = MoveTowards(_velocity, {}, _acceleration * seconds);
    if (_velocity != Vector3()) {
      _position = tiles.Slide(_position, _position + Vector3(_velocity.x, 0, _velocity.z) * seconds);
      _needsNewPath = _hasPath;  // it was pushed off its way
    }
  }
  // The way out of an obstacle may lead off the mesh, so it is walked as a slide from the last
  // good point.
  if (const Vector3 outside = navigation.OutsideObstacles(_position, _radius); outside != _position)
    _position = tiles.Slide(before, outside);
  StepTo(_position);

  if (const Vector3 heading(_velocity.x, 0, _velocity.z); _updateRotation && heading != Vector3()) {
    // The angle about the up axis, counted from z: a heading of (1, 0, 0) gives 90 degrees.
    const float wanted = std::atan2(heading.x, heading.z) * RadiansToDegrees;
    GetObject().SetEulerAngles({0, MoveTowardsAngle(GetObject().EulerAngles().y, wanted, _angularSpeed * seconds), 0});
  }
}

void NavMeshAgent::NoteHeadway(float seconds) {
  constexpr float kPace = 3;  // of growing slim and stout, a second
  _heldUp += seconds;
  // Getting on means leaving a circle of its own radius round the marked place; place and clock
  // then start anew.
  if (!_hasPath || _isStopped || Distance(_position, _headwayFrom) > _radius) {
    _headwayFrom = _position;
    _heldUp = 0;
  }
  // Not among those who crowd round the same goal.
  const bool mustPass = _heldUp * _speed > 2 * _radius && RemainingDistance() > 4 * _radius;
  // With speed 3.5 and radius 0.5 an agent must pass after 0.29 seconds in its circle, which
  // walking freely it leaves in half that time. It is fully slim a third of a second later.
  _slimness = MoveTowards(_slimness, mustPass ? 1 : 0, kPace * seconds);
}

void NavMeshAgent::FollowPath(float seconds) {
  // The speed from which it can brake within a way s is the root of 2·a·s: with acceleration 8 and
  // 0.25 to go, that is 2.
  const float wayLeft = RemainingDistance() - _stoppingDistance;
  // No faster than it can still brake from.
  const float speed = std::min(MoveTowards(_velocity.Length(), _speed, _acceleration * seconds),
                               std::sqrt(2 * _acceleration * std::max(wayLeft, 0.0f)));
  const bool arrives = speed * seconds >= wayLeft;
  // Without a stopping distance the agent ends exactly on the last corner and the path is done.
  // With one, it stands still and keeps its path, so it walks on when pushed away.
  if (arrives && _stoppingDistance <= 0) {
    _position = _path.corners.Last();
    _velocity = {};
    return ResetPath();
  }
  // A hair further, so that the remaining distance is within the stopping distance whatever the rounding.
  float way = !arrives ? speed * seconds : wayLeft > 0 ? wayLeft + 1e-4f : 0;
  // One step may pass several corners: with 0.5 to go and a corner 0.2 ahead, 0.3 is left for the
  // next leg. The last corner is never passed, so `_corner` stays valid.
  while (_corner + 1 < _path.corners.Count() && Distance(_position, _path.corners[_corner]) <= way) {
    way -= Distance(_position, _path.corners[_corner]);
    _position = _path.corners[_corner++];
  }
  const Vector3 corner = _path.corners[_corner];
  _velocity = arrives ? Vector3() : (corner - _position).Normalized() * speed;
  _position = MoveTowards(_position, corner, way);
  // The line between two corners may run above or below the ground, so the height is taken from
  // the mesh; x and z stay.
  if (const NavMeshHit ground = NavMesh::SamplePosition(_position, kAttachReach)) _position.y = ground.position.y;
}

}  // namespace engine
