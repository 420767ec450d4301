#include <gtest/gtest.h>

#include "engine/animation/Animator.h"
#include "engine/navigation/NavMeshAgent.h"
#include "engine/navigation/NavMeshObstacle.h"
#include "engine/object/Describe.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Rigidbody.h"
#include "tests/support/TestGame.h"

using namespace engine;

namespace {

constexpr const char* kFloor = R"([
  { "name": "Floor", "layer": "Ground", "position": [0, -0.5, 0], "components": { "BoxCollider": { "size": [30, 1, 12] } } } ])";

struct NavigationTest : testing::Test {
  NavigationTest() { game.Load(kFloor); }
  NavMeshAgent& AddAgent() {
    game.Load(
        R"([ { "name": "Agent", "position": [-10, 0, 0], "components": { "NavMeshAgent": { "speed": 8, "acceleration": 20 } } } ])");
    return game.Get<NavMeshAgent>("Agent");
  }
  TestGame game;
};

TEST_F(NavigationTest, SamplesTheGroundButNotTheInsideOfWhatStandsOnIt) {
  game.Load(
      R"([ { "name": "Machine", "position": [5, 2, 0], "components": { "BoxCollider": { "size": [4, 4, 4] } } } ])");
  EXPECT_EQ(NavMesh::SamplePosition({1, 1, 1}, 2).position, Vector3(1, 0, 1));
  EXPECT_FALSE(NavMesh::SamplePosition({1, 3, 1}, 2));
  EXPECT_FALSE(NavMesh::SamplePosition({5, 0, 0}, 2));
  EXPECT_NEAR(NavMesh::SamplePosition({18, 0, 0}, 5).position.x, 14.5f, 0.3f);

  Destroy(&game.Get<SceneObject>("Machine"));
  game.Step();
  EXPECT_TRUE(NavMesh::SamplePosition({5, 0, 0}, 0.1f));
}

TEST_F(NavigationTest, AnAgentStopsExactlyOnItsGoal) {
  NavMeshAgent& agent = AddAgent();
  ASSERT_TRUE(agent.SetDestination({13.3f, 0, 2.7f}));
  EXPECT_TRUE(agent.IsPathPending());
  game.Step();
  EXPECT_FALSE(agent.IsPathPending());
  EXPECT_EQ(agent.Path().corners.Count(), 2);
  game.StepSeconds(5);
  EXPECT_EQ(agent.Position(), Vector3(13.3f, 0, 2.7f));
  EXPECT_EQ(agent.Velocity().Length(), 0);

  agent.SetStoppingDistance(3);
  agent.SetDestination({0, 0, 2.7f});
  game.StepSeconds(5);
  EXPECT_NEAR(agent.Position().x, 3, 0.01f);
  EXPECT_LE(agent.RemainingDistance(), 3);
  EXPECT_EQ(agent.Velocity().Length(), 0);
}

TEST_F(NavigationTest, AnAgentThatIsPutElsewhereComesToRestThere) {
  NavMeshAgent& agent = AddAgent();
  agent.SetDestination({10, 0, 0});
  game.StepSeconds(0.5f);
  agent.Warp({-10, 0, 5});
  game.StepSeconds(1);
  EXPECT_LT(Distance(agent.Position(), {-10, 0, 5}), 2);
  EXPECT_EQ(agent.Velocity().Length(), 0);

  agent.SetDestination({10, 0, 0});
  for (const bool isOn : {false, true}) agent.SetEnabled(isOn);  // which forgets where it was going
  game.StepSeconds(1);
  EXPECT_LT(Distance(agent.Position(), {-10, 0, 5}), 2);
}

TEST_F(NavigationTest, AClosedGateMakesThePathPartialUntilItOpens) {
  game.Load(R"([ { "name": "Gate", "components": { "NavMeshObstacle": { "size": [1, 2, 14], "carving": true } } } ])");
  NavMeshAgent& agent = AddAgent();
  agent.SetDestination({10, 0, 0});
  game.Step(30);
  EXPECT_EQ(agent.PathStatus(), NavMeshPathStatus::Partial);
  EXPECT_NEAR(agent.Path().corners.Last().x, -1, 0.3f);

  game.Get<NavMeshObstacle>("Gate").SetEnabled(false);
  game.StepSeconds(4);
  EXPECT_EQ(agent.Position(), Vector3(10, 0, 0));
}

TEST_F(NavigationTest, APartialPathEndsAtTheNearestReachablePoint) {
  game.Load(
      R"([ { "name": "Island", "layer": "Ground", "position": [0, -0.5, 10], "components": { "BoxCollider": { "size": [30, 1, 4] } } },
      { "name": "Crate", "position": [3, 1, 2], "components": { "BoxCollider": { "size": [3, 2, 2] } } } ])");
  for (float from = -13; from <= 13; from += 13)
    for (float x = -13; x <= 13; x += 1) {
      const NavMeshPath path = NavMesh::CalculatePath({from, 0, -4}, {x, 0, 10});
      ASSERT_EQ(path.status, NavMeshPathStatus::Partial);
      EXPECT_LT(Distance(path.corners.Last(), Vector3(x, 0, 5.5f)), 0.4f) << from << " to " << x;
    }
}

TEST_F(NavigationTest, AGivenPartialPathOutlastsAChangeOfTheMesh) {
  game.Load(R"([ { "name": "Gate", "components": { "NavMeshObstacle": { "size": [1, 4, 20], "carving": true } } } ])");
  NavMeshAgent& agent = AddAgent();
  agent.SetDestination({-13, 0, 0});
  agent.SetPath(agent.CalculatePath({10, 0, 0}));
  game.Get<NavMeshObstacle>("Gate").SetSize({1.5f, 4, 20});
  game.StepSeconds(3);
  EXPECT_GT(agent.Position().x, -2);
}

TEST_F(NavigationTest, AWrittenVelocityLastsOneStepAndNeverLeavesTheMesh) {
  NavMeshAgent& agent = AddAgent();
  agent.SetVelocity({6, 0, 0});
  game.Step();
  EXPECT_NEAR(agent.Position().x, -9.9f, 1e-4f);
  game.StepSeconds(1);
  EXPECT_EQ(agent.Velocity().Length(), 0);

  for (int i = 0; i < 120; ++i) {
    agent.SetVelocity({3, 0, 9});
    game.Step();
  }
  EXPECT_NEAR(agent.Position().z, 5.5f, 0.3f);
  EXPECT_GT(agent.Position().x, -4) << "it slides along the edge";

  EXPECT_FALSE(agent.Warp({0, 0, 30}));
  EXPECT_TRUE(agent.Warp({2, 1, 2}));
  EXPECT_EQ(agent.Position(), Vector3(2, 0, 2));
}

/// Walks to the east end; a trap on the way throws it back.
class Walker : public Component {
  ENGINE_CLASS(Walker, Component)

 public:
  std::vector<Vector3> way;

 private:
  void OnStart() override { Find<NavMeshAgent>()->SetDestination({13, 0, 0}); }
  void OnUpdate() override {
    way.push_back(Position());
    Find<Animator>()->SetBool("walks", Find<NavMeshAgent>()->Velocity() != Vector3());
  }
  void OnTriggerEntered(Collider& other) override {
    if (other.Name() != "Trap") return;
    Find<NavMeshAgent>()->SetEnabled(false);
    Find<Rigidbody>()->SetIsKinematic(false);
    Find<Rigidbody>()->SetVelocity({-6, 2, 0});
    Find<Animator>()->SetTrigger("hit");
  }
};
DESCRIBE(Walker) {}

std::vector<Vector3> WalkIntoTheTrap() {
  TestGame game;
  AssetStore::Current().AddData("", R"({
    "Stand": { "class": "AnimationClip", "length": 1, "loops": true },
    "Walk": { "class": "AnimationClip", "length": 1, "loops": true },
    "Reel": { "class": "AnimationClip", "length": 0.5 },
    "Moves": { "class": "AnimationMachine", "parameters": { "walks": false, "hit": "trigger" }, "any": { "reel": "hit" },
      "states": { "stand": { "clip": "Stand", "to": { "walk": "walks" } }, "walk": { "clip": "Walk", "to": { "stand": "not walks" } },
                  "reel": { "clip": "Reel", "to": { "stand": "end" } } } } })");
  game.Load(kFloor);
  game.Load(R"([
    { "name": "Crate", "active": false, "components": { "NavMeshObstacle": { "size": [3, 2, 3], "carving": true } } },
    { "name": "Trap", "position": [10, 1, 0], "components": { "BoxCollider": { "size": [1, 2, 12], "isTrigger": true } } },
    { "name": "Hero", "position": [-12, 0, 0], "components": {
      "NavMeshAgent": { "speed": 8 }, "Rigidbody": { "isKinematic": true, "freezeRotation": [1, 1, 1] },
      "CapsuleCollider": { "center": [0, 1, 0] }, "Animator": { "controller": "Moves" }, "Walker": {} } } ])");
  Walker& hero = game.Get<Walker>("Hero");
  const auto clip = [&] { return game.Get<Animator>("Hero").ClipName(); };
  const auto stepUntil = [&](auto done) {
    for (int i = 0; i < 600 && !done(); ++i) game.Step();
  };

  game.StepSeconds(1);
  EXPECT_EQ(clip(), "Walk");
  game.Get<SceneObject>("Crate").SetActive(true);
  stepUntil([&] { return hero.Position().x >= 0; });
  EXPECT_GT(std::abs(hero.Position().z), 1.7f) << "it goes round the crate";

  stepUntil([&] { return clip() == "Reel"; });
  EXPECT_NEAR(hero.Position().x, 9, 0.4f);
  game.StepSeconds(4);
  EXPECT_LT(hero.Position().x, 7.5f);
  EXPECT_NEAR(hero.Position().y, 0, 0.05f);
  EXPECT_LT(game.Get<Rigidbody>("Hero").Velocity().Length(), 0.01f);
  EXPECT_EQ(clip(), "Stand");
  return hero.way;
}

TEST(MotionTest, ACharacterWalksRoundAnObstacleIsKnockedBackAndStopsTheSameWayEachTime) {
  EXPECT_EQ(WalkIntoTheTrap(), WalkIntoTheTrap());
}

}  // namespace

TEST_F(NavigationTest, ChasersKeepApartAndTwoWhoMeetHeadOnPassEachOther) {
  List<Ref<NavMeshAgent>> agents;
  for (int i = 0; i < 6; ++i) {
    game.Load(fmt::format(R"([ {{ "name": "{}", "position": [{}, 0, 0], "components": {{ "NavMeshAgent": {{}} }} }} ])",
                          i, -2 * i));
    agents.Add(&game.Get<NavMeshAgent>(std::to_string(i)));
  }
  for (int frame = 0; frame < 400; ++frame) {
    for (const Ref<NavMeshAgent>& agent : agents) agent->SetDestination({3, 0, 0});
    game.Step();
  }
  for (int i = 0; i < 6; ++i) {
    EXPECT_LT(Distance(agents[i]->Position(), {3, 0, 0}), 2);
    for (int j = 0; j < i; ++j) EXPECT_GT(Distance(agents[i]->Position(), agents[j]->Position()), 0.85f);
  }

  for (int i = 2; i < 6; ++i) agents[i]->SetActive(false);
  for (int i : {0, 1}) {
    agents[i]->Warp({i ? 5.0f : -5.0f, 0, 0});
    agents[i]->SetDestination({i ? -5.0f : 5.0f, 0, 0});
  }
  game.StepSeconds(6);
  EXPECT_EQ(agents[0]->Position(), Vector3(5, 0, 0));
  EXPECT_EQ(agents[1]->Position(), Vector3(-5, 0, 0));
}

TEST_F(NavigationTest, AnAgentWalksRoundAnObstacleThatDoesNotCarveWhereThereIsRoom) {
  game.Load(
      R"([ { "name": "Mound", "components": { "NavMeshObstacle": { "center": [0, 1.5, 0], "size": [3, 3, 3] } } } ])");
  NavMeshAgent& agent = AddAgent();
  for (const float z : {0.0f, 1.2f, -5.0f}) {  // the last beside the wall
    game.Get<SceneObject>("Mound").SetPosition({0, 0, z});
    agent.Warp({-10, 0, z});
    for (int frame = 0; frame < 240; ++frame) {
      agent.SetDestination({10, 0, z});
      game.Step();
    }
    EXPECT_EQ(agent.Position(), Vector3(10, 0, z));
  }
}

TEST_F(NavigationTest, AgentsSqueezePastEachOtherInANarrowLane) {
  game.Load(R"([ { "components": { "NavMeshObstacle": { "size": [8, 2, 4], "center": [0, 0, 3], "carving": true } } },
    { "components": { "NavMeshObstacle": { "size": [8, 2, 6], "center": [0, 0, -3.6], "carving": true } } } ])");
  for (const char* name : {"A", "B"})
    game.Load(
        fmt::format(R"([ {{ "name": "{}", "components": {{ "NavMeshAgent": {{ "acceleration": 60 }} }} }} ])", name));
  NavMeshAgent &one = game.Get<NavMeshAgent>("A"), &other = game.Get<NavMeshAgent>("B");
  one.Warp({-6, 0, 0});
  other.Warp({6, 0, 0});
  one.SetDestination({6, 0, 0});
  other.SetDestination({-6, 0, 0});
  game.StepSeconds(6);
  EXPECT_EQ(one.Position(), Vector3(6, 0, 0));
  EXPECT_EQ(other.Position(), Vector3(-6, 0, 0));
}

TEST_F(NavigationTest, NobodyHoldsUpALargeAgentOnAnOpenWay) {
  game.Load(R"([ { "name": "Large", "components": { "NavMeshAgent": { "radius": 1.6, "acceleration": 8 } } } ])");
  NavMeshAgent& agent = game.Get<NavMeshAgent>("Large");
  agent.SetSpeed(3);
  agent.Warp({-6, 0, 0});
  agent.SetDestination({6, 0, 0});
  for (int frame = 0; frame < 200; ++frame) {
    game.Step();
    EXPECT_LT(agent.HeldUpFor(), 0.15f) << agent.Position().x;
  }
}
