/*
 * Checks what hits and buffs do to the health of both tanks, and what follows from it: events,
 * music and what the player learns of a foe. Shots go through the event by which the enemy is hit
 * and take effect a frame later, while GetDamaged is called on a side's manager directly. The
 * enemy starts with 100 health, and losses add up within a test. In the buff calls, false stands
 * for the enemy's side.
 */
#include "engine/audio/Audio.h"
#include "game/battle/ai/TankAIController.h"
#include "game/battle/ai/TankAIModel.h"
#include "game/battle/buffs/TankBuffController.h"
#include "game/battle/effects/BattleEffectVariable.h"
#include "game/battle/sound/GameplaySoundController.h"
#include "game/battle/status/TankHealthManager.h"
#include "game/data/registry/GameplayExtension.h"
#include "game/data/registry/StringsVariable.h"
#include "game/data/save/SaveGameTankDiscoveryVariable.h"
#include "tests/game/battle/Arena.h"

namespace gearlock {

namespace {

struct TankHealth : Arena {
  /// Gives the health that it has cost.
  int HitEnemy(const std::string& kind, int damage) {
    // The health is compared before and after, so armour and immunity show up as a smaller loss.
    // The result can't exceed the health that was left, whatever the damage.
    const int before = Health(true);
    VariableGetter::GetEventTankEnemyGetShot()->Raise(Shot(kind, damage));
    EXPECT_EQ(Health(true), before) << "damage comes a frame later";
    game.Step(2);
    return before - Health(true);
  }
  TankHealthManager& Manager(const char* side) { return game.Get<TankHealthManager>(side); }
  // Each call defines the same asset anew, so its events end in "_Tested" whatever the class of
  // the buff.
  static Ref<TankBuff> Buff(const std::string& json) {
    AssetStore::Current().AddData("Buffs", R"({ "Tested": )" + json + "}");
    return AssetStore::Load<TankBuff>("Buffs/Tested");
  }
};

// Frost's 5 is halved to 2.5 and comes out as 3, while Blaze's 4 is doubled to 8. With the relic
// Blaze makes 4 * 2 * 1.3125 = 10.5.
TEST_F(TankHealth, WeaknessResistanceAndTogglesScaleAHitEachWithItsOwnRounding) {
  EXPECT_EQ(HitEnemy("Trash", 7), 7);
  EXPECT_EQ(HitEnemy("T/Frost", 5), 3);
  EXPECT_EQ(HitEnemy("T/Blaze", 4), 8);
  BattleEffectVariable::Get()->AddEffect("relic", "Enemy Weakness Multiplier", 1.3125);
  EXPECT_EQ(HitEnemy("T/Blaze", 4), 10) << "10.5 goes to the even neighbour";
  EXPECT_EQ(raised["EnemyTankDamageImmunity"], raised["EnemyTankDamageNormal"]);
  EXPECT_EQ(raised["EnemyTankDamageWeakness"], 2 * raised["EnemyTankDamageNormal"]);

  // This is a switch and not a stack: set twice, it still halves once, and 2.5 comes out as 2. A
  // quarter would give 1.
  Manager("Enemy").HalfDamage(true);
  Manager("Enemy").HalfDamage(true);
  EXPECT_EQ(HitEnemy("Trash", 5), 2);
  // Both switches now cancel out to the full 5. A half that had already been rounded to 2 could
  // not be doubled back to it.
  Manager("Enemy").SetVulnerable(true);
  EXPECT_EQ(HitEnemy("Trash", 5), 5);

  // The data is fetched once and sees the later defeat as well. Two hits with Blaze leave a single
  // entry.
  const Shared<TankDiscoveryData> learnt = SaveGameTankDiscoveryVariable::Get()->GetTankDiscoveryData("Foe");
  EXPECT_EQ(learnt->discoveredWeakness, List<std::string>{"Fire"});
  EXPECT_EQ(learnt->discoveredImmunity, List<std::string>{"Frost"});
  HitEnemy("Trash", 500);
  EXPECT_EQ(learnt->totalDefeatedCount, 1) << "the map brings those that were beaten least";
}

// Armour of 8 takes the first 5 whole and 3 of the second, so 2 reach the health. An invulnerable
// tank keeps its health but still loses its armour. The ally's second blow, after its death, must
// not raise the events of defeat again.
TEST_F(TankHealth, ArmourGoesFirstAndATankDiesOnce) {
  const Ref<IntVariable> armor = TankData::GetTankArmor(true);
  armor->SetValue(8);
  EXPECT_EQ(HitEnemy("Trash", 5), 0);
  EXPECT_EQ(HitEnemy("Trash", 5), 2);
  armor->SetValue(3);
  Manager("Enemy").SetInvulnerable(true);
  EXPECT_EQ(HitEnemy("Trash", 500), 0);
  EXPECT_EQ(armor->Value(), 0);

  Manager("Ally").GetDamaged(100);
  Manager("Ally").GetDamaged(1);
  EXPECT_EQ(raised["Trigger_Gameplay_AllyTank_Destroyed"], 1);
  EXPECT_EQ(raised["Trigger_World_MarkMissionFinished_False"], 1);
}

// The enemy's drop to 30 turns the music, and the ally's later trouble doesn't turn it back.
// Naming the piece that already plays must let it run on: after a second its position is near 1
// and not 0.
TEST_F(TankHealth, TheMusicTurnsOnce) {
  const auto music = [] { return Audio::Current().CurrentMusic()->Id(); };
  EXPECT_TRUE(music().ends_with("Battle Normal"));
  HitEnemy("Trash", 70);
  EXPECT_TRUE(music().ends_with("Battle Win"));
  Manager("Ally").GetDamaged(90);
  EXPECT_TRUE(music().ends_with("Battle Win"));

  game.StepSeconds(1);
  (*GameplaySoundController::Instance)->PlayMusicFromRPC(music(), true);
  EXPECT_GT(Audio::Current().CurrentMusic()->Position(), 0.9f) << "it began anew when the host repeated it";
}

// The killing blow also passes the mark at which the music would turn, so the end of the battle
// has to take precedence.
TEST_F(TankHealth, TheMusicDoesNotTurnAfterTheEnd) {
  const std::string before = Audio::Current().CurrentMusic()->Id();
  HitEnemy("Trash", 100);
  Manager("Ally").GetDamaged(90);
  EXPECT_EQ(Audio::Current().CurrentMusic()->Id(), before);
}

// Two ticks of 2 leave 96 after 2.1 seconds. Two more burns raise the stack to its limit of 2 and
// restart the count, so three full ticks of 2 * 2 follow: 96 - 12 = 84. Renewing raises no second
// apply event.
TEST_F(TankHealth, ABurnStacksAndBeginsItsTicksAnew) {
  const auto burn = Buff(
      R"({ "class": "TankBuffBurn", "damagePerTick": 2, "tickInterval": 1, "totalTick": 3, "maxNumberOfStack": 2 })");
  TankBuffController::TryAddBuff(burn, false);
  game.StepSeconds(2.1f);
  EXPECT_EQ(Health(true), 96);
  TankBuffController::TryAddBuff(burn, false);
  TankBuffController::TryAddBuff(burn, false);
  EXPECT_EQ(TankBuffController::IsBuffApplied(burn, false), 2);
  EXPECT_EQ(TankBuffController::IsBuffApplied(burn, true), 0);
  game.StepSeconds(6);
  EXPECT_EQ(Health(true), 84);
  EXPECT_EQ(raised["EnemyTankBuffApply_Tested"], 1);
  EXPECT_EQ(raised["EnemyTankBuffEnd_Tested"], 1);
}

// The second rust comes at 0.7 and lasts until 1.7, so the hit at 1.4 still meets it. It renews
// without stacking: 5 * 1.5 = 7.5 comes out as 7, where twice 1.5 would give 11.
TEST_F(TankHealth, RustWearsOffAndABuffWithoutDurationLeavesNothing) {
  const auto rust = Buff(R"({ "class": "TankBuffCorrosive", "damageMultiplier": 1.5, "duration": 1 })");
  for (int hit = 0; hit < 2; ++hit, game.StepSeconds(0.7f)) TankBuffController::TryAddBuff(rust, false);
  EXPECT_EQ(HitEnemy("Trash", 5), 7) << "the second renews it";
  game.StepSeconds(1);
  EXPECT_EQ(HitEnemy("Trash", 5), 5);
  HitEnemy("InkPot", 1);
  EXPECT_EQ(raised["EnemyTankBuffApply_Ink"], 1);
  EXPECT_TRUE(GameplayExtension::GetEnemyBuff()->Values.IsEmpty());
}

// The battle ends long before the 9 seconds are over, so the reset has to come from the buff's
// early end, and just once.
TEST_F(TankHealth, ARageThatTheBattlesEndCutsShortGivesTheSpeedBack) {
  TankBuffController::TryAddBuff(Buff(R"({ "class": "TankBuffRage", "rageSpeed": 2, "duration": 9 })"), false);
  Raise("GameOver_Start");
  EXPECT_EQ(raised["EnemyTankResetSpeed"], 1);
}

// Rage sets the speed to 2 outright instead of multiplying the frozen one. When it ends, the speed
// must be worked out from the buffs that remain, not put back to 1.
TEST_F(TankHealth, ATankIsStillFrozenWhenItsRageIsOver) {
  const auto speed = [&] { return game.Get<TankAIController>("Duel").Model()->ShootSpeed(); };
  TankBuffController::TryAddBuff(LoadData<TankBuff>("Buffs/Freeze"), false);
  const float frozen = speed();
  TankBuffController::TryAddBuff(Buff(R"({ "class": "TankBuffRage", "rageSpeed": 2, "duration": 1 })"), false);
  EXPECT_EQ(speed(), 2);
  game.StepSeconds(1.1f);
  EXPECT_EQ(speed(), frozen);
  EXPECT_LT(frozen, 1);
}

}  // namespace

}  // namespace gearlock
