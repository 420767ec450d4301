#include "engine/object/Describe.h"
#include "engine/physics/Physics2D.h"
#include "tests/support/TestGame.h"

using namespace engine;

namespace {

class Scout : public Component {
  ENGINE_CLASS(Scout, Component)

 public:
  std::string Take() { return std::exchange(story, {}); }

 private:
  void OnTriggerEntered2D(Collider2D& other) override { story += "+" + other.Name(); }
  void OnTriggerLeft2D(Collider2D& other) override { story += "-" + other.Name(); }
  std::string story;
};
DESCRIBE(Scout) {}

constexpr float kStep = Time::kPhysicsStep;

}  // namespace

TEST(Physics2D, FastProjectilesMeetOnceAndBothHearOfIt) {
  TestGame game;
  game.Load(R"([
    { "name": "L", "position": [-1, 0, 7], "components": { "BoxCollider2D": { "isTrigger": true, "size": [0.45, 0.45] }, "Rigidbody2D": { "gravityScale": 0 }, "Scout": {} } },
    { "name": "R", "position": [1, 0.4, 0], "scale": [-1, 1, 1], "components": { "BoxCollider2D": { "isTrigger": true, "size": [0.45, 0.45] }, "Rigidbody2D": { "gravityScale": 0 }, "Scout": {} } },
    { "name": "Miss", "position": [1, 0.9, 0], "components": { "CircleCollider2D": { "isTrigger": true, "radius": 0.2 }, "Rigidbody2D": { "gravityScale": 0 }, "Scout": {} } },
    { "name": "Parry", "position": [3, 0, 0], "components": { "CircleCollider2D": { "isTrigger": true }, "Scout": {} } },
    { "name": "Wall", "position": [3, 0, 0], "components": { "BoxCollider2D": { "isTrigger": true }, "Scout": {} } } ])");
  // They fly through each other within one step.
  game.Get<Rigidbody2D>("L").SetVelocity({200, 0});
  game.Get<Rigidbody2D>("R").SetVelocity({-200, 0});
  game.Get<Rigidbody2D>("Miss").SetVelocity({-200, 0});
  game.Step(1, kStep);
  EXPECT_EQ(game.Get<Scout>("L").Take(), "+R+Parry+Wall");
  EXPECT_EQ(game.Get<Scout>("R").Take(), "+L");
  EXPECT_EQ(game.Get<Scout>("Miss").Take(), "");
  EXPECT_EQ(game.Get<Scout>("Parry").Take(), "+L");
  EXPECT_EQ(game.Get<SceneObject>("L").Position(), Vector3(3, 0, 7));
  // A kinematic one stays, its velocity can still be read.
  game.Get<Rigidbody2D>("L").SetIsKinematic(true);
  game.Step(2, kStep);
  EXPECT_EQ(game.Get<Scout>("L").Take(), "-R");
  EXPECT_EQ(game.Get<SceneObject>("L").Position(), Vector3(3, 0, 7));
  EXPECT_EQ(game.Get<Rigidbody2D>("L").Velocity(), Vector2(200, 0));
}

TEST(Physics2D, RaysMeetCollidersInOrder) {
  TestGame game;
  game.Load(R"([
    { "name": "C", "position": [4, 0, 0], "components": { "CircleCollider2D": {} } },
    { "name": "A", "position": [2, 0, 5], "components": { "BoxCollider2D": { "isTrigger": true } } },
    { "name": "Here", "components": { "BoxCollider2D": {} } },
    { "name": "Above", "position": [2, 2, 0], "components": { "BoxCollider2D": {} } } ])");
  List<CastHit2D> hits = Physics2D::RayCastAll({}, {5, 0}, 100);
  ASSERT_EQ(hits.Count(), 2);
  EXPECT_EQ(hits[0].collider->Name() + hits[1].collider->Name(), "AC");
  EXPECT_FLOAT_EQ(hits[1].distance, 3.5f);
  EXPECT_EQ(hits[1].point, Vector2(3.5f, 0));
}
