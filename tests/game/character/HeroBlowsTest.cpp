/*
 * Drives heroes through a test yard by key presses and direct calls, and checks what blows do to
 * both sides. Cases enter one or two heroes, set up weapon, effect or tuning values, let game time
 * pass and then read state, health, position or recorded hits. Phases take time, so an expectation
 * placed before enough stepping would read the phase before. A plain hit on a standing hero brings
 * a stagger without loss of health, so the case that needs a downed hero staggers them first.
 */
#include "engine/navigation/NavMeshAgent.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Rigidbody.h"
#include "game/battle/effects/BattleEffectVariable.h"
#include "game/character/CharacterHealth.h"
#include "game/character/CharacterMovement.h"
#include "game/character/TeleportDetectorView.h"
#include "game/character/combat/SpinningWeapons.h"
#include "game/character/combat/SuperArmor.h"
#include "game/character/combat/Weapon.h"
#include "game/core/observable/Variables.h"
#include "game/enemy/EnemyBehaviour.h"
#include "game/gameplay/damage/DamageableComponent.h"
#include "tests/game/character/HeroYard.h"

namespace gearlock {
namespace {

struct HeroBlowsTest : HeroYard {};

// Punches

TEST_F(HeroBlowsTest, APunchHitsEachColliderInFrontOncePerSwing) {
  Enter(1, kDummy);
  CountHits();
  // The bonuses apply in a fixed order: 10 and a quarter make 12.5, the addition makes 14.5 and
  // the multiplier 72.5. Adding 2 before the percentage would give 75.
  Hero().GetWeapon()->static1.damage = 10;
  Hero().GetWeapon()->static1.movementCurve = {};
  Hero().GetWeapon()->static1.knockback = 0;
  AddEffect("Player Damage Addition Percentage", 0.25);
  AddEffect("Player Damage Addition", 2);
  AddEffect("Player Damage Multiplier", 5);
  Press("J");
  Press("J");
  // Parentheses make four entries of 72, not the pair 4 and 72. Two presses give two entries
  // apiece, so a collider met in several frames of a swing counts once.
  EXPECT_EQ(hits, std::vector(4, 72));  // 72.5 goes to the even side
  EXPECT_EQ(State(), "Idle");

  for (const Vector2 facing : {Vector2(1, 0), {-1, 0}, {0, 1}, {1, 1}, {1, -1}}) {
    hits.clear();
    Hero().SetDirection(facing.x, facing.y);
    // Normalising keeps diagonals at 2.4 units too; (1, 1) has length 1.41 and would otherwise put
    // the dummy about 3.4 units away.
    game.Get<SceneObject>("Dummy").SetPosition(Hero().Position() + Vector3(facing.x, 0, facing.y).Normalized() * 2.4f +
                                               Vector3::Up());
    Press("J");
    EXPECT_EQ(hits.size(), 2u) << facing.x << " " << facing.y;
  }
}

TEST_F(HeroBlowsTest, APunchPassesFriends) {
  Enter(2);
  Hero(2).Warp(Hero().Position() + Hero().rotatedTransform->Forward() * 1.5f);
  Press("J", 0.3f);
  EXPECT_EQ(State(2), "Idle");
}

TEST_F(HeroBlowsTest, ALungeCarriesAPunchFurther) {
  Enter();
  const auto reach = [&] {
    // Measured from where this punch starts, since the second begins where the first ended.
    const Vector3 start = Hero().Position();
    Press("J");
    return Distance(start, Hero().Position());
  };
  const float plain = reach();
  BattleEffectVariable::Get()->AddEffectBool("test", "Player Weapon Movement Dash", true);
  Hero().SetActive(false);
  Hero().SetActive(true);
  game.StepSeconds(1.5f);
  EXPECT_GT(reach(), plain + 0.8f);
}

TEST_F(HeroBlowsTest, ADodgeProbeListsWhatIsInTheWayFromTheFarEndBack) {
  game.Load(R"([
    { "name": "Probe", "components": { "CapsuleCollider": { "enabled": false }, "TeleportDetectorView": { "Collider": "." } } },
    { "name": "Near", "position": [3, 0, 0], "components": { "BoxCollider": {} } },
    { "name": "Far", "position": [7, 0, 0], "components": { "BoxCollider": {} } },
    { "name": "Beyond", "position": [13, 0, 0], "components": { "BoxCollider": {} } } ])");
  TeleportDetectorView& probe = game.Get<TeleportDetectorView>("Probe");
  // A probe of length 10 reaches the boxes at 3 and 7 and stops short of the one at 13.
  probe.Teleport({1, 0}, 10);
  std::string names;
  for (const Ref<Collider>& hit : probe.HittedObject) names += hit->Name();
  EXPECT_EQ(names, "FarNear");
}

// Weapons

TEST_F(HeroBlowsTest, TheWeaponTakesRequestsByPhase) {
  Enter();
  Weapon& weapon = *Hero().GetWeapon();
  // Half-second phases place the checks: anticipation until 0.5, action until 1.0, overshoot until
  // 1.5.
  weapon.static1.tAnticipation = weapon.static1.tAction = weapon.static1.tOvershoot = 0.5f;
  int swings = 0, completed = 0, interrupted = 0;
  weapon.OnSwingAttack += [&] { ++swings; };
  const auto attack = [&] { weapon.Attack([&] { ++completed; }, DamageSourceType::Normal); };
  attack();
  // The checks fall at 0.35 and 0.7 seconds. New attacks are turned down at both, but an interrupt
  // is refused in the anticipation and accepted in the action, so isInAction is also the expected
  // answer.
  for (const bool isInAction : {false, true}) {
    game.StepSeconds(0.35f);
    attack();
    EXPECT_FALSE(weapon.TryHeavyAttack());
    EXPECT_EQ(weapon.Interrupt("Dodge", {}), isInAction);
  }
  game.StepSeconds(0.5f);
  EXPECT_EQ(swings, 1);
  attack();  // in the overshoot
  game.StepSeconds(2);
  EXPECT_EQ(swings, 2);
  EXPECT_EQ(completed, 1);

  attack();
  game.StepSeconds(0.7f);
  // At 0.7 seconds the interrupt is accepted: its own callback runs in place of the attack's
  // completion, so completed stays at 1.
  weapon.Interrupt("Dodge", [&] { ++interrupted; });
  game.StepSeconds(2);
  EXPECT_EQ(interrupted, 1);
  EXPECT_EQ(completed, 1);
}

TEST_F(HeroBlowsTest, TheWeaponsOwnMachineStartsAndEndsSwings) {
  Enter();
  Weapon& weapon = *Hero().GetWeapon();
  weapon.static2.damage = 77;
  std::vector<int> dealt;
  weapon.onAttack += [&](int damage) { dealt.push_back(damage); };
  EXPECT_FALSE(weapon.Transition("Idle"));
  for (int i = 0; i < 2; ++i) {
    EXPECT_TRUE(weapon.Transition("Attack"));
    game.StepSeconds(1);
  }
  // Going to Idle at once ends the third swing before it deals damage. That leaves two entries,
  // the first from static1 and the follow-up from static2.
  EXPECT_TRUE(weapon.Transition("Attack"));
  EXPECT_TRUE(weapon.Transition("Idle"));
  game.StepSeconds(1);
  EXPECT_EQ(dealt, std::vector({weapon.static1.damage, 77}));
}

TEST_F(HeroBlowsTest, SpinningWeaponsHurtAllThatIsNearButTheirHolder) {
  Enter(2, std::string(kDummy) + R"(,
    { "template": "Crate", "name": "Fan", "position": [16.5, 0, 15], "components": { "RotateWeapon": { "radius": 9, "damage": 3 } } },
    { "name": "Star", "position": [3, 1, 3], "components": { "Rigidbody": { "isKinematic": true },
      "SphereCollider": { "isTrigger": true }, "Morningstar": { "_damage": 2, "_knockback": 5 } } })");
  CountHits();
  Press("K");
  Hero(2).Warp(Hero().Position() + Vector3::Right() * 3);
  game.Step(2);
  game.Get<RotateWeapon>("Fan").RotateAttack();
  // Two entries of 3. The friend, 3 units away and inside the radius of 9, is staggered, while the
  // holder at the centre goes on carrying.
  EXPECT_EQ(hits, std::vector(2, 3));
  EXPECT_EQ(State(2), "Staggered");
  EXPECT_EQ(State(), "IdleCarrying");
  // The star strikes from 0.8 units to the left, so its knockback must push the hero right, from
  // 16.5 past 16.8.
  game.Get<SceneObject>("Star").SetPosition(Hero().Position() + Vector3(-0.8f, 1, 0));
  game.Step(15);
  EXPECT_EQ(State(), "Staggered");
  EXPECT_GT(Hero().Position().x, 16.8f);
}

// Armour

TEST_F(HeroBlowsTest, AnEnemyWearsArmourUntilItsActionEnds) {
  Enter();
  Weapon& weapon = *Hero().GetWeapon();
  const Ref<SceneObject> body = Hero().GetGameObject();
  body->Add<EnemyBehaviour>();  // all that a weapon asks of its wielder
  weapon.static1.tAnticipation = weapon.static1.tAction = weapon.static1.tOvershoot = 0.5f;
  for (const bool hasPattern : {false, true}) {
    // Without a pattern the armour prevents the stagger but lets all 5 damage through; with one,
    // nothing gets through. The plain round comes first because nothing here takes the override
    // off again.
    if (hasPattern) weapon.OverrideSuperArmor(Crate({})->GetObject().Add<SuperArmor>());
    weapon.Attack({}, DamageSourceType::Normal);
    // This lands in the action. Another 0.4 seconds reaches 1.2, in the overshoot, where the
    // armour is already gone and the weapon accepts the next round's attack.
    game.StepSeconds(0.8f);
    EXPECT_FALSE(SuperArmor::CanBeStaggered(body, DamageSourceType::Normal));
    EXPECT_EQ(SuperArmor::ReduceDamage(body, DamageSourceType::Normal, 5), hasPattern ? 0 : 5);
    game.StepSeconds(0.4f);
    EXPECT_FALSE(body->Find<SuperArmor>());
  }
}

TEST_F(HeroBlowsTest, ArmourCountsByKindAndTheStrongestWins) {
  game.Load(R"([{ "name": "Body", "components": {
    "SuperArmor": { "damageReduction": 0.5, "isStaggerable": true },
    "SuperArmor#2": { "damageReduction": 0.75, "affectedSource": ["Heavy"], "isStaggerAttacker": true, "attackerKnockback": 4 },
    "SuperArmor#3": { "isArmorActive": false, "attackerKnockback": 9 } } }])");
  const Ref<SceneObject> body = &game.Get<SceneObject>("Body");
  using enum DamageSourceType;
  // Nothing meets no armour and keeps 5. Normal is halved to 2.5, which becomes 2. Heavy takes the
  // stronger reduction of 0.75, leaving 1.25, which becomes 1.
  for (const auto& [kind, damage, punishes] : {std::tuple{Nothing, 5, false}, {Normal, 2, false}, {Heavy, 1, true}}) {
    EXPECT_EQ(SuperArmor::ReduceDamage(body, kind, 5), damage);
    EXPECT_EQ(SuperArmor::GetAttackerStaggerValue(body, kind), punishes);
    EXPECT_EQ(SuperArmor::CanBeStaggered(body, kind), !punishes);
  }
  // The third armour offers 9 but is inactive, so the second one's 4 stands.
  EXPECT_EQ(SuperArmor::GetReflectedKnockbackValue(body), 4);
}

TEST_F(HeroBlowsTest, HealthFallsOnlyWhileStunnedByArmour) {
  Enter(1, kDummy);
  Tuning().characterHealthValue = 4;
  const int full = Hero().Health().currentHealth();
  Hero().TryGetDamaged(7);
  EXPECT_EQ(State(), "Staggered");
  game.StepSeconds(1);
  EXPECT_EQ(Hero().Health().currentHealth(), full);

  // Punching armour that staggers its attacker opens the hero to harm. With 4 damage to a point, 7
  // comes to 1.75 and costs 2; the hit straight after is ignored, so the loss stays at 2.
  game.Get<SceneObject>("Dummy").Add<SuperArmor>()->isStaggerAttacker = true;
  Press("J", 0.1f);
  EXPECT_EQ(State(), "Staggered");
  EXPECT_EQ(Hero().TryGetDamaged(7), DamageHitInfo::success);
  EXPECT_EQ(Hero().TryGetDamaged(7), DamageHitInfo::ignored);
  EXPECT_EQ(Hero().Health().currentHealth(), full - 2);
  Hero().GetHealed(9);
  EXPECT_EQ(Hero().Health().currentHealth(), full);
}

// Being hit

TEST_F(HeroBlowsTest, AKnockbackMovesTheHeroAndProlongsTheStagger) {
  Enter();
  Tuning().knockbackDamping = 0.5f;
  Hero().TryGetDamaged(1);
  Hero().GetKnockbacked({10, 5, 0});
  game.Step(90);
  EXPECT_EQ(State(), "Staggered");
  game.Step(20);
  EXPECT_EQ(State(), "Idle");
  EXPECT_NEAR(Hero().Position().x, 16.5f + 8.25f, 0.3f);
}

TEST_F(HeroBlowsTest, ACrowdHoldsAHeroNoLongerThanItsFirstPush) {
  Enter();
  Tuning().knockbackDamping = 0.5f;
  Hero().TryGetDamaged(1);
  // Pushes come at 0, 0.3, 0.6 and 0.9 seconds. The hero is free by 1.2; if later pushes restarted
  // the stagger, the last would hold them until 1.9.
  for (int push = 0; push < 4; ++push) {
    EXPECT_EQ(State(), "Staggered");
    Hero().GetKnockbacked({6, 0, 0});  // lasts a second
    game.StepSeconds(0.3f);
  }
  EXPECT_EQ(State(), "Idle");
}

TEST_F(HeroBlowsTest, ANudgeGoesAsFarOnAFastScreen) {
  Enter();
  // Returns the way covered, as the second nudge starts where the first ended. Braking by a fixed
  // share per frame would act four times as often at 240 frames a second and cut the way short.
  const auto way = [&](float frame) {
    const float start = Hero().Position().x;
    Hero().GetKnockbacked({2, 0, 0});
    game.StepSeconds(1, frame);
    return Hero().Position().x - start;
  };
  const float usual = way(1 / 60.0f);
  EXPECT_GT(usual, 0.2f);
  EXPECT_NEAR(way(1 / 240.0f), usual, usual * 0.15f);
}

TEST_F(HeroBlowsTest, APushMovesAHeroWhoCanWalkNoFurther) {
  Enter();
  Hero().GetKnockbacked({8, 0, 0});
  game.StepSeconds(1.5f);
  EXPECT_NEAR(Hero().Position().x, 16.5f + 8 / Tuning().knockbackDamping, 0.3f);
}

TEST_F(HeroBlowsTest, ADownedHeroGetsUpBesideAHealthyFriendOrInTime) {
  Enter(2);
  Hero(2).Warp(Hero().Position() + Vector3(2, 0, 0));
  // With a friend at 2 points the hero is up within 2 seconds. With a friend at 1 they stay down,
  // can limp about, and rise once reviveTimer has run out.
  for (const int friendsHealth : {2, 1}) {
    Hero(2).Health().SetCurrentHealth(friendsHealth);
    // The stagger has to come first, or the hit of 100 would stagger the hero and cost no health.
    Hero().ExternalStagger();
    Hero().TryGetDamaged(100);
    game.StepSeconds(2);
    if (friendsHealth == 1) {
      EXPECT_EQ(State(), "Down");
      EXPECT_EQ(Hero().animator()->StateName(), "down");
      Play("hold A\nwait 20");
      EXPECT_NEAR(Hero().Movement().GetVelocity().x, -Tuning().moveVelocityLimping, 0.01f);
      Play("release A");
      game.StepSeconds(Tuning().reviveTimer);
    }
    EXPECT_EQ(State(), "Idle");
    EXPECT_EQ(Hero().Health().currentHealth(), 1);
    EXPECT_FALSE(Hero().Health().isInvulnerable);
    EXPECT_EQ(Hero().Find<NavMeshAgent>()->Speed(), Tuning().moveVelocity) << "the limp is over";
  }
  Hero(2).Health().SetCurrentHealth(5);
  Hero().Health().Revive(&Hero(2), false);
  // Called directly, the revival takes the hero from 1 to 2 and the helper from 5 to 3.
  EXPECT_EQ(Hero().Health().currentHealth(), 2);
  EXPECT_EQ(Hero(2).Health().currentHealth(), 3);
}

}  // namespace
}  // namespace gearlock
