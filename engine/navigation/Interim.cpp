// Holds the place of the navigation mesh, which follows.
#include "engine/navigation/NavMeshAgent.h"
#include "engine/navigation/NavMeshObstacle.h"
#include "engine/navigation/NavMeshSurface.h"

namespace engine {

// A default hit has `hit` false, so callers that test it see a miss. NavMesh.cpp defines this
// function too, and one program can link only one of the two definitions.
NavMeshHit NavMesh::SamplePosition(const Vector3&, float, uint32_t) { return {}; }
// A default path has no corners and the status Invalid.
NavMeshPath NavMesh::CalculatePath(const Vector3&, const Vector3&, uint32_t) { return {}; }
NavMeshHit NavMesh::RayCast(const Vector3&, const Vector3&, uint32_t) { return {}; }
float NavMeshPath::Length() const { return 0; }
void NavMeshObstacle::OnEnabled() {}
void NavMeshObstacle::OnDisabled() {}
void NavMeshSurface::OnEnabled() {}
void NavMeshSurface::OnDisabled() {}
void NavMeshSurface::SetIsWalkable(bool walkable) { _walkable = walkable; }
void NavMeshAgent::OnEnabled() {}
void NavMeshAgent::OnDisabled() {}
// False without storing anything, as in SetPath and Warp below.
bool NavMeshAgent::SetDestination(const Vector3&) { return false; }
bool NavMeshAgent::SetPath(const NavMeshPath&) { return false; }
NavMeshPath NavMeshAgent::CalculatePath(const Vector3&) const { return {}; }
void NavMeshAgent::ResetPath() {}
// The agent's own position, so a caller that steers towards it finds no way to go.
Vector3 NavMeshAgent::SteeringTarget() const { return Position(); }
float NavMeshAgent::RemainingDistance() const { return 0; }
// Kept in the field, though nothing here moves the agent by it.
void NavMeshAgent::SetVelocity(const Vector3& velocity) { _velocity = velocity; }
bool NavMeshAgent::Warp(const Vector3&) { return false; }
void NavMeshAgent::Move(const Vector3&) {}

}  // namespace engine
