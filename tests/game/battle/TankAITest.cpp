/*
 * Plays short scripted battles against the enemy tank's AI and compares a log of its shots with an
 * expected string. The fixture registers small patterns and states as data and listens to the
 * shoot event. A test joins states into an AI with Start, lets game time pass and reads the log,
 * where "4:Frost_" is a Frost in the lower lane at about second 4. What a test sets before Start
 * is in place when PrepareAI runs; what it changes later meets a running AI.
 */
#include "game/battle/ai/TankAIController.h"
#include "game/battle/ai/TankAIModel.h"
#include "game/battle/buffs/TankBuffController.h"
#include "game/battle/effects/BattleEffectVariable.h"
#include "game/battle/status/BattleStateVariable.h"
#include "game/data/definitions/DifficultySettingExtension.h"
#include "game/data/registry/PlayerDataSet.h"
#include "game/data/registry/TutorialExtension.h"
#include "tests/game/battle/Arena.h"

namespace gearlock {

namespace {

/// Its patterns fire the tank's first or second shot at the end of a second's wind-up, and recover for two.
struct EnemyAI : Arena {
  EnemyAI() {
    AssetStore::Current().AddData("A", R"({
      "Cut": "GameEvent", "Left": "GameEvent",
      "FireTop": { "class": "TankAIActionShoot", "isFiringTop": true },
      "FrostLow": { "class": "TankAIActionShoot", "projectileIndex": 1 },
      "Leave": { "class": "TankAIActionRaiseEvent", "eventRaised": "A/Left" },
      "CutItself": { "class": "TankAIActionRaiseEvent", "eventRaised": "A/Cut" },
      "Fire": { "class": "TankAIPattern", "WindUp": 1, "Recovery": 2, "OnPatternAction": ["A/FireTop"], "OnPatternExit": ["A/Leave"],
                "_bonusWindupPerLoopCount": [0, 1] },
      "Frost": { "class": "TankAIPattern", "WindUp": 1, "Recovery": 2, "OnPatternAction": ["A/FrostLow"] },
      "Instant": { "class": "TankAIPattern", "OnPatternAction": ["A/Leave"] },
      "Cutting": { "class": "TankAIPattern", "WindUp": 1, "OnPatternEnter": ["A/CutItself"], "OnPatternAction": ["A/FireTop"] },
      "Both": { "class": "TankAIState", "OrderedAIPatterns": [{ "pattern": "A/Fire" }, { "pattern": "A/Frost" }] },
      "Once": { "class": "TankAIState", "IsAutoContinue": true, "OrderedAIPatterns": [{ "pattern": "A/Fire" }] },
      "AtOnce": { "class": "TankAIState", "HealthThreshold": 50, "IsInterupting": true, "OrderedAIPatterns": [{ "pattern": "A/Frost" }] },
      "Soon": { "class": "TankAIState", "HealthThreshold": 50, "OrderedAIPatterns": [{ "pattern": "A/Frost" }] },
      "Timeless": { "class": "TankAIState", "OrderedAIPatterns": [{ "pattern": "A/Instant" }] },
      "SelfCut": { "class": "TankAIState", "OrderedAIPatterns": [{ "pattern": "A/Cutting" }] },
      "Jumping": { "class": "TankAIState", "OrderedAIPatterns": [
        { "pattern": "A/Fire", "customTransition": true, "isOverrideNextPatternIndex": true, "targetPatternIndex": 0,
          "exitSignals": [{ "exitSignal": "A/Cut", "isOverrideNextStateIndex": true, "targetStateIndex": 1 }] },
        { "pattern": "A/Frost" } ] } })");
    // The lambda reads start when a shot comes, so seconds count from the latest Start. They are
    // rounded: a shot at 1.08 s is logged as 1, which absorbs the few frames that a test spends
    // beforehand.
    VariableGetter::GetEventEnemyShoot()->RegisterOnRaise([this](Shared<ItemResourceInstanceData> shot) {
      shots += fmt::format("{:.0f}:{}{} ", Time::Now() - start, shot->currentData->GetID(),
                           shot->StartDirection == 0 ? "^" : "_");
    });
  }

  // The states are the inside of a JSON array: several are separated by commas, and "" gives an AI
  // without states. The AI goes into the tank's variable before PrepareAI, and the clock is read
  // before the event is raised, so that second 0 is the battle's beginning.
  void Start(const std::string& states, int section = 0) {
    AssetStore::Current().AddData("A", R"({ "AI": { "class": "TankAIVar", "OrderedAIState": [)" + states + "] } }");
    TankData::GetEnemyTank()->TankVariable()->AI = {
        {._section = section, ._AIVariable = AssetStore::Load<TankAIVar>("A/AI")}};
    Controller().PrepareAI();
    start = Time::Now();
    Raise("Start");
  }
  TankAIController& Controller() { return game.Get<TankAIController>("Duel"); }
  static void Cut() { AssetStore::Load<GameEvent>("A/Cut")->Raise(); }

  std::string shots;  // second, kind and lane of each
  float start = 0;
};

// Fire winds up to 1 and recovers to 3, Frost shoots at 4 and recovers to 6. In the second loop
// Fire's bonus makes its wind-up 1 + 1, hence 8 and not 7, and Frost follows at 11.
TEST_F(EnemyAI, AStateRepeatsItsPatternsWithTheBonusOfItsLoop) {
  Start(R"({ "aiState": "A/Both" })");
  game.StepSeconds(12);
  EXPECT_EQ(shots, "1:Fire^ 4:Frost_ 8:Fire^ 11:Frost_ ");
}

// Once hands over by itself after its single pattern, at second 3. Both then shoots with its lanes
// reversed, and its loop count starts at 0, so Fire comes at 4 without a bonus.
TEST_F(EnemyAI, AFlippingStateSwapsLanes) {
  Start(R"({ "aiState": "A/Once" }, { "aiState": "A/Both", "isFlipping": true })");
  game.StepSeconds(8);
  EXPECT_EQ(shots, "1:Fire^ 4:Fire_ 7:Frost^ ");
}

// Fire is dropped within its first second, so it leaves no shot, but its exit action still runs,
// and does so inside SetValue, before another frame. Frost then winds up anew from there.
TEST_F(EnemyAI, AnInterruptingStateCutsAWindUpShort) {
  Start(R"({ "aiState": "A/Both" }, { "aiState": "A/AtOnce" })");
  game.Step(5);
  TankData::GetTankHealth(true)->SetValue(50);
  EXPECT_EQ(raised["Left"], 1);
  game.StepSeconds(5);
  EXPECT_EQ(shots, "1:Frost_ 4:Frost_ ");
}

// The threshold is met at second 0, yet Fire shoots at 1 and recovers until 3. Only then does Soon
// take over, ahead of the jump back to Fire that the pattern itself asks for.
TEST_F(EnemyAI, AnotherStateWaitsForThePatternsEnd) {
  Start(R"({ "aiState": "A/Jumping" }, { "aiState": "A/Soon" })");
  TankData::GetTankHealth(true)->SetValue(50);
  game.StepSeconds(8);
  EXPECT_EQ(shots, "1:Fire^ 4:Frost_ 7:Frost_ ");
}

// Fire jumps back to itself at 3 and shoots at 4 without the loop bonus. The first signal, at 5,
// ends its recovery and leads to index 1, Frost, which shoots at 6. The second, at 5.5, finds
// Frost running and must not restart it.
TEST_F(EnemyAI, APatternsSignalCountsOnlyWhileItRuns) {
  Start(R"({ "aiState": "A/Jumping" })");
  game.StepSeconds(5);
  Cut();
  game.StepSeconds(0.5f);
  Cut();
  game.StepSeconds(2);
  EXPECT_EQ(shots, "1:Fire^ 4:Fire^ 6:Frost_ ");
}

// The signal comes from the pattern's own enter action, so the state ends while it is still being
// entered. If the wind-up went on regardless, a Fire would show up beside the Frost at 1.
TEST_F(EnemyAI, AnActionThatEndsItsOwnStateLeavesNoSecondWait) {
  Start(R"({ "aiState": "A/SelfCut", "exitSignals": [{ "exitSignal": "A/Cut" }] }, { "aiState": "A/Soon" })");
  game.StepSeconds(5);
  EXPECT_EQ(shots, "1:Frost_ 4:Frost_ ");
}

// A pattern without wind-up or recovery must still give up the rest of the frame, or its loop
// would not end. The tolerance of 1 leaves open whether the frame of the start counts.
TEST_F(EnemyAI, AStateWithoutTimeRunsOnceAFrame) {
  Start(R"({ "aiState": "A/Timeless" })");
  game.Step(10);
  EXPECT_NEAR(raised["Left"], 11, 1);
}

// Ten freezes are added in all, but the slowdown multiplies only up to the buff's stack limit. The
// end of the battle restores a speed of exactly 1 and stops the AI for good: health of 10 is below
// AtOnce's threshold of 50 and still starts nothing.
TEST_F(EnemyAI, FrostSlowsItAndOnceStoppedNoHealthWakesIt) {
  Start(R"({ "aiState": "A/Both" }, { "aiState": "A/AtOnce" })");
  const auto freeze = AssetStore::Load<TankBuff>("Game/Buffs/Freeze");
  TankBuffController::TryAddBuff(freeze, false);
  const float slowed = Controller().Model()->ShootSpeed();
  EXPECT_LT(slowed, 1);
  for (int i = 0; i < 9; ++i) TankBuffController::TryAddBuff(freeze, false);
  EXPECT_FLOAT_EQ(Controller().Model()->ShootSpeed(), std::pow(slowed, freeze->maxNumberOfStack));

  Raise("GameOver_Start");
  EXPECT_EQ(Controller().Model()->ShootSpeed(), 1);
  TankData::GetTankHealth(true)->SetValue(10);
  game.StepSeconds(5);
  EXPECT_EQ(shots, "");
}

// The volley is set before Start, so it has to outlast PrepareAI, and it works without a single
// state. Every 2 seconds the next projectile leaves from the other lane.
TEST_F(EnemyAI, AConstantVolleyAlternatesLanes) {
  Controller().SetConstantAi(TankAIConstant{2, TankData::GetEnemyTank()->TankVariable()->TankProjectiles});
  Start("");
  game.StepSeconds(6.5f);
  EXPECT_EQ(shots, "2:Fire^ 4:Frost_ 6:Fire^ ");
}

// The wind-up begins with OpenFire at second 4, not with the battle, hence the shot at 5.
TEST_F(EnemyAI, InALessonItIsSilentUntilItIsTold) {
  TutorialExtension::IsEnableTutorialVariable()->SetValue(true);
  TutorialExtension::GetPlayingTutorialVariable()->SetValue("Tutorial_Opening_2");
  Start(R"({ "aiState": "A/Both" })");
  game.StepSeconds(4);
  EXPECT_EQ(shots, "");
  Controller().OpenFire();
  game.StepSeconds(2);
  EXPECT_EQ(shots, "5:Fire^ ");
}

// With Blaze at index 1, the pattern that asks for index 0 shoots Blaze and the one that asks for
// 1 shoots Fire. Lanes and times stay as they were.
TEST_F(EnemyAI, ARelicSwapsItsBasicAndItsUpgradedShots) {
  TankData::GetEnemyTank()->TankVariable()->TankProjectiles[1] = AssetStore::Load<ItemResourceData>("T/Blaze");
  BattleEffectVariable::Get()->AddEffectBool("relic", "Downgrade Rotate Enemy Projectile", true);
  Start(R"({ "aiState": "A/Both" })");
  game.StepSeconds(5);
  EXPECT_EQ(shots, "1:Blaze^ 4:Fire_ ");
}

// The players add up over the loop. One gives (1 + 4) * 3 = 15 and two give (1 + 2) * 3 = 9; a
// third is beyond the list of bonuses and uses its last entry.
TEST_F(EnemyAI, ItsPausesGoByTheCrewAndTheDifficulty) {
  AssetStore::Current().AddData("A", R"({ "Rest": {
    "class": "TankAIPattern", "WindUp": 1, "_bonusWindupPerPlayerCount": [4, 2], "IsScaledWithExhaustedMultiplier": true } })");
  DifficultySettingExtension::CurrentSetting()->EnemyDownTimeMultiplier = 3;
  for (const auto& [player, seconds] : {std::pair{1, 15}, {2, 9}, {3, 9}}) {
    VariableGetter::GetActivePlayerDataSet()->Add(VariableGetter::GetPlayerData(player));
    EXPECT_EQ(AssetStore::Load<TankAIPattern>("A/Rest")->TotalWindUpTime(), seconds) << player;
  }
}

// 97 * 1.25 = 121.25 goes up to 125. An addition of 1 and a boss without any raise the health
// alike, to 150, and preparing again starts from the base rather than from the last result.
TEST_F(EnemyAI, HealthIsRoundedUpToFivesAndBattlesLeaveNoCopiesBehind) {
  EXPECT_EQ(Health(true), 100) << "of 97";
  BattleEffectVariable::Get()->AddEffect("curse", "Enemy Max Health Multiplier", 1.25);
  Start(R"({ "aiState": "A/Both" })");
  EXPECT_EQ(Health(true), 125) << "of 121";
  for (const auto& [addition, isBoss] : {std::pair{1, false}, {0, true}}) {
    BattleStateVariable::Get()->SetEncounterEnemy(addition, isBoss, 0, 0, false);
    Controller().PrepareAI();
    EXPECT_EQ(Health(true), 150) << "of 146";
  }
  // A frame runs before each of the two counts, so that both are taken in the same settled state.
  game.Step();
  const int assets = AssetStore::Current().Count();
  for (int i = 0; i < 5; ++i) Controller().PrepareAI();
  game.Step();
  EXPECT_EQ(AssetStore::Current().Count(), assets);
}

}  // namespace

}  // namespace gearlock
