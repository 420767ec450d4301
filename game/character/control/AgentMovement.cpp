#include "engine/navigation/NavMeshAgent.h"
#include "engine/object/Describe.h"
#include "game/core/Core.h"

namespace gearlock {

/// For trying a stage's paths: walks its agent to a goal, and logs the way.
class AgentMovement : public Component {
  ENGINE_CLASS(AgentMovement, Component)

 public:
  void UpdateDestination() { Find<NavMeshAgent>()->SetDestination(goal->Position()); }

 private:
  void OnStart() override {
    UpdateDestination();
    LogInfo(NameOf(Find<NavMeshAgent>()->CalculatePath(goal->Position()).status));
    CallLater(0.1f, {this, &Self::Report});
  }

  void OnUpdate() override {
    NavMeshAgent& agent = *Find<NavMeshAgent>();
    if (agent.IsEnabled() && agent.RemainingDistance() <= 0.5f) agent.SetEnabled(false);
  }

  void Report() {
    LogInfo(fmt::format("Length of the path: {}", Find<NavMeshAgent>()->RemainingDistance()));
    jumpPosition = GetPointXDistanceFromAgent(10);
  }

  /// Along the path; its end if it is shorter.
  Vector3 GetPointXDistanceFromAgent(float distance) const {
    Vector3 point = Position();
    for (const Vector3& corner : Find<NavMeshAgent>()->CalculatePath(goal->Position()).corners) {
      LogInfo(fmt::format("Corner at {}, {}, {}", corner.x, corner.y, corner.z));
      const float stretch = Distance(point, corner);
      if (stretch >= distance) return Lerp(point, corner, distance / stretch);
      distance -= stretch;
      point = corner;
    }
    return point;
  }

  Ref<SceneObject> goal;
  Vector3 jumpPosition;
};

DESCRIBE(AgentMovement) {
  FIELDS(goal, jumpPosition);
  REQUIRED(goal);
  REQUIRES(NavMeshAgent);
  OPERATIONS(UpdateDestination);
}

}  // namespace gearlock
