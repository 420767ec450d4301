/*
 * Builds small scenes from inline JSON in which shots, boulders, tossed items and props meet
 * crates, walls and a floor, then steps the physics and reads what is left of health, position or
 * the object itself. The damage is checked as an exact remainder in most places, so a second hit
 * shows as well as a missing one. Several tests keep a reference to an object that is destroyed on
 * the way and check that it has become empty.
 */
#include "engine/physics/Physics.h"
#include "game/character/combat/BasicProjectile.h"
#include "game/character/combat/ProjectileShooter.h"
#include "game/gameplay/damage/ItemDamageable.h"
#include "game/gameplay/damage/ItemKnockbackable.h"
#include "game/gameplay/damage/PortableDamageableBody.h"
#include "game/gameplay/damage/ReflectableObject.h"
#include "game/gameplay/damage/StompComponent.h"
#include "game/gameplay/damage/TossItemComponent.h"
#include "game/gameplay/grab/AirborneComponent.h"
#include "game/gameplay/props/TankThrowableHazzard.h"
#include "tests/support/TestGame.h"

namespace gearlock {

namespace {

struct DamageBodies : testing::Test {
  // The game member is built before this body runs, so the templates are added once it exists and
  // before any test loads a scene that names them.
  DamageBodies() {
    // The box is 4 high around its origin, so a crate at y = 0 reaches up to 2 and stands in the
    // way of shots at y = 1.
    AssetStore::Current().AddTemplate("Test/Crate", R"({ "layer": "Enemy", "components": {
      "BoxCollider": { "size": [1, 4, 1] }, "ItemDamageable": { "health": 50 } } })");
    AssetStore::Current().AddTemplate("Test/Bullet",
                                      R"({ "components": { "SphereCollider": {}, "BasicProjectile": {} } })");
    // A height of 1 around y = -0.5 puts the top of the floor at y = 0, the level that the landing
    // checks expect.
    game.Load(R"([ { "components": { "GameTickManager": {} } },
      { "layer": "Ground", "position": [0, -0.5, 0], "components": { "BoxCollider": { "size": [60, 1, 60] } } } ])");
  }

  int Health(const char* crate) { return game.Get<ItemDamageable>(crate).health; }

  TestGame game{WithContent()};
};

TEST_F(DamageBodies, AShotPassesWhatIgnoresItAndHomesInOnlyWhenToldTo) {
  game.Load(
      R"([ { "name": "Ghost", "layer": "Enemy", "position": [3, 1, 0], "components": { "BoxCollider": {}, "PortableDamageableBody": {} } },
    { "template": "Test/Crate", "name": "Ahead", "position": [8, 0, 0] }, { "template": "Test/Crate", "name": "Aside", "position": [-20, 0, 3] },
    { "name": "Gun", "position": [0, 1, 0], "components": { "ProjectileShooter": { "basicProjectile": "template:Test/Bullet", "layerMask": ["Enemy"], "speed": 12, "radius": 0.3 } } },
    { "name": "Seeker", "position": [0, 1, 0], "components": { "ProjectileShooter": { "basicProjectile": "template:Test/Bullet", "layerMask": ["Enemy"], "speed": 12, "radius": 0.3, "isHoming": true } } } ])");
  // The target lies at y = 9, far above the crate, and the shot still hits, so the height of the
  // target does not tilt it. The ghost at x = 3 is in its path and lets it through.
  game.Get<ProjectileShooter>("Gun").Shoot(3, {8, 9, 0}, {});
  // Aimed along z = 0, this passes the crate at z = 3, whose box begins at 2.5. The homing shot
  // below has the same target but turns aside.
  game.Get<ProjectileShooter>("Gun").Shoot(5, {-20, 0, 0}, {});
  game.Get<ProjectileShooter>("Seeker").Shoot(7, {-20, 0, 0}, {});
  // At speed 12 this covers 30 units, enough for the crate 20 units away.
  game.StepSeconds(2.5f);
  EXPECT_EQ(Health("Ahead"), 47);
  // Only the homing shot's 7 is missing. Had the plain shot hit as well, 38 would be left.
  EXPECT_EQ(Health("Aside"), 43);
  // The one still in flight is the plain shot that missed.
  EXPECT_EQ(SceneManager::FindAll<BasicProjectile>().Count(), 1);
}

// The boulder starts inside its thrower and must not hurt it on the way out, only after the weapon
// has sent it back.
TEST_F(DamageBodies, AWeaponSendsABoulderBackOnce) {
  game.Load(
      R"([ { "template": "Test/Crate", "name": "Thrower" }, { "template": "Enemy/Things/Boulder", "name": "Boulder", "position": [0, 1, 0] },
    { "layer": "PlayerWeapon", "position": [6, 1, 0], "components": { "SphereCollider": { "isTrigger": true }, "WeaponHitBox": {} } } ])");
  const Ref<ReflectableObject> boulder = &game.Get<ReflectableObject>("Boulder");
  boulder->SetDamage(4).SetVelocity({10, 0, 0});
  game.StepSeconds(0.6f);
  EXPECT_EQ(Health("Thrower"), 50);
  // By now the weapon has turned it round. If this second call worked, the boulder would fly off
  // again and the thrower would keep its 50.
  boulder->Reflect();
  game.StepSeconds(0.6f);
  EXPECT_EQ(Health("Thrower"), 46);
  EXPECT_FALSE(boulder);
}

// The first wall ends at x = -0.5, right beside the boulders at x = 0, and must not burst them.
// The far wall begins at x = 8, which the boulder at z = 5 reaches in about 0.8 seconds, while the
// other meets the crate at x = 6.
TEST_F(DamageBodies, ABoulderLeavesTheWallThatItIsThrownFromAndBurstsOnTheNext) {
  game.Load(
      R"([ { "layer": "EnvObject", "position": [-1.5, 2, 0], "components": { "BoxCollider": { "size": [2, 4, 20] } } },
    { "layer": "EnvObject", "position": [9, 2, 0], "components": { "BoxCollider": { "size": [2, 4, 20] } } },
    { "template": "Test/Crate", "name": "Hero", "layer": "Player", "position": [6, 0, 0] },
    { "template": "Enemy/Things/Boulder", "name": "Hit", "position": [0, 1, 0] },
    { "template": "Enemy/Things/Boulder", "name": "Miss", "position": [0, 1, 5] } ])");
  for (const char* boulder : {"Hit", "Miss"}) game.Get<ReflectableObject>(boulder).SetDamage(4).SetVelocity({10, 0, 0});
  game.StepSeconds(1.2f);
  EXPECT_EQ(Health("Hero"), 46);
  EXPECT_TRUE(SceneManager::FindAll<ReflectableObject>().IsEmpty());
}

TEST_F(DamageBodies, SpitThatMeetsAWallComesBackToTheFloor) {
  game.Load(R"([ { "layer": "EnvObject", "components": { "BoxCollider": { "center": [7, 2, 0], "size": [2, 4, 20] } } },
    { "template": "Enemy/Things/Spit", "name": "Spit", "position": [0, 3.4, 0] } ])");
  // Components get a step to start before the toss uses them.
  game.Step();
  // The target at x = 8 is on the far face of a wall that spans x = 6 to 8 and is 4 high, so the
  // spit cannot arrive there.
  AirborneComponent::ApplyTargetedToss(&game.Get<SceneObject>("Spit"), {8, 0, 0}, true);
  game.StepSeconds(2.5f);
  // The puddle has to lie on the floor, not hang on the wall where the spit struck.
  EXPECT_NEAR(game.Get<SceneObject>("Puddle").Position().y, 0, 0.1f);
}

TEST_F(DamageBodies, ABodyMayBeDestroyedByItsOwnBlow) {
  game.Load(
      R"([ { "template": "Test/Crate", "name": "Crate" }, { "name": "Acid", "layer": "PlayerWeapon", "components": {
    "Rigidbody": { "isKinematic": true }, "SphereCollider": { "isTrigger": true },
    "PortableDamagingBody": { "damage": 4, "layerMasks": ["Enemy"], "isForCollisions": false } } } ])");
  // The handler destroys the acid while its own blow is still being dealt, so the code that deals
  // it must cope with losing its owner. One blow of 4 in five steps leaves 46.
  game.Get<ItemDamageable>("Crate").onDamage += [this] { Destroy(&game.Get<SceneObject>("Acid")); };
  game.Step(5);
  EXPECT_EQ(Health("Crate"), 46);
}

TEST_F(DamageBodies, OnlyAStompBreaksAStompableProp) {
  game.Load(
      R"([ { "name": "Nut", "components": { "ItemStompable": { "health": 50 } } }, { "name": "Boot", "components": { "StompComponent": {} } },
    { "name": "Fist", "components": { "PortableDamagingBody": {} } } ])");
  const Ref<ItemStompable> nut = &game.Get<ItemStompable>("Nut");
  // The blow of 99 exceeds the health of 50, so it is the kind of source that saves the nut, not
  // the amount.
  EXPECT_EQ(nut->TryGetDamaged(99, game.Get<SceneObject>("Fist").Find<IDamageSource>()), DamageHitInfo::ignored);
  EXPECT_EQ(nut->GetStomped(&game.Get<StompComponent>("Boot")), DamageHitInfo::success);
  EXPECT_FALSE(nut);
}

TEST_F(DamageBodies, ABallHurtsWhatItSlidesIntoAndLandsAfterAToss) {
  // The crate's 500 health replaces the template's 50, so it outlasts repeated contact, and the
  // check asks only for some loss.
  game.Load(
      R"([ { "name": "Ball", "components": { "Rigidbody": { "isKinematic": true }, "SphereCollider": { "center": [0, 0.5, 0] }, "ItemKnockbackable": {} } },
    { "template": "Test/Crate", "name": "Crate", "position": [3.5, 0, 0], "components": { "Rigidbody": { "isKinematic": true }, "ItemDamageable": { "health": 500 } } } ])");
  game.Step(2);
  ItemKnockbackable& ball = game.Get<ItemKnockbackable>("Ball");
  ball.GetKnockbacked({30, 0, 0});
  game.StepSeconds(1);
  EXPECT_LT(Health("Crate"), 500);

  // Takes the crate out of the way, so the toss goes up and down undisturbed.
  Destroy(&game.Get<SceneObject>("Crate"));
  ball.TossedUpward();
  game.StepSeconds(0.4f);
  EXPECT_GT(ball.Position().y, 2);
  // The same blow of 1 is ignored in the air and reflected on the floor, which tells whether the
  // ball knows that it has landed.
  EXPECT_EQ(ball.TryGetDamaged(1), DamageHitInfo::ignored);
  game.StepSeconds(2);
  EXPECT_NEAR(ball.Position().y, 0, 0.1f);
  EXPECT_EQ(ball.TryGetDamaged(1), DamageHitInfo::reflected);
}

TEST_F(DamageBodies, ATossReportsItsEndOnceEvenWhenAnotherCutsItShort) {
  game.Load(
      R"([ { "name": "Ball", "components": { "Rigidbody": {}, "SphereCollider": { "center": [0, 0.5, 0] } } } ])");
  std::string heard;
  for (const char* toss : {"a", "b"}) {
    // The letter is captured by value because the callback may run after the loop has moved on.
    // The second toss starts after 0.2 seconds, while the first is still in the air.
    TossItemComponent::ApplyTo(
        &game.Get<SceneObject>("Ball"), {}, {}, [&] { heard += " landed"; }, [&, toss] { heard += toss; });
    game.StepSeconds(0.2f);
  }
  game.StepSeconds(3);
  // Each toss is heard once by its letter, and there is one landing for the two of them.
  EXPECT_EQ(heard, "ab landed");
  EXPECT_FALSE(game.Get<SceneObject>("Ball").Find<TossItemComponent>());
}

TEST_F(DamageBodies, ADangerousItemHurtsAsItFallsAndShatters) {
  // The edge names no damage of its own, so the 6 that the crate loses comes from the item that
  // carries it.
  AssetStore::Current().AddTemplate(
      "Test/Edge", R"({ "components": { "SphereCollider": { "isTrigger": true }, "PortableDamagingBody": {} } })");
  game.Load(R"([ { "template": "Test/Crate", "name": "Crate", "layer": "Player", "position": [8, 0, 0] },
    { "name": "Rock", "components": { "Rigidbody": { "isKinematic": true }, "AirborneComponent": { "enabled": false },
      "ReflectableTossedItem": { "damage": 6, "damagerPref": "template:Test/Edge" } } } ])");
  game.Step();
  const Ref<SceneObject> rock = &game.Get<SceneObject>("Rock");
  // The toss ends where the crate stands, so the rock hits as it comes down and is gone
  // afterwards.
  AirborneComponent::ApplyTargetedToss(rock, {8, 0, 0}, false);
  game.StepSeconds(1);
  EXPECT_EQ(Health("Crate"), 44);
  EXPECT_FALSE(rock);
}

TEST_F(DamageBodies, ARockThatBreaksInTheAirBreaksOnce) {
  game.Load(R"([ { "template": "Enemy/Things/Rock", "name": "Rock" } ])");
  game.Step();
  ItemDamageable& rock = game.Get<ItemDamageable>("Rock");
  int blows = 0;
  // Counts the blows that arrive. Breaking must not deal the rock another one from within the
  // first.
  rock.onDamage += [&] { ++blows; };
  AirborneComponent::ApplyTargetedToss(&rock.GetObject(), {8, 0, 0}, false);
  // Long enough to be off the ground and too short to land, so the blow falls in mid-air.
  game.StepSeconds(0.2f);
  rock.CallGetDamaged(4);
  EXPECT_EQ(blows, 1);
}

}  // namespace

}  // namespace gearlock
