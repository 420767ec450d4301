// 1,000 boxes drift through 1,000 resting triggers, once in the engine and once in Bullet alone.
#include <btBulletDynamicsCommon.h>

#include <memory>

#include "bench/Bar.h"
#include "engine/physics/Physics.h"
#include "engine/scene/Game.h"
#include "engine/scene/Scenes.h"

namespace engine {
namespace {

// 300 steps of 0.02 seconds are 6 seconds, in which a box drifts 6 along x, the distance of two
// triggers. The fixed count gives the engine and Bullet the same stretch of motion.
constexpr int kBoxes = 1000, kSteps = 300;
constexpr Vector3 kDrift{1, 0, 0.2f};

// Rows of 32, 3 apart: 33 is at (3, 0, 3). The division in z drops the remainder on purpose.
Vector3 Spot(int i) { return {float(i % 32) * 3, 0, float(i / 32) * 3}; }

void StepPhysics(benchmark::State& state) {
  Game game;
  game.Do([] {
    for (int i = 0; i < kBoxes; ++i) {
      Ref<SceneObject> trigger = NewObject("Trigger"), box = NewObject("Box");
      trigger->SetPosition(Spot(i));
      trigger->Add<BoxCollider>()->SetIsTrigger(true);
      box->SetPosition(Spot(i) + Vector3(float(i % 7) * 0.2f, 0, 0));
      box->Add<BoxCollider>();
      Ref<Rigidbody> body = box->Add<Rigidbody>();
      body->SetUseGravity(false);
      body->SetVelocity(kDrift);
    }
  });
  // Taking in 2,000 new objects is not part of the timing.
  game.Step(0.02f);
  for (auto _ : state) game.Step(0.02f);
}

void StepBulletAlone(benchmark::State& state) {
  btBoxShape shape({0.5f, 0.5f, 0.5f});
  // Declared before the world, which still touches its bodies when it is destroyed.
  std::vector<std::unique_ptr<btRigidBody>> bodies;
  btDefaultCollisionConfiguration configuration;
  btCollisionDispatcher dispatcher(&configuration);
  btDbvtBroadphase broadphase;
  btSequentialImpulseConstraintSolver solver;
  btDiscreteDynamicsWorld world(&dispatcher, &broadphase, &solver, &configuration);
  world.setGravity({0, 0, 0});
  // Bodies that aren't active, as resting ones, keep their bounding boxes instead of having them
  // computed anew each step.
  world.setForceUpdateAllAabbs(false);
  auto add = [&](float mass, const Vector3& at) -> btRigidBody& {
    btRigidBody& body =
        *bodies.emplace_back(std::make_unique<btRigidBody>(mass, nullptr, &shape, btVector3(mass, mass, mass)));
    // Set before the body is added, since adding it enters its bounding box at this place.
    body.getWorldTransform().setOrigin({at.x, at.y, at.z});
    world.addRigidBody(&body);
    return body;
  };
  for (int i = 0; i < kBoxes; ++i) {
    // Mass 0 makes a body static. The flags are replaced as a whole, so that one is named again
    // beside the one that lets boxes pass through.
    add(0, Spot(i)).setCollisionFlags(btCollisionObject::CF_STATIC_OBJECT | btCollisionObject::CF_NO_CONTACT_RESPONSE);
    add(1, Spot(i) + Vector3(float(i % 7) * 0.2f, 0, 0)).setLinearVelocity({kDrift.x, kDrift.y, kDrift.z});
  }
  // With 0 substeps Bullet advances by exactly the time given, in one step.
  world.stepSimulation(0.02f, 0);
  for (auto _ : state) world.stepSimulation(0.02f, 0);
}

BENCHMARK(StepPhysics)->Iterations(kSteps)->Repetitions(3);
BENCHMARK(StepBulletAlone)->Iterations(kSteps)->Repetitions(3);
const Bar physics("Physics step with 1,000 boxes among 1,000 triggers, against Bullet alone", "StepPhysics",
                  "StepBulletAlone", 2);

}  // namespace
}  // namespace engine
