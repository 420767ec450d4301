/*
 * Boards enemies onto a tank deck and steps the simulated game until a condition holds or a time
 * limit in seconds runs out. Two parameterized suites draw their kinds from the enemy template
 * folder, so a kind is named by its file: one suite beats it and compares its condition in two
 * lives, the other lets it strike a hero who stands still. The tests after them each take one or a
 * few named kinds, or a skill, and force the situation by warping the hero, moving an agent or
 * switching a state. Exact outcomes of a blow (success, reflected, ignored) serve as the probe for
 * shells, shields and burrows.
 */
#include <filesystem>
#include <set>

#include "engine/navigation/NavMesh.h"
#include "engine/physics/Collider.h"
#include "game/battle/ai/TankAIController.h"
#include "game/character/CharacterHealth.h"
#include "game/character/combat/Skill.h"
#include "game/character/combat/SuperArmor.h"
#include "game/data/registry/ProjectileScrapSet.h"
#include "game/data/registry/VariableGetter.h"
#include "game/enemy/attacks/AuraEmitter.h"
#include "game/enemy/movement/TossableEnemyComponent.h"
#include "game/enemy/species/EnemyScrapCarrier.h"
#include "game/enemy/states/EnemyState.h"
#include "game/gameplay/damage/DamageableComponent.h"
#include "game/gameplay/damage/PortableDamageableBody.h"
#include "game/gameplay/grab/GrabableComponent.h"
#include "game/gameplay/grab/ItemGrabber.h"
#include "game/gameplay/props/ThrowWeapon.h"
#include "game/presentation/effects/SpriteRecolor.h"
#include "game/tank/belts/PipeAssembler.h"
#include "game/tank/scrap/ProjectileScrapController.h"
#include "tests/game/enemy/Deck.h"

namespace gearlock {

namespace {

/// All that an enemy could carry over from one life to the next.
std::string Condition(EnemyBehaviour& enemy) {
  // Everything goes into one string, so two moments compare with a single check and a failure
  // prints both in readable form. The reduced damage of a sample blow of 4 brings in armour, which
  // health and speed alone would not show.
  std::string text =
      fmt::format("{} of {} at speed {}, blow of 4 deals {}\n", enemy.health->GetHealth(), enemy.health->GetMaxHealth(),
                  enemy.agent->Speed(), enemy.health->GetReducedDamage(4, DamageSourceType::Normal));
  // The tint counts only as white or not white, so two different tints read the same here.
  text += fmt::format("agent {}, tinted {}, dead {}\n", enemy.agent->IsEnabled(),
                      enemy.spriteRecolor->GetColor() != Color::White(), enemy.GetAnimatorBool("isDead"));
  // The word appears only while a normal blow cannot stagger the enemy, so armour left over from
  // an attack adds a line to the text.
  if (!enemy.health->IsArmorStaggerable(DamageSourceType::Normal)) text += "steady\n";
  // Lists enabled colliders by name, so a hit box left on after an attack shows up. The detector
  // is left out, and the order is that of the search, which has to be the same in both texts for
  // them to be equal.
  for (const Ref<Collider>& collider : enemy.GetObject().FindAllBelow<Collider>())
    if (collider->IsEnabled() && collider->Name() != "Detector") text += collider->Name() + "\n";
  return text;
}

// The parameter is the name of the enemy template, handed on to Board().
struct Species : Deck, testing::WithParamInterface<std::string> {};

// The first life is recorded early, then fought to its end, and the second life has to give the
// same text.
TEST_P(Species, IsBeatenWithWhatTheStageOffersAndComesBackFresh) {
  const Ref<EnemyBehaviour> enemy = Board(GetParam());
  // The second life is also read after 0.05 seconds, so both texts describe the enemy at the same
  // age. Change one wait and the other must follow.
  Play(0.05f);
  const std::string fresh = Condition(*enemy);
  // The hero moves during the fight, so the starting place is kept for the second life.
  const Vector3 stand = hero->Position();
  Play(3);  // it gets the first word

  // From here the player fights. The radius of 100 exceeds the whole area checked below: 36 by 21
  // has a diagonal of about 42.
  player.isResting = false;
  player.guardRadius = 100;
  const bool isBeaten = PlayUntil(
      [&] {
        // The place is checked whenever the condition is evaluated, not just at the end. A failed
        // EXPECT does not stop the wait by itself, so HasFailure() ends it instead of repeating
        // the message for up to 300 seconds.
        const Vector3 place = enemy->Position();
        EXPECT_TRUE(place.x > 0 && place.x < 36 && place.z > 0 && place.z < 21 && place.y > -0.5f);
        return !enemy->isAlive || HasFailure();
      },
      300);
  ASSERT_TRUE(isBeaten) << enemy->currentState->Name() << ", " << Condition(*enemy);
  EXPECT_GE(Raised("Monster_Die"), 1);

  // A player who went on fighting could change the enemy before its second text is taken.
  player.isResting = true;
  hero->Warp(stand);  // some begin at once when one is near
  // Board() has to hand out the same object again. With a different one the comparison would say
  // nothing about what is carried over.
  ASSERT_EQ(Board(GetParam()), enemy);
  Play(0.05f);
  EXPECT_EQ(Condition(*enemy), fresh);
}

/// Every template that can board, so that a new one is tried without being listed.
std::vector<std::string> Kinds(std::set<std::string> without) {
  // The set is taken by value, so adding these two names leaves the caller's set as it was.
  without.insert({"Koth", "Tris"});  // they have rooms of their own
  std::vector<std::string> kinds;
  // The path is relative, so the tests have to run from the directory that holds content.
  // Subfolders are not entered, and the file name without its extension becomes the kind.
  for (const auto& item : std::filesystem::directory_iterator("content/templates/Enemy"))
    if (item.is_regular_file() && !without.contains(item.path().stem())) kinds.push_back(item.path().stem());
  // A directory is listed in no defined order, so sorting keeps the order of the tests the same on
  // each machine.
  std::ranges::sort(kinds);
  return kinds;
}

// The kind itself becomes the suffix of the test name. GoogleTest accepts only letters, digits and
// underscores there, which limits how a template file may be named.
const auto kNameOfKind = [](const auto& info) { return info.param; };
INSTANTIATE_TEST_SUITE_P(Boarders, Species, testing::ValuesIn(Kinds({})), kNameOfKind);

// A suite of its own with the same fixture, because a suite's tests run for each of its parameters
// and this one needs a shorter list of kinds.
struct Attacker : Species {};
constexpr const char* kHarmless = "\nOne that hurts nobody belongs into kNoThreatToWhoStandsStill.";

// The hero is never told to move or fight here, so a stagger can be put down to the enemy.
TEST_P(Attacker, WarnsAndThenHitsAHeroWhoStandsStill) {
  const Ref<EnemyBehaviour> enemy = Board(GetParam());
  const auto isHit = [&] { return hero->IsInState("Staggered"); };
  // A hit ends this wait too. An enemy that strikes without warning then fails the next check, as
  // the hero is already staggered when it begins.
  ASSERT_TRUE(PlayUntil([&] { return enemy->attacks->WarningCount() > 0 || isHit(); }, 15)) << kHarmless;
  // The hit must not come within 0.65 seconds of the warning, which is the time that a player has
  // to react.
  EXPECT_FALSE(PlayUntil(isHit, 0.65f));
  EXPECT_TRUE(PlayUntil(isHit, 12)) << enemy->currentState->Name() << kHarmless;
}

// These kinds skip only the Attacker suite and are still beaten in the Species suite. A new
// template joins both unless it is named here.
const std::set<std::string> kNoThreatToWhoStandsStill = {"Bailiff", "Bat", "Drone", "Gremlin", "Magpie", "Stinkbloom"};
INSTANTIATE_TEST_SUITE_P(Boarders, Attacker, testing::ValuesIn(Kinds(kNoThreatToWhoStandsStill)), kNameOfKind);

using Boarders = Deck;

// Belts have to be moved twice: by the pounce, and then by what the gremlin does on its own.
TEST_F(Boarders, AGremlinThrowsBeltsAbout) {
  List<BeltHome> belts = BeltHome::OfAllBelts();
  // The list is captured by reference, so the same check works on the new list that is stored
  // below.
  const auto isOneAway = [&] { return belts.Any([](const BeltHome& belt) { return !belt.IsInPlace(); }); };
  const Ref<EnemyBehaviour> gremlin = Board("Gremlin");
  ASSERT_TRUE(PlayUntil([&] { return gremlin->currentState->Name() == "Chasing"; }, 5));
  gremlin->Transition("Attack1");  // it pounces
  EXPECT_TRUE(PlayUntil(isOneAway, 1.5f));
  // Takes the present places as the new homes. Without this a belt moved by the pounce would
  // satisfy the second wait at once.
  belts = BeltHome::OfAllBelts();
  EXPECT_TRUE(PlayUntil(isOneAway, 15));
}

TEST_F(Boarders, AGremlinTakesNoBeltOutOfAHand) {
  const Ref<EnemyBehaviour> gremlin = Board("Gremlin");
  // The target is read on the next line, so the wait asks for a path as well as the state.
  ASSERT_TRUE(PlayUntil([&] { return gremlin->IsInState("Chasing") && gremlin->agent->HasPath(); }, 5));
  const Ref<GrabableComponent> belt = gremlin->currentTarget.targetConveyor()->CompGrabable();
  hero->itemGrabber()->GrabItem(belt);
  game.StepSeconds(5);
  // Only the distance on the floor counts, since a carried belt may be held at some height.
  EXPECT_LT(Distance(belt->Position().XZ(), hero->Position().XZ()), 1);
}

// Each pair names an enemy and the object that it leaves behind. The object has to appear and
// later vanish without help.
TEST_F(Boarders, IciclesMeltAndPuddlesDry) {
  for (const auto& [kind, thing] : {std::pair{"Shiver", "Icicle(Clone)"}, {"Spitter", "Puddle"}}) {
    const Ref<EnemyBehaviour> enemy = Board(kind);
    const auto isThere = [name = thing] { return static_cast<bool>(SceneManager::FindByName(name)); };
    EXPECT_TRUE(PlayUntil(isThere, 15)) << thing;
    // The maker is beaten first, or it could go on making new ones while the test waits for none
    // to be left.
    enemy->TryGetDamaged(100);
    EXPECT_TRUE(PlayUntil([&] { return !isThere(); }, 10)) << thing;
  }
}

TEST_F(Boarders, AMagpieGivesBackWhatItHasSwallowed) {
  // With the gunners' AI stopped, the crew takes no part in what becomes of the scrap.
  for (const Ref<TankAIController>& gunner : SceneManager::FindAll<TankAIController>()) gunner->StopAI();
  const Ref<EnemyBehaviour> magpie = Board("Magpie");
  ASSERT_TRUE(PlayUntil([&] { return !magpie->Find<EnemyScrapCarrier>()->CarriedScrap().IsEmpty(); }, 20));
  // The reference outlasts the carrying, so the same piece can be followed once the magpie is
  // beaten.
  const Ref<ProjectileScrapController> loot = magpie->Find<EnemyScrapCarrier>()->CarriedScrap().First();
  EXPECT_FALSE(loot->IsValidAsTarget());
  EXPECT_EQ(magpie->Find<EnemyScrapCarrier>()->CarriedScrap().Count(), 1) << "it reaches only what is near";
  magpie->TryGetDamaged(100);
  // Scrap is no valid target while it is carried, so becoming one again shows that it has been let
  // go.
  EXPECT_TRUE(PlayUntil([&] { return loot->IsValidAsTarget(); }, 3));
  EXPECT_LT(Distance(loot->Position(), magpie->Position()), 12);
}

// Killing the spider leaves 2, killing those leaves 4, and killing those leaves none: 2 + 4 = 6
// descendants.
TEST_F(Boarders, ASpiderHasSixDescendantsAtMost) {
  Board("Spider");
  for (const int brood : {2, 4, 0}) {
    EnemyBehaviourManager::instance->KillAllEnemy();
    // Long enough for a brood to hatch, so that the last round's 0 means no eggs rather than eggs
    // still waiting.
    Play(6.5f);
    EXPECT_EQ(Aboard().Count(), brood);
  }
}

TEST_F(Boarders, ASmashedEggDoesNotHatch) {
  Board("Spider")->TryGetDamaged(100);
  // Three seconds let the eggs appear but stay short of hatching. With the 5 seconds below that
  // makes 8, past the 6.5 within which the brood test sees them hatch.
  Play(3);
  for (const auto& egg : SceneManager::FindAll<PortableDamageableBody>()) egg->TryGetDamaged(1);
  EXPECT_FALSE(PlayUntil([] { return !Aboard().IsEmpty(); }, 5));
}

TEST_F(Boarders, NoEggHatchesAfterTheFight) {
  // One spider is beaten before the fight ends and another is still aboard when it does, so both
  // eggs already laid and a living spider are covered.
  Board("Spider")->TryGetDamaged(100);
  Board("Spider");
  VariableGetter::GetEventTrigger("Gameplay/Trigger_Gameplay_EnemyTank_Destroyed")->Raise();
  // The deck has to be empty by now, or the wait below would succeed at once and fail the test.
  // Its 7 seconds outlast the 6.5 of the brood test.
  Play(0.1f);
  EXPECT_FALSE(PlayUntil([] { return !Aboard().IsEmpty(); }, 7));
}

TEST_F(Boarders, ARimebackGrowsANewShellAndABeetleDoesNot) {
  const Ref<ThrowWeapon> anvil = SceneManager::FindFirst<ThrowWeapon>();
  // The index matters below: 0 is the beetle, 1 the rimeback.
  const List<Ref<EnemyBehaviour>> bugs{Board("Beetle"), Board("Rimeback")};
  const auto punch = [&](int bug) { return bugs[bug]->TryGetDamaged(1, hero); };
  // Each shell turns a punch away, then gives way to the anvil's blow of 16, after which the same
  // punch gets through.
  for (const int bug : {0, 1}) {
    EXPECT_EQ(punch(bug), DamageHitInfo::reflected);
    bugs[bug]->TryGetDamaged(16, anvil);
    EXPECT_EQ(punch(bug), DamageHitInfo::success);
  }
  // Both bugs get the same 9 seconds, and only the rimeback is covered again.
  Play(9);
  EXPECT_EQ(punch(0), DamageHitInfo::success);
  EXPECT_EQ(punch(1), DamageHitInfo::reflected);
}

TEST_F(Boarders, ARamRunsRoundTheBeltsToItsHero) {
  const Ref<EnemyBehaviour> ram = Board("Ram");
  const Vector3 start(18, 0, 16);
  // Makes sure that the straight way is blocked. With a clear line the ram could reach the hero
  // without running round anything.
  ASSERT_TRUE(NavMesh::RayCast(start, hero->Position()));  // belts lie between them
  ram->movement->SetWalkmapAgentPos(start);
  EXPECT_TRUE(PlayUntil([&] { return hero->IsInState("Staggered"); }, 6));
}

// Whether a toss works depends on the state: it is refused just after a reflected punch and
// accepted during the special attack.
TEST_F(Boarders, ATossedTortoiseLandsOnItsBackForAWhile) {
  const Ref<EnemyBehaviour> tortoise = Board("Tortoise");
  Play(0.1f);
  EXPECT_EQ(tortoise->TryGetDamaged(4, hero), DamageHitInfo::reflected);
  EXPECT_FALSE(tortoise->Find<TossableEnemyComponent>()->TossedUpward());  // it is reeling
  ASSERT_TRUE(PlayUntil([&] { return tortoise->IsInState("SpecialAttacking"); }, 4));
  EXPECT_TRUE(tortoise->Find<TossableEnemyComponent>()->TossedUpward());
  ASSERT_TRUE(PlayUntil([&] { return tortoise->IsInState("Flipped"); }, 3));
  Play(0.5f);
  EXPECT_EQ(tortoise->TryGetDamaged(4, hero), DamageHitInfo::success);
  // Together with the half second above, this makes 7 seconds since it flipped, by when punches
  // bounce off again.
  Play(6.5f);
  EXPECT_EQ(tortoise->TryGetDamaged(4, hero), DamageHitInfo::reflected);
}

TEST_F(Boarders, ATortoiseThatWalksOverAToadstoolLandsOnItsBack) {
  const Ref<EnemyBehaviour> tortoise = Board("Tortoise");
  // The toadstool lies where the hero stands, so the tortoise has to cross it to get at its
  // target.
  Copy(AssetStore::Load<SceneObject>("Props/Toadstool"), {.position = hero->Position()});
  EXPECT_TRUE(PlayUntil([&] { return tortoise->IsInState("Flipped"); }, 6));
}

TEST_F(Boarders, ATortoiseComesDownFromATossWhateverItMeetsInTheAir) {
  // Each entry has a name for the failure messages and an action that is applied to the tortoise
  // in mid-air. The table comes last because nothing here removes it, so an entry after it would
  // meet it as well.
  const std::pair<const char*, Callback<void(EnemyBehaviour&)>> meetings[] = {
      {"the anvil", [](EnemyBehaviour& it) { it.TryGetDamaged(16, SceneManager::FindFirst<ThrowWeapon>()); }},
      {"a table", [](EnemyBehaviour& it) {
         const Ref<BoxCollider> table = NewObject("Table")->Add<BoxCollider>();
         table->GetObject().SetLayer("EnvObject");
         // A height of 1 around y = 0.5 puts the top at y = 1, just under the tortoise, which is
         // above 1.2 by then. The 8 by 8 surface leaves no way past it.
         table->SetPosition({it.Position().x, 0.5f, it.Position().z});
         table->SetSize({8, 1, 8});
       }}};
  for (const auto& [name, meet] : meetings) {
    const Ref<EnemyBehaviour> tortoise = Board("Tortoise");
    ASSERT_TRUE(PlayUntil([&] { return tortoise->IsInState("SpecialAttacking"); }, 10)) << name;
    ASSERT_TRUE(tortoise->Find<TossableEnemyComponent>()->TossedUpward()) << name;
    ASSERT_TRUE(PlayUntil([&] { return tortoise->Position().y > 1.2f; }, 1)) << name;
    meet(*tortoise);
    EXPECT_TRUE(PlayUntil([&] { return tortoise->IsInState("Flipped"); }, 4)) << name;
    Play(0.5f);
    // Being flipped is not enough: a tortoise that came to rest on the table would be near 1, not
    // 0.
    EXPECT_NEAR(tortoise->Position().y, 0, 0.1f) << name;
    // Clears the deck for the next entry.
    tortoise->TryGetDamaged(1000);
  }
}

// Death in mid-air must not leave height, flipped state or anything in the condition text to the
// next life.
TEST_F(Boarders, ATortoiseThatDiesInTheAirComesBackOnItsFeet) {
  const Ref<EnemyBehaviour> tortoise = Board("Tortoise");
  Play(0.05f);
  const std::string fresh = Condition(*tortoise);
  ASSERT_TRUE(PlayUntil([&] { return tortoise->IsInState("SpecialAttacking"); }, 10));
  ASSERT_TRUE(tortoise->Find<TossableEnemyComponent>()->TossedUpward());
  ASSERT_TRUE(PlayUntil([&] { return tortoise->Position().y > 1; }, 1));
  tortoise->Transition("Die");
  // The object goes inactive once the death is over, and only then can it be boarded again.
  ASSERT_TRUE(PlayUntil([&] { return !tortoise->GetObject().IsActiveSelf(); }, 4));

  ASSERT_EQ(Board("Tortoise"), tortoise);
  Play(0.05f);
  EXPECT_EQ(Condition(*tortoise), fresh);
  // For 2 seconds it must neither leave the floor nor flip, which would betray a toss that is
  // still running.
  EXPECT_FALSE(PlayUntil([&] { return std::abs(tortoise->Position().y) > 0.3f || tortoise->IsInState("Flipped"); }, 2));
  // It also has to be able to attack, not merely look fresh.
  EXPECT_TRUE(PlayUntil([&] { return hero->IsInState("Staggered"); }, 15));
}

TEST_F(Boarders, ABoarHurtsTheSameHeroAgain) {
  Board("Boar");
  for (int charge = 0; charge < 2; ++charge) {
    EXPECT_TRUE(PlayUntil([&] { return hero->IsInState("Staggered"); }, 90)) << charge;
    // The hero has to recover between the charges, or the first stagger would be counted twice.
    EXPECT_TRUE(PlayUntil([&] { return hero->IsInState("Idle"); }, 15));
  }
}

TEST_F(Boarders, ABoarIsDazedWhenItRunsIntoSomething) {
  const Ref<EnemyBehaviour> boar = Board("Boar");
  // Hero and boar share z = 19.5, so the charge runs along x towards the edge, 1.5 beyond the
  // hero.
  hero->Warp({1.5f, 0, 19.5f});  // at the edge
  boar->movement->SetWalkmapAgentPos({6, 0, 19.5f});
  ASSERT_TRUE(PlayUntil([&] { return boar->attacks->IsBetweenAttacks(); }, 10));
  Play(2);
  // Still pausing 2 seconds after the pause began is what tells a daze from an ordinary break.
  EXPECT_TRUE(boar->attacks->IsBetweenAttacks()) << "for longer than after other charges";
}

TEST_F(Boarders, AMoleUnderItsMoundIsOutOfReach) {
  const Ref<EnemyBehaviour> mole = Board("Mole");
  Play(0.1f);
  ASSERT_TRUE(PlayUntil([&] { return mole->GetAnimatorBool("isBurrowed"); }, 10));
  // Ignored, not reflected: a mound is no shell, and the blow has no effect at all.
  EXPECT_EQ(mole->TryGetDamaged(4, hero), DamageHitInfo::ignored);
}

TEST_F(Boarders, TheAnvilForcesAnAugerOutOfTheFloor) {
  const Ref<EnemyBehaviour> auger = Board("Auger");
  Play(0.1f);
  // A light hit is what sends it into the floor.
  auger->TryGetDamaged(1);
  ASSERT_TRUE(PlayUntil([&] { return auger->IsInState("Burrowing"); }, 1));
  // The anvil's blow counts as reflected and yet drives the auger out, as the checks after the
  // wait show.
  EXPECT_EQ(auger->TryGetDamaged(16, SceneManager::FindFirst<ThrowWeapon>()), DamageHitInfo::reflected);
  Play(2);
  EXPECT_EQ(auger->TryGetDamaged(4, hero), DamageHitInfo::success);
  EXPECT_TRUE(auger->IsInState("Vulnerable"));
  EXPECT_TRUE(auger->GetAnimatorBool("isStomped"));  // it looks dizzy
}

// The book holds both skills, cast by the hero half a second apart. The beetle ends at 5 - 2 = 3
// below its maximum, while a second heal within the same circle would leave it only 1 below.
TEST_F(Boarders, AFireballHurtsThemAndAHealingCircleHealsEachOnce) {
  game.Load(R"([ { "name": "Book", "components": {
    "ProjectileShooter": { "basicProjectile": "template:Enemy/Things/Pebble", "speed": 10, "radius": 0.3 },
    "SkillFireball": { "shooter": ".", "tAnticipation": 0.1, "skillData": [ { "damage": 5, "range": 4, "areaRadius": 4 } ] },
    "SkillHealSelf": { "tAction": 0.3, "skillData": [ { "damage": -2, "areaRadius": 20 } ] } } } ])");
  const Ref<EnemyBehaviour> beetle = Board("Beetle");
  // The skills run in the order in which they are found.
  for (const Ref<Skill>& skill : game.Get<SceneObject>("Book").FindAll<Skill>()) {
    skill->StartRoutine(skill->CastSkill(hero, {0, -1}));
    Play(0.5f);
  }
  EXPECT_EQ(beetle->health->GetHealth(), beetle->health->GetMaxHealth() - 5 + 2);
}

// The casts run as routines on the book, not on the hero, so they outlive the caster and have to
// notice the loss themselves.
TEST_F(Boarders, ASkillEndsWithoutEffectWhenItsCasterGoesInTheWindUp) {
  game.Load(R"([ { "name": "Book", "components": {
    "ProjectileShooter": { "basicProjectile": "template:Enemy/Things/Pebble" },
    "SkillFireball": { "shooter": ".", "tAnticipation": 0.2, "skillData": [ { "damage": 5, "areaRadius": 50 } ] },
    "SkillHealSelf": { "tAnticipation": 0.2, "skillData": [ { "damage": -2, "areaRadius": 50 } ] } } } ])");
  const Ref<EnemyBehaviour> beetle = Board("Beetle");
  const List<Ref<Skill>> skills = game.Get<SceneObject>("Book").FindAll<Skill>();
  for (const Ref<Skill>& skill : skills) skill->StartRoutine(skill->CastSkill(hero, {0, -1}));
  // Destroyed before any time passes, so both skills are still in their wind-up of 0.2 seconds.
  // The half second that follows would have been enough for them to take effect.
  Destroy(hero->GetObject().Parent());
  game.StepSeconds(0.5f);
  for (const Ref<Skill>& skill : skills) EXPECT_FALSE(skill->isSkillCoroutineRunning);
  EXPECT_EQ(beetle->health->GetHealth(), beetle->health->GetMaxHealth());
}

// A bat left alone gives no warning, and a punch 15 units away does not provoke it. A punch 6
// units away does.
TEST_F(Boarders, ABatDivesAtWhoPunchesNearIt) {
  const Ref<EnemyBehaviour> bat = Board("Bat");
  Play(4);
  EXPECT_EQ(bat->attacks->WarningCount(), 0);
  bat->movement->SetWalkmapAgentPos(hero->Position() + Vector3(15, 0, 0));
  game.Play("press J\nwait 40");
  EXPECT_FALSE(bat->IsInState("SpecialAttacking"));
  const auto isBitten = [&] { return hero->IsInState("Staggered"); };
  // The ASSERT inside returns from this lambda only, so the test goes on to its last check even
  // when the bat does not come near.
  const auto provoke = [&] {
    bat->movement->SetWalkmapAgentPos(hero->Position() + Vector3(-6, 0, 0));
    game.Play("press J");
    ASSERT_TRUE(PlayUntil([&] { return Distance(bat->Position(), hero->Position()) < 4.5f; }, 2));
  };
  provoke();
  EXPECT_TRUE(PlayUntil(isBitten, 1));
}

TEST_F(Boarders, AStinkbloomSendsAFlyAfterWhoComesNear) {
  Board("Stinkbloom")->movement->SetWalkmapAgentPos(hero->Position() + Vector3(0, 0, -4));
  EXPECT_TRUE(PlayUntil([&] { return hero->IsInState("Staggered"); }, 3));
}

// The count is taken as the special attack starts. A new warning within 0.3 seconds means that no
// stalking came before it.
TEST_F(Boarders, AFlailThatWasHitOnItsWayStalksNobodyFirst) {
  const Ref<EnemyBehaviour> flail = Board("Flail");
  Play(0.05f);
  flail->TryGetDamaged(4, hero);
  ASSERT_TRUE(PlayUntil([&] { return flail->IsInState("SpecialAttacking"); }, 10));
  const int warnings = flail->attacks->WarningCount();
  EXPECT_TRUE(PlayUntil([&] { return flail->attacks->WarningCount() > warnings; }, 0.3f));
}

TEST_F(Boarders, ABailiffIsHurtOnlyFromBehindItsShield) {
  const Ref<EnemyBehaviour> bailiff = Board("Bailiff");
  const Ref<SceneObject> shield = bailiff->GetObject().FindChild("Facing/Shield");
  ASSERT_TRUE(PlayUntil([&] { return shield->IsActiveSelf(); }, 6));
  Play(0.3f);
  const Ref<ThrowWeapon> anvil = SceneManager::FindFirst<ThrowWeapon>();
  // The blow is judged by where its source is, so the anvil is put 3 units before the shield and
  // then 3 units behind the bailiff.
  anvil->SetPosition(bailiff->Position() + shield->Forward() * 3);
  EXPECT_EQ(bailiff->TryGetDamaged(1, anvil), DamageHitInfo::ignored);
  anvil->SetPosition(bailiff->Position() - shield->Forward() * 3);
  EXPECT_EQ(bailiff->TryGetDamaged(1, anvil), DamageHitInfo::success);
  // The hit from behind also takes the shield away.
  EXPECT_FALSE(shield->IsActiveSelf());
}

TEST_F(Boarders, AGargoyleIsStoneUntilItsAuraIsGone) {
  const Ref<EnemyBehaviour> gargoyle = Board("Gargoyle");
  // A radius of 40 reaches over most of the deck, so the gargoyle need not be placed. Destroying
  // the emitter alone turns the same blow from reflected into success.
  game.Load(
      R"([ { "name": "Aura", "layer": "Detector", "components": { "SphereCollider": { "isTrigger": true, "radius": 40 }, "AuraEmitter": { "auraRadius": 40 } } } ])");
  Play(0.5f);
  EXPECT_EQ(gargoyle->TryGetDamaged(4, hero), DamageHitInfo::reflected);
  Destroy(&game.Get<SceneObject>("Aura"));
  Play(0.1f);
  EXPECT_EQ(gargoyle->TryGetDamaged(4, hero), DamageHitInfo::success);
}

TEST_F(Boarders, AnAttackThatIsCutShortLeavesNothingBehind) {
  for (const char* kind : {"Boar", "Hopper", "Spitter", "Burr", "Bailiff"}) {
    const Ref<EnemyBehaviour> enemy = Board(kind);
    const std::string before = Condition(*enemy);
    // The wait needs a visible change as well as the state, since an attack cut before it changed
    // anything would prove nothing.
    ASSERT_TRUE(PlayUntil([&] { return enemy->IsInState("SpecialAttacking") && Condition(*enemy) != before; }, 10))
        << kind;
    Play(0.1f);
    // A blow of 0 interrupts the attack but takes no health, so the health in the text can still
    // match.
    enemy->TryGetDamaged(0);
    Play(0.1f);
    EXPECT_EQ(Condition(*enemy), before) << kind;
    EXPECT_NEAR(enemy->Position().y, 0, 0.1f) << kind;
    enemy->TryGetDamaged(100);
  }
}

TEST_F(Boarders, AHeroWhoIsStunnedAndDownedGetsUpAgain) {
  const Ref<EnemyBehaviour> mite = Board("Mite");
  // With 1 health left, the mite's hit is enough to down the hero.
  hero->Health().SetCurrentHealth(1);
  ASSERT_TRUE(PlayUntil([&] { return mite->attacks->isAttacking; }, 5));
  Play(0.5f);
  // The stagger comes in the middle of the mite's attack, so being stunned and being downed
  // overlap. The hero must still get back to idle.
  hero->ExternalStagger();  // as from a punch on a shell
  ASSERT_TRUE(PlayUntil([&] { return hero->IsDead(); }, 1));
  EXPECT_TRUE(PlayUntil([&] { return !hero->IsDead() && hero->IsInState("Idle"); }, 14));
}

}  // namespace

}  // namespace gearlock
