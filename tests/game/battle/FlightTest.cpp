// The game's own projectiles in the air, with numbers of the test's choosing.
#include "engine/physics/Collider2D.h"
#include "engine/render/SpriteRenderer.h"
#include "game/battle/combo/ComboExtension.h"
#include "game/battle/effects/BattleEffectVariable.h"
#include "game/battle/flight/ProjectileDataView.h"
#include "game/battle/flight/TankProjectileState.h"
#include "game/battle/flight/areas/TankProjectileSyncDurabilityController.h"
#include "game/battle/meteors/TankProjectileMeteorView.h"
#include "game/battle/strip/ProjectileBattleController.h"
#include "game/character/CharacterView.h"
#include "game/character/Crew.h"
#include "game/data/definitions/DifficultySettingExtension.h"
#include "game/data/registry/GlobalConstant.h"
#include "game/data/registry/TankProjectileMidAirSet.h"
#include "tests/game/battle/Arena.h"
#include "tests/support/ScriptedCrew.h"

namespace gearlock {

namespace {

using Flight = Arena;

// One shot of a meeting. What a row leaves out keeps the default: {"Trash", 3} has durability 1,
// the top lane and speed 3, while {"Trash", 3, 2, kLow, 4} sets all five.
struct Launch {
  const char* kind = nullptr;
  int damage = 1, durability = 1;
  bool isTop = true;
  float speed = 3;
};

// Shots at the same index of both lists are fired in the same second. The enemy tank must lose
// exactly what dealt says and the players' tank what taken says, both out of 100.
struct Meeting {
  const char* name;
  List<Launch> ours, theirs;  // a second apart
  int dealt, taken;
};

struct FlightOf : Arena, testing::WithParamInterface<Meeting> {};

// Fires both lists in step, ours before theirs, then lets the air clear and compares the health of
// the two tanks.
TEST_P(FlightOf, EndsInThisDamage) {
  const Meeting& meeting = GetParam();
  for (int i = 0; i < std::max(meeting.ours.Count(), meeting.theirs.Count()); ++i) {
    for (const bool isFromEnemy : {false, true}) {
      const List<Launch>& side = isFromEnemy ? meeting.theirs : meeting.ours;
      // The lists may differ in length; the shorter side has nothing more to fire while the longer
      // one goes on.
      if (i >= side.Count()) continue;
      Fire(Shot(side[i].kind, side[i].damage, side[i].durability, side[i].speed), isFromEnemy, side[i].isTop);
    }
    game.StepSeconds(1);
  }
  // Has to outlast the slowest row, including damage that comes after the hit, because the checks
  // below also want an empty air.
  game.StepSeconds(36);
  EXPECT_EQ(100 - Health(true), meeting.dealt);
  EXPECT_EQ(100 - Health(false), meeting.taken);
  // A finished projectile must have left both the shared set and the scene.
  EXPECT_TRUE(GlobalConstant::instance()->tpMidAirSet->projectiles.IsEmpty());
  EXPECT_TRUE(SceneManager::FindAll<TankProjectileMidAirView>(true).IsEmpty());
}

// Stands for isTop in a row, where a bare false would tell the reader nothing.
constexpr bool kLow = false;

// Durability decides who survives a meeting and damage what a survivor does to the tank. In
// TheTougherFliesOn our 3 beats their 2, so our damage of 2 arrives and their 3 does not. Sums
// keep the sources of the damage apart: ABombBurns expects the bomb's own 4 and 5 more from
// burning. In RustMakesTheNextHitWorse the Creeper deals its 1 and the following shot 6 instead of
// 4.
const Meeting kMeetings[] = {
    {"OtherLanesPass", {{"Trash", 2}}, {{"Trash", 3, 1, kLow}}, 2, 3},
    {"EqualsBreak", {{"Trash", 2, 2}}, {{"Trash", 3, 2}}, 0, 0},
    {"TheTougherFliesOn", {{"Trash", 2, 3}}, {{"Trash", 3, 2}}, 2, 0},
    {"FrostBeatsAToughFire", {{"IceSpike", 2, 3}}, {{"EmberShell", 3, 3}}, 2, 0},
    {"FrostTakesAnEvenTougherFireAlong", {{"IceSpike", 2, 3}}, {{"EmberShell", 3, 5}}, 0, 0},
    {"AnOutmatchedElementDoesNothing", {{"EmberShell", 2, 1}}, {{"IceSpike", 3, 1}}, 0, 3},
    {"ABombBurstsOverBothLanes", {{"BlazeBomb"}}, {{"Trash"}, {"Trash", 3, 2, kLow, 4}}, 0, 0},
    {"ABombSparesItsOwnSide", {{"BlazeBomb"}, {"Trash", 5, 1, kLow, 4}}, {{"Trash"}}, 5, 0},
    {"ABombBurns", {{"BlazeBomb", 4}}, {}, 4 + 5, 0},
    {"ARamrodBacksUpButNotIntoItsTank", {{"Ramrod", 5}}, {}, 5, 0},
    {"BellowsFanTheOthers", {{"Bellows", 1, 1, true, 9}, {"Trash", 1}}, {}, 1 + 3 + 5, 0},
    {"WhatBurnsAlreadyBurnsNoWorse", {{"Bellows", 1, 1, true, 9}, {"BlazeBomb", 1}}, {}, 1 + 3 + 5, 0},
    {"ABrokenCinderLeavesAShell", {{"Cinder", 9}}, {{"Trash"}}, 3, 0},
    {"AGlacierBlocksTheOtherLane", {{"Glacier", 3, 5}}, {{"Trash", 3, 1, kLow}}, 3, 0},
    {"ASnowballSwallowsOnlyOne", {{"Snowball", 3, 2}}, {{"Trash", 4, 1}, {"Trash", 7, 9}}, 0, 7},
    {"ASnowballGrows", {{"Snowball", 3, 2}}, {{"Trash", 14, 9}}, 2 + 2, 0},
    {"AlsoBesideAChain", {{"Snowball", 3, 2}, {"IceChain", 1, 1, kLow}}, {{"Trash", 14, 9}}, 2 + 2 + 1, 0},
    {"ASnowballPassesOnTheRustThatItSwallows", {{"Snowball", 3, 2}, {"Trash", 4}}, {{"Creeper", 1}}, 4 + 6, 0},
    {"AShieldTakesOneBlowAndTheTieGoesOn", {{"IceChain", 5, 3}}, {{"Trash", 3, 5}}, 0, 0},
    {"NorDoesAFriendFromBehindEndATie", {{"IceChain", 5, 3}, {"Trash", 9}}, {{"Trash", 3, 5}}, 0, 0},
    {"AShieldedShotWins", {{"IceChain", 5, 3}}, {{"Trash", 3, 3}}, 5, 0},
    {"AMineGrowsAsItWaits", {{"BrambleMine", 5}}, {}, 8, 0},
    {"APodSplitsOnceIntoBothLanes", {{"SeedPod", 3}}, {{"Trash", 1, 9, kLow}}, 3, 1},
    {"RustMakesTheNextHitWorse", {{"Creeper", 1}, {"Trash", 4}}, {}, 1 + 6, 0},
    {"AGraftGivesAllItHas", {{"Trash", 1, 1}, {"Graft", 6, 2, true, 9}}, {{"Trash", 1, 1}}, 7, 0},
    {"ABoosterIsSpent", {{"Trash", 1}, {"Booster", 6, 1, true, 9}}, {}, 1, 0},
    {"ACoilSwerves", {{"ThunderCoil", 4}}, {{"Trash", 3, 9}}, 4, 3},
    {"AWispSlipsPastOne", {{"Wisp", 6}}, {{"Trash", 3}, {"Trash", 2}}, 0, 3},
    {"ItSlipsPastAChainToo", {{"Wisp", 6}}, {{"IceChain", 3}}, 6, 3},
    {"APiledriverHoldsWhatItDoesNotBreak", {{"Piledriver", 10, 4}}, {{"Trash", 3, 9, true, 9}}, 10, 0},
    {"APiledriverBreaksAWrecker", {{"Piledriver", 10, 4}}, {{"Wrecker", 6, 3}}, 10, 0},
    {"NothingElseDoes", {{"Trash", 2, 9}}, {{"Wrecker", 6, 3}}, 0, 6},
    {"NorDoesTheToughestPassIt", {{"Trash", 2, 30}}, {{"Wrecker", 6, 3}}, 0, 6},
};

// The row's name becomes the end of the test's name, so it must be unique and made of letters,
// digits or underscores.
INSTANTIATE_TEST_SUITE_P(Kinds, FlightOf, testing::ValuesIn(kMeetings), [](const auto& row) { return row.param.name; });

// Start has two transitions for "ping", to Lost and then to Pinged, and the later one has to win.
// Pinged waits for "pong" but names only a target for the case that it is missing.
TEST_F(Flight, TransitionsWaitForTheirEventAndTheLastChangeWins) {
  AssetStore::Current().AddData("S", R"({
    "Shot": { "class": "ItemResourceData", "defaultState": "S/Start" },
    "Start": { "class": "TankProjectileState", "transitions": [
      { "requiredEventName": "ping", "targetTrueState": "S/Lost" }, { "requiredEventName": "ping", "targetTrueState": "S/Pinged" } ] },
    "Pinged": { "class": "TankProjectileState", "transitions": [{ "requiredEventName": "pong", "targetFalseState": "S/End" }] },
    "Lost": "TankProjectileState", "End": "TankProjectileState" })");
  const Projectile shot = Fire(Make<ItemResourceInstanceData>(AssetStore::Load<ItemResourceData>("S/Shot")), false);
  game.Step(3);
  // Only the beginning of the awaited name, which must not count as a match.
  shot->CheckTransitionByEvent("pin");
  EXPECT_EQ(shot->currenState->Name(), "Start");
  shot->CheckTransitionByEvent("ping");
  EXPECT_EQ(shot->currenState->Name(), "Pinged");
  // Nobody has sent "pong", so the next frame takes the false branch to End.
  game.Step();
  EXPECT_EQ(shot->currenState->Name(), "End");
}

// The checks stand on both sides of 1.5 s: after 1.45 s the tied shots still hang where they met,
// and after 1.55 s both are gone.
TEST_F(Flight, ATieHoldsBothForASecondAndAHalfBetweenTheirBlows) {
  const Projectile shielded = Fire(Shot("IceChain", 1, 3), false), other = Fire(Shot("Trash", 1, 5), true);
  while (!shielded->isCurrentlyOnTie) game.Step();
  const Vector3 place = shielded->Position();
  game.StepSeconds(1.45f);
  EXPECT_EQ(shielded->Position(), place);
  // The first blow fell at the start of the tie and took the chain's 3 from the other's 5; the
  // second is yet to come.
  EXPECT_EQ(other->data->CurrentDurability(), 5 - 3);
  game.StepSeconds(0.1f);
  EXPECT_TRUE(InTheAir().IsEmpty());
}

// The only action of this state moves the shot backwards, so it leaves the strip on the side it
// came from. Its 7 damage must bring its own tank from 100 to 93.
TEST_F(Flight, AShotThatIsPushedBackOverTheEdgeHitsItsOwnTank) {
  AssetStore::Current().AddData("T", R"({
    "Backfire": { "class": "ItemResourceData", "defaultState": "T/Back" },
    "Back": { "class": "TankProjectileState", "actions": ["Game/Flight/Actions/Backward"] } })");
  Fire(Shot("T/Backfire", 7), false);
  game.StepSeconds(1);
  EXPECT_EQ(Health(false), 93);
  EXPECT_EQ(Health(true), 100);
}

TEST_F(Flight, ShotsFlyAsFastAsTheDifficultySays) {
  // Fires a shot under the given pace and returns how far it gets in one second. The shot for pace
  // 1 takes the top lane and the one for pace 2 the bottom lane, so the first, still flying,
  // cannot disturb the second.
  const auto progressAt = [this](float pace) {
    DifficultySettingExtension::CurrentSetting()->BulletMovementSpeedMultiplier = pace;
    const Projectile shot = Fire(Shot("Trash", 1), false, pace == 1);
    game.StepSeconds(1);
    return shot->Progress();
  };
  const float usual = progressAt(1);
  EXPECT_NEAR(progressAt(2), 2 * usual, usual / 10);
}

TEST_F(Flight, EachShotHasAPanelWhileSomebodyAsks) {
  // Asks if told to, lets one frame pass and counts the active panels, each true adding 1. A
  // single request must not keep the panels up: the next frame without one has to show 0.
  const auto panels = [this](bool asks) {
    if (asks) VariableGetter::GetEventTrigger("Trigger_Gameplay_ShowInfo")->Raise();
    game.Step();
    int shown = 0;
    for (const auto& panel : SceneManager::FindAll<ProjectileDataView>()) shown += panel->IsActiveAndEnabled();
    return shown;
  };
  Fire(Shot("Trash", 4), false);
  EXPECT_EQ(panels(false), 0);
  EXPECT_EQ(panels(true), 1);
  Fire(Shot("Trash", 4), true);
  EXPECT_EQ(panels(true), 2);
  EXPECT_EQ(panels(false), 0);
}

TEST_F(Flight, APictureGrowsWithDurabilityUpToALimit) {
  // Durability 2 gives the plain size, 8 doubles it, and 200 stops at 2.5. The scale is read from
  // the parent of the sprite's object.
  for (const auto& [durability, size] : {std::pair{2, 1.0f}, {8, 2.0f}, {200, 2.5f}})
    EXPECT_FLOAT_EQ(Fire(Shot("Trash", 1, durability), false)->spriteRenderer()->GetObject().Parent()->LocalScale().x,
                    size);
}

// The blows hit only the second shot, yet all three pay. Together they have 3 + 3 + 5 = 11; a blow
// of 2 leaves 9, which is 3 for each. The blow of 7 leaves 2, and these go to the other two, so
// the one that was hit ends at 0.
TEST_F(Flight, AChainSpreadsABlowAndFallsApartWithItsFounder) {
  const List<Projectile> group{Fire(Shot("IceChain", 1, 3), false), Fire(Shot("Trash", 1, 3), false, kLow),
                               Fire(Shot("Trash", 1, 5), false)};
  const auto durabilities = [&] {
    return List<int>{group[0]->data->Durability, group[1]->data->Durability, group[2]->data->Durability};
  };
  // Lets the chain link its members before the first blow.
  game.Step(2);
  group[1]->TryApplyDamage(2, ProjectileCollisionResult::normal);
  EXPECT_EQ(durabilities(), (List<int>{3, 3, 3}));
  group[1]->TryApplyDamage(7, ProjectileCollisionResult::normal);
  EXPECT_EQ(durabilities(), (List<int>{1, 0, 1}));
  // The first shot is the IceChain that founded the group. After its death the survivor must lose
  // the controller that shared the damage.
  group[0]->SetAsDead(false);
  game.Step(2);
  EXPECT_FALSE(group[2]->Find<TankProjectileSyncDurabilityController>());
}

// When the enemy's parry goes up, the first shot has flown for 7 s and the second for 4 s. The
// parry must break only the first, so 5 of our 2 + 5 damage arrives. The enemy's own shot leaves
// at that moment and still deals its 3.
TEST_F(Flight, AParryBreaksOnlyWhatComesTowardsItWhileItIsUp) {
  Fire(Shot("Trash", 2), false);
  game.StepSeconds(3);
  Fire(Shot("Trash", 5), false);
  game.StepSeconds(4);
  VariableGetter::GetGlobalVariable<GameEvent>("Game/Variable/Tank Battle/EnemyTankParry")->Raise();
  Fire(Shot("Trash", 3), true, kLow);
  game.StepSeconds(10);
  EXPECT_EQ(Health(true), 95);
  EXPECT_EQ(Health(false), 97);
}

TEST_F(Flight, AParryDuringAnotherProtectsAsLongAsItsShieldShows) {
  const Ref<SceneObject> parry = SceneManager::FindByName("Ally parry");
  int shown = 0, unprotected = 0;
  // Samples the shield ten times a second for 6 s. The game advances in the loop header, so time
  // also passes when the body is cut short by continue.
  for (int tenth = 0; tenth < 60; ++tenth, game.StepSeconds(0.1f)) {
    if (tenth == 0 || tenth == 7)
      VariableGetter::GetGlobalVariable<GameEvent>("Game/Variable/Tank Battle/AllyTankParry")->Raise();
    if (!parry->FindChild("Shield")->IsActiveSelf()) continue;
    ++shown;
    unprotected += !parry->FindChild("Zone")->Find<Collider2D>()->IsEnabled();
  }
  // The second parry comes at the seventh sample and its shield lasts 25 more, so about 32 samples
  // should show it. A parry that ignored the second event would end near 25.
  EXPECT_NEAR(shown, 7 + 25, 2);
  // Counts samples with a visible shield but a disabled collider. Fewer than three are tolerated,
  // for the moments of switching.
  EXPECT_LT(unprotected, 3);
}

TEST_F(Flight, TimeCanStopAndALongComboSpeedsOnlyThePlayersShots) {
  const Projectile ours = Fire(Shot("Trash", 1), false), theirs = Fire(Shot("Trash", 1), true, kLow);
  game.Get<ProjectileBattleController>("Duel").StopTime(true);
  game.StepSeconds(1);
  EXPECT_LT(ours->Progress(), 0.01f);
  game.Get<ProjectileBattleController>("Duel").StopTime(false);

  // The speed-up holds from a combo of 5. Going from 5 to 6 must not announce it again, but 0
  // followed by 5 must, which makes two events in all.
  for (const int combo : {5, 6, 0, 5, 4}) {
    ComboExtension::GetComboCountVariable()->SetValue(combo);
    game.Step(3);
    // The shots start at speed 3, so anything above 3.1 counts as sped up. The enemy's shot has to
    // stay at 3 throughout.
    EXPECT_EQ(ours->data->CurrentSpeed() > 3.1f, combo >= 5) << combo;
    EXPECT_FLOAT_EQ(theirs->data->CurrentSpeed(), 3);
  }
  EXPECT_EQ(raised["Trigger_Gameplay_Combo_SpeedUp"], 2);
}

TEST_F(Flight, ACombosTailwindIsInNobodysWayAndOutlastsAStomp) {
  // Durability 2000 keeps a collision from ending either shot before the checks.
  const Projectile ours = Fire(Shot("Trash", 1, 2000), false, kLow);
  Fire(Shot("Trash", 3, 2000, 9), true);
  // Lowers the required combo by 1, from 5 to 4, so the combo of 4 set next is just enough.
  BattleEffectVariable::Get()->AddEffect("relic", "Combo Speedup Requirement Addition", -1);
  ComboExtension::GetComboCountVariable()->SetValue(4);
  game.Step(3);
  TankUIBattleView::instance->OnEnemyTankStomp();
  game.Step(3);
  EXPECT_GT(ours->data->CurrentSpeed(), 3.1f);
  game.StepSeconds(4);
  // The enemy's fast shot must get through to deal its 3, which shows that the tailwind does not
  // stop it.
  EXPECT_EQ(Health(false), 97);
}

// Only the shot flying against the Wrecker may fall below the speed of 3; the one flying with it
// keeps its speed.
TEST_F(Flight, AWreckerSlowsWhatFliesAgainstIt) {
  const Projectile ours = Fire(Shot("Trash", 1), false, kLow), theirs = Fire(Shot("Trash", 1), true, kLow);
  Fire(Shot("Wrecker", 1), true);
  game.StepSeconds(1);
  EXPECT_LT(ours->data->CurrentSpeed(), 3);
  EXPECT_FLOAT_EQ(theirs->data->CurrentSpeed(), 3);
}

TEST_F(Flight, AShotRestsInTheMiddleOfItsLaneChangeWhileTimeStands) {
  const Projectile coil = Fire(Shot("ThunderCoil", 1), false);
  const float lane = coil->Position().y;
  // Steps until the coil has left its lane by 0.1, which is in the middle of the change. The limit
  // of 600 frames keeps a coil that never swerves from hanging the test.
  for (int frame = 0; frame < 600 && std::abs(coil->Position().y - lane) < 0.1f; ++frame) game.Step();
  game.Get<ProjectileBattleController>("Duel").StopTime(true);
  game.Step(2);
  // Taken two frames after the stop, so that the stop has taken hold; from then on the place may
  // not change at all.
  const Vector3 place = coil->Position();
  game.StepSeconds(2);
  EXPECT_EQ(coil->Position(), place);
}

// Two shots are ours and one is the enemy's, so the pay is for two. The combo of 9 must not raise
// it.
TEST_F(Flight, TheEndOfABattlePaysForThePlayersShotsAndClosesTheStrip) {
  for (const bool isFromEnemy : {false, false, true}) Fire(Shot("Cinder", 1), isFromEnemy);
  ComboExtension::GetComboCountVariable()->SetValue(9);
  Raise("GameOver_Start");
  EXPECT_EQ(VariableGetter::GetCurrentMoneyVariable()->Value(),
            2 * GlobalConstant::instance()->BonusMoneyPerProjectileRemaining);
  // Once the battle is over, firing must give no projectile.
  EXPECT_FALSE(Fire(Shot("Trash", 1), false));
  game.Step();
  EXPECT_TRUE(InTheAir().IsEmpty());
}

// Goes through a shot that is stopped in the air and then one that flies on to its hit. In both
// rounds the meteor is missing after 3.5 s, present after 5.5 s, and must leave its impact effect
// behind.
TEST_F(Flight, AMeteorExplodesWhenItsShotHitsOrIsStopped) {
  TankData::GetEnemyTank()->SetTank("Empty Enemy");
  SceneManager::Load("GameplayScene");
  game.StepSeconds(1.5f);
  for (const bool isStopped : {true, false}) {
    const Projectile shot = Fire(Shot("Trash", 1), true);
    game.StepSeconds(3.5f);
    EXPECT_FALSE(SceneManager::FindFirst<TankProjectileMeteorView>());
    game.StepSeconds(2);
    EXPECT_TRUE(SceneManager::FindFirst<TankProjectileMeteorView>());
    // Takes more durability than the shot has, which breaks it in flight.
    if (isStopped) shot->AddDurability(-9);
    while (SceneManager::FindFirst<TankProjectileMeteorView>()) game.Step();
    EXPECT_TRUE(SceneManager::FindByName("VFX_MeteorImpact(Clone)")) << isStopped;
    // The reference may already be empty or still point to a dead projectile; both count as gone.
    EXPECT_EQ(shot && !shot->IsDead(), false);
    game.StepSeconds(3);
  }
}

}  // namespace

}  // namespace gearlock
