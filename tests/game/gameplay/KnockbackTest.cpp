/*
 * Pushes a crate through KnockbackComponent::ApplyTo and checks how its speed fades and when a
 * push counts as over. Push adds "+name" to the story when a push begins and "-name" when it ends,
 * so one string shows the order of the callbacks. The damping constants are added as data before
 * any push, and one test overwrites them to compare two frame rates.
 */
#include "engine/physics/Collider.h"
#include "engine/physics/Rigidbody.h"
#include "game/data/registry/GlobalConstant.h"
#include "game/gameplay/damage/KnockbackComponent.h"
#include "tests/support/TestGame.h"

namespace gearlock {
namespace {

struct KnockbackTest : testing::Test {
  KnockbackTest() {
    AssetStore::Current().AddData("", R"({ "GlobalConstant": { "class": "GlobalConstant",
      "defaultKnockbackDamping": 0.5, "defaultKnockbackMinVelocityReduction": 1 } })");
    crate->Add<SphereCollider>();
    body = crate->Add<Rigidbody>();
  }
  void Push(Ref<SceneObject> target, std::string name) {
    KnockbackComponent::ApplyTo(
        target, {10, 99, 0}, [=, this] { story += "+" + name; }, [=, this] { story += "-" + name; });
  }

  TestGame game;
  Ref<SceneObject> crate = NewObject("Crate");
  Ref<Rigidbody> body;
  std::string story;
};

TEST_F(KnockbackTest, FadesWithTimeAndNotWhileThatStandsStill) {
  Push(crate, "a");
  EXPECT_EQ(body->Velocity(), Vector3(10, 0, 0));
  Time::SetScale(0);
  game.Step(10);
  Time::SetScale(1);
  // A step halves the speed but takes off at least 1, so 1.25 drops to 0.25 and not to 0.625.
  for (float speed : {5.0f, 2.5f, 1.25f, 0.25f}) {
    game.Step();
    EXPECT_NEAR(body->Velocity().x, speed, 0.01);
  }
  EXPECT_EQ(story, "+a");
  game.Step(2);
  EXPECT_EQ(story, "+a-a");
  EXPECT_FALSE(crate->Find<KnockbackComponent>());
}

TEST_F(KnockbackTest, GoesAsFarOnASlowMachine) {
  GlobalConstant::instance()->defaultKnockbackDamping = 0.1f;
  GlobalConstant::instance()->defaultKnockbackMinVelocityReduction = 0.01f;
  const auto way = [&](float frame) {
    crate->SetPosition({});
    Push(crate, "a");
    game.StepSeconds(2, frame);
    return crate->Position().x;
  };
  const float fast = way(1 / 60.0f);
  // Rules out a crate that never moved, which would pass the comparison below.
  EXPECT_GT(fast, 1);
  EXPECT_NEAR(way(1 / 20.0f), fast, fast * 0.15f);
}

TEST_F(KnockbackTest, EveryPushEndsOnceAndBeforeTheNextBegins) {
  Push(crate, "a");
  Push(crate, "b");
  // Ends b at once; c then begins and ends although the crate is inactive.
  crate->SetActive(false);
  Push(crate, "c");
  Push(NewObject("No body"), "d");
  crate->SetActive(true);
  Push(crate, "e");
  Destroy(crate);
  game.Step(2);
  EXPECT_EQ(story, "+a-a+b-b+c-c+d-d+e-e");
}

}  // namespace
}  // namespace gearlock
