#include "engine/object/Describe.h"
#include "engine/physics/Physics.h"
#include "tests/support/TestGame.h"

using namespace engine;

namespace {

/// Writes down the contacts that it hears of.
class Feeler : public Component {
  ENGINE_CLASS(Feeler, Component)

 public:
  std::vector<std::string> Take() { return std::exchange(story, {}); }
  int inside = 0;
  Vector3 normal;
  bool isTimid = false;  // hides from whoever touches it

 private:
  void OnTriggerEntered(Collider& other) override {
    story.push_back("+" + other.Name());
    for (const auto& part : GetObject().FindAllBelow<Feeler>())
      if (part->IsEnabled() && !part->HasStarted()) story.push_back(part->Name() + " has not started");
    if (isTimid) SetActive(false);
  }
  void OnTriggerInside(Collider&) override { ++inside; }
  void OnTriggerLeft(Collider& other) override { story.push_back("-" + other.Name()); }
  void OnCollisionBegan(const Collision& collision) override {
    story.push_back("hit " + collision.other->Name());
    normal = collision.contacts[0].normal;
  }
  void OnCollisionEnded(const Collision& collision) override { story.push_back("off " + collision.other->Name()); }

  std::vector<std::string> story;
};
DESCRIBE(Feeler) { FIELDS(isTimid); }

/// Is gone before anybody can touch it.
class Shy : public Component {
  ENGINE_CLASS(Shy, Component)

 public:
  static inline GameLocal<int> touches;

 private:
  void OnStart() override { Destroy(Ref<Component>(this)); }
  void OnTriggerEntered(Collider&) override { ++*touches; }
};
DESCRIBE(Shy) {}

using Story = std::vector<std::string>;

std::string Names(const List<Ref<Collider>>& colliders) {
  std::string names;
  for (const Ref<Collider>& collider : colliders) names += collider->Name();
  return names;
}
std::string Names(const List<CastHit>& hits) {
  std::string names;
  for (const CastHit& hit : hits) names += hit.collider->Name();
  return names;
}

constexpr float kStep = Time::kPhysicsStep;

}  // namespace

TEST(Physics, TriggersTellBothSidesWhoEntersStaysAndLeaves) {
  TestGame game;
  game.Load(R"([
    { "name": "Floor", "position": [0, -1, 0], "components": { "BoxCollider": { "size": [20, 2, 20] } } },
    { "name": "Plate", "components": { "BoxCollider": { "isTrigger": true, "size": [2, 2, 2] }, "Feeler": {}, "Feeler#2": { "enabled": false } } },
    { "name": "Hero", "position": [5, 0, 0], "components": { "Rigidbody": { "isKinematic": true }, "Feeler": {} }, "children": [
      { "name": "Body", "components": { "CapsuleCollider": { "radius": 0.5, "height": 2 }, "Feeler": {} } } ] } ])");
  Feeler &plate = game.Get<Feeler>("Plate"), &hero = game.Get<Feeler>("Hero"), &body = game.Get<Feeler>("Body");
  SceneObject& walker = game.Get<SceneObject>("Hero");
  game.Step(2, kStep);
  EXPECT_EQ(plate.Take(), Story{});  // not the floor on which it lies
  walker.SetPosition({1.4f, 0, 0});
  game.Step(1, kStep);
  EXPECT_EQ(plate.Take(), Story{"+Body"});
  EXPECT_EQ(hero.Take(), Story{"+Plate"});
  EXPECT_EQ(body.Take(), Story{"+Plate"});
  EXPECT_EQ(plate.inside, 0);
  game.Step(3, kStep);
  EXPECT_EQ(plate.inside, 3);
  EXPECT_EQ(Names(game.Get<Collider>("Plate").Inside()), "Body");

  // Switched off inside it leaves no word, switched on it enters anew; also when no step lies between.
  Collider& capsule = game.Get<Collider>("Body");
  capsule.SetEnabled(false);
  EXPECT_EQ(Names(game.Get<Collider>("Plate").Inside()), "");
  game.Step(2, kStep);
  EXPECT_EQ(plate.Take(), Story{});
  capsule.SetEnabled(true);
  game.Step(1, kStep);
  EXPECT_EQ(plate.Take(), Story{"+Body"});
  walker.SetActive(false);
  walker.SetActive(true);
  game.Step(1, kStep);
  EXPECT_EQ(plate.Take(), Story{"+Body"});

  walker.SetPosition({1.6f, 0, 0});
  game.Step(1, kStep);
  EXPECT_EQ(plate.Take(), Story{"-Body"});
  walker.SetPosition({0, 0, 0});
  game.Step(1, kStep);
  plate.Take();
  Destroy(&walker);
  game.Step(2, kStep);
  EXPECT_EQ(plate.Take(), Story{});
  EXPECT_EQ(game.Get<SceneObject>("Plate").FindAll<Feeler>()[1]->Take(), Story{});
}

TEST(Physics, AFirstContactFindsAllStartedAndReachesBothAlsoWhenOneHides) {
  for (const char* timid : {"A", "B"}) {
    TestGame game;
    game.Load(R"([ { "name": "A", "components": { "Feeler": {}, "BoxCollider": { "isTrigger": true } },
                     "children": [ { "name": "Part of A", "components": { "Feeler": {} } } ] },
                   { "name": "B", "components": { "Feeler": {}, "BoxCollider": {}, "Rigidbody": { "isKinematic": true } } } ])");
    game.Get<Feeler>(timid).isTimid = true;
    Feeler &a = game.Get<Feeler>("A"), &b = game.Get<Feeler>("B");
    game.Step(1, kStep);
    EXPECT_EQ(a.Take(), Story{"+B"}) << timid;
    EXPECT_EQ(b.Take(), Story{"+A"}) << timid;
  }
}

TEST(Physics, WhatIsDestroyedAsItStartsHearsOfNoContact) {
  TestGame game;
  game.Load(R"([ { "name": "A", "components": { "Shy": {}, "BoxCollider": { "isTrigger": true } } },
                 { "name": "B", "components": { "BoxCollider": {}, "Rigidbody": { "isKinematic": true } } } ])");
  game.Step(1, kStep);
  EXPECT_EQ(*Shy::touches, 0);
}

TEST(Physics, LayersThatComeToMeetAreNoticedAtRest) {
  TestGame game(WithContent());
  game.Load(R"([ { "name": "A", "layer": "Player", "components": { "Feeler": {}, "BoxCollider": { "isTrigger": true },
                   "Rigidbody": { "isKinematic": true } } },
                 { "name": "B", "layer": "Player", "components": { "BoxCollider": {} } } ])");
  Feeler& feeler = game.Get<Feeler>("A");
  game.Step(10);
  EXPECT_EQ(feeler.Take(), Story{});
  game.Get<SceneObject>("B").SetLayer("Enemy");
  game.Step(2);
  EXPECT_EQ(feeler.Take(), Story{"+B"});
}

TEST(Physics, BodiesFallLandAndAreCarriedByNothingElse) {
  TestGame game;
  game.Load(R"([
    { "name": "Ground", "layer": "Ground", "position": [0, -1, 0], "components": { "BoxCollider": { "size": [40, 2, 40] } } },
    { "name": "Crate", "position": [0, 2, 0], "components": { "BoxCollider": {}, "Rigidbody": {}, "Feeler": {} } },
    { "name": "Ghost", "position": [3, 2, 0], "components": { "SphereCollider": {}, "Rigidbody": {} } },
    { "name": "Puppet", "position": [6, 2, 0], "components": { "SphereCollider": {}, "Rigidbody": { "isKinematic": true } } },
    { "name": "Balloon", "position": [9, 2, 0], "components": { "SphereCollider": {}, "Rigidbody": { "useGravity": false } } } ])");
  Physics::IgnoreCollision(&game.Get<Collider>("Ghost"), &game.Get<Collider>("Ground"));
  game.Get<Rigidbody>("Puppet").SetVelocity({1, 0, 0});
  game.Get<Rigidbody>("Balloon").SetVelocity({0, 0.5f, 0});
  Feeler& crate = game.Get<Feeler>("Crate");
  game.StepSeconds(0.4f, kStep);
  EXPECT_NEAR(crate.Position().y, 2 - 9.81f * 0.4f * 0.4f / 2, 0.05f);
  EXPECT_EQ(crate.Take(), Story{});
  game.StepSeconds(2, kStep);
  EXPECT_EQ(crate.Take(), Story{"hit Ground"});
  EXPECT_EQ(crate.normal, Vector3::Up());
  EXPECT_NEAR(crate.Position().y, 0.5f, 0.01f);
  EXPECT_NEAR(game.Get<Rigidbody>("Crate").Velocity().Length(), 0, 0.01f);
  EXPECT_LT(game.Get<SceneObject>("Ghost").Position().y, -5);
  EXPECT_EQ(game.Get<SceneObject>("Puppet").Position(), Vector3(6, 2, 0));
  EXPECT_EQ(game.Get<Rigidbody>("Puppet").Velocity(), Vector3());
  EXPECT_NEAR(game.Get<SceneObject>("Balloon").Position().y, 2 + 0.5f * 2.4f, 0.01f);

  // Thrown up it leaves the ground; made kinematic it hangs where it is.
  game.Get<Rigidbody>("Crate").SetVelocity({0, 4, 0});
  game.Step(5, kStep);
  EXPECT_EQ(crate.Take(), Story{"off Ground"});
  game.Get<Rigidbody>("Crate").SetIsKinematic(true);
  Vector3 place = crate.Position();
  game.Step(20, kStep);
  EXPECT_EQ(crate.Position(), place);
  // Again free, it takes a velocity that is written at once.
  game.Get<Rigidbody>("Crate").SetIsKinematic(false);
  game.Get<Rigidbody>("Crate").SetVelocity({3, 0, 0});
  game.Step(1, kStep);
  EXPECT_NEAR(crate.Position().x, place.x + 0.06f, 1e-3f);
}

TEST(Physics, FastBodiesStopAtThinWalls) {
  TestGame game;
  game.Load(R"([
    { "name": "Wall", "position": [5, 0, 0], "components": { "BoxCollider": { "size": [0.1, 10, 10] } } },
    { "name": "Stone", "components": { "SphereCollider": { "radius": 0.2 }, "Rigidbody": { "useGravity": false } } } ])");
  game.Get<Rigidbody>("Stone").SetVelocity({200, 0, 0});
  game.Step(10, kStep);
  EXPECT_LT(game.Get<SceneObject>("Stone").Position().x, 5);
}

TEST(Physics, QueriesAnswerInOrderAndSeeWhatWasChangedALineEarlier) {
  TestGame game;
  game.Load(R"([
    { "name": "C", "position": [8, 0, 0], "components": { "BoxCollider": {} } },
    { "name": "A", "position": [2, 0, 0], "components": { "BoxCollider": {} } },
    { "name": "T", "position": [4, 0, 0], "layer": "Ground", "components": { "SphereCollider": { "isTrigger": true } } },
    { "name": "D", "position": [8, 0, 0], "components": { "BoxCollider": {} } },
    { "name": "S", "components": { "CapsuleCollider": {} } },
    { "name": "M", "position": [6, 0, 0], "scale": [1, 1, 4], "components": { "MeshCollider": { "shape": "Box" } } } ])");
  const Vector3 right = Vector3::Right();
  EXPECT_EQ(Names(Physics::RayCastAll({}, right)), "ATMCD");
  EXPECT_EQ(Names(Physics::RayCastAll({}, right, 100, LayerMask::All(), false)), "AMCD");
  EXPECT_EQ(Names(Physics::RayCastAll({}, right, 3.6f, ~LayerMask::Of({"Ground"}))), "A");
  EXPECT_EQ(Names(Physics::SphereCastAll({0, 0.7f, 0}, 0.3f, right)), "ATMCD");
  EXPECT_EQ(Names(Physics::CapsuleCastAll({0, 0, -3}, {0, 0, 3}, 0.1f, right)), "ATMCD");
  EXPECT_EQ(Names(Physics::OverlapBox({5, 0, 0}, {3, 1, 1})), "CATDM");
  EXPECT_EQ(Names(Physics::OverlapSphere({6, 0, 1.9f}, 0.3f)), "M");
  EXPECT_EQ(Names(Physics::OverlapCapsule({0, 3, 0}, {8, 3, 0}, 1.9f)), "");
  EXPECT_EQ(Names(Physics::OverlapBox({3, 0, 0}, {0.5f, 0.5f, 0.5f})), "");  // it only touches A
  EXPECT_EQ(Names(Physics::OverlapBox({3, 0, 0}, {0.45f, 0.45f, 0.45f}, Quaternion::Euler(0, 45, 0))), "AT");

  CastHit hit = Physics::RayCast({2.3f, 5, 0.2f}, Vector3::Down() * 3);
  EXPECT_EQ(hit.collider->Name(), "A");
  EXPECT_NEAR(hit.distance, 4.5f, 1e-4f);
  EXPECT_NEAR(Distance(hit.point, {2.3f, 0.5f, 0.2f}), 0, 1e-4f);
  EXPECT_NEAR(Distance(hit.normal, Vector3::Up()), 0, 1e-3f);
  hit = Physics::BoxCast({2, 5, 0}, {0.5f, 0.5f, 0.5f}, Vector3::Down(), Quaternion::Euler(45, 0, 0));
  EXPECT_NEAR(hit.distance, 4.5f - std::sqrt(0.5f), 0.01f);
  EXPECT_NEAR(Distance(hit.normal, Vector3::Up()), 0, 1e-2f);

  game.Get<SceneObject>("A").SetPosition({2, 9, 0});
  game.Get<SphereCollider>("T").SetEnabled(false);
  game.Get<BoxCollider>("D").SetSize({2, 1, 1});
  Destroy(&game.Get<SceneObject>("M"));
  EXPECT_EQ(Names(Physics::RayCastAll({}, right)), "DC");
  EXPECT_FALSE(Physics::RayCast({}, Vector3::Left()));
  EXPECT_EQ(game.Get<BoxCollider>("D").GetBounds(), Bounds({8, 0, 0}, {2, 1, 1}));
  EXPECT_NEAR(Distance(game.Get<BoxCollider>("D").ClosestPoint({8, 7, 0}), {8, 0.5f, 0}), 0, 1e-3f);
}

TEST(Physics, TheSameSceneFallsTheSameWayTwice) {
  auto run = [] {
    TestGame game;
    game.Load(
        R"([ { "name": "Ground", "position": [0, -1, 0], "components": { "BoxCollider": { "size": [40, 2, 40] } } } ])");
    for (int i = 0; i < 30; ++i) {
      Ref<SceneObject> box = NewObject("Box");
      box->SetPose({float(i % 3) * 0.4f, 1.0f + float(i), float(i % 5) * 0.3f},
                   Quaternion::Euler(float(i * 7), float(i * 3), 0));
      box->Add<BoxCollider>();
      box->Add<Rigidbody>();
    }
    game.StepSeconds(3);
    std::string poses;
    for (const Ref<Rigidbody>& body : SceneManager::FindAll<Rigidbody>()) {
      Vector3 position = body->Position();
      poses.append(reinterpret_cast<const char*>(&position), sizeof position);
    }
    return poses;
  };
  EXPECT_EQ(run(), run());
}
