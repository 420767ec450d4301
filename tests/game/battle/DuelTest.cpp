// Whole battles in the real scene, played through the controllers.
#include <fmt/format.h>
#include <gtest/gtest.h>

#include "engine/audio/Audio.h"
#include "engine/physics/Rigidbody2D.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Image.h"
#include "game/battle/ai/TankAIController.h"
#include "game/battle/ai/TankAIModel.h"
#include "game/battle/drones/SpecialAttackDroneController.h"
#include "game/battle/flight/ProjectileDataView.h"
#include "game/battle/flight/TankProjectileMidAirView.h"
#include "game/battle/status/TankHealthManager.h"
#include "game/character/CharacterView.h"
#include "game/character/Crew.h"
#include "game/core/events/GameEvent.h"
#include "game/core/events/TypedEvents.h"
#include "game/core/observable/Variables.h"
#include "game/data/definitions/MissionSingle.h"
#include "game/data/definitions/TankData.h"
#include "game/data/registry/TankBattleVariable.h"
#include "game/data/registry/VariableGetter.h"
#include "game/data/save/GameResultData.h"
#include "game/enemy/EnemyBehaviour.h"
#include "game/gameplay/grid/ItemGridPositionManager.h"
#include "game/gameplay/items/ItemResourceInstanceData.h"
#include "game/gameplay/items/ItemResourceView.h"
#include "game/presentation/effects/VFXSpeedUpConveyor.h"
#include "game/presentation/text/GameTextManager.h"
#include "game/tank/cannon/ItemResourceConsumer.h"
#include "game/tank/cannon/SkidMark.h"
#include "tests/game/enemy/Deck.h"
#include "tests/support/ScriptedCrew.h"
#include "tests/support/Texts.h"

namespace gearlock {

namespace {

// Plays a battle in the real scene and keeps the name of each relayed event in order of arrival.
// The tests then ask this list what happened, how often and in which order.
struct Duel : testing::Test {
  Duel() {
    GameEventRelayer::OnRelay() += [this](const std::string& channel) { heard.Add(channel); };
  }

  // The enemy is set before the scene loads, so that the battle starts with it; an empty name
  // leaves the tank variable as it is. The result is true for a win and false for a loss, and
  // holds no value if the crew's fight came to neither.
  std::optional<bool> Fight(const std::string& enemy, int players, bool isIdle = false) {
    crew.emplace(game, players);
    crew->SetIdle(isIdle);
    if (!enemy.empty()) TankData::GetEnemyTank()->SetTank(enemy);
    SceneManager::Load("GameplayScene");
    const std::optional<bool> hasWon = crew->Fight();
    fmt::print("{} against {}: {:.0f} s, health {} to {}, shots {} to {}\n", players, enemy, crew->FightSeconds(),
               Health(false), Health(true), std::ranges::count(heard, "Tank Ally Shoot Event"),
               std::ranges::count(heard, "Tank Enemy Shoot Event"));
    return hasWon;
  }
  /// Until the battle against the first tank begins. The crew only watches.
  void Begin() {
    crew.emplace(game, 1);
    crew->SetIdle(true);
    TankData::GetEnemyTank()->SetTank("Rust Bucket");
    SceneManager::Load("GameplayScene");
    ASSERT_TRUE(crew->PlayUntil([&] { return heard.Contains("Trigger_Gameplay_Start"); }, 20));
  }
  static int Health(bool isEnemy) { return TankData::GetTankHealth(isEnemy)->Value(); }
  /// Each once, in this order.
  void ExpectCourse(const List<std::string>& steps) {
    // One below the first index, so that the first step may also be the first event heard at all.
    int before = -1;
    for (const std::string& step : steps) {
      const std::string channel = "Trigger_Gameplay_" + step;
      EXPECT_EQ(std::ranges::count(heard, channel), 1) << step;
      EXPECT_GT(heard.IndexOf(channel), before) << step;
      before = heard.IndexOf(channel);
    }
  }

  // Members are destroyed in reverse order: the crew, which was built on the game, goes first and
  // this list last. An event relayed while the game is torn down therefore still has a list to go
  // to.
  List<std::string> heard;
  TestGame game{WithContent()};
  std::optional<ScriptedCrew> crew;
};

TEST_F(Duel, OnePlayerBeatsTheFirstTankFromIntroToEnd) {
  EXPECT_EQ(Fight("Rust Bucket", 1), true);
  ExpectCourse({"Intro_Start", "Intro_Done", "StartCountdown1(...)", "Start", "EnemyTank_Destroyed",
                "WinSequence_Start", "BattleEnd_True"});
  EXPECT_EQ(GameResultData::PlaythroughWinTimes()->Value(), 1);
}

TEST_F(Duel, FourPlayersBeatTheFirstTank) {
  EXPECT_EQ(Fight("Rust Bucket", 4), true);
  EXPECT_TRUE(heard.Contains("Trigger_Gameplay_Cannon_DirectionChanged")) << "both lanes are used";
}

// Without a chosen enemy the battle skips the intro, so the expected course begins at Start.
TEST_F(Duel, AnIdleCrewLosesTheSparringOfASceneThatIsStartedByItself) {
  EXPECT_EQ(Fight("", 4, true), false);
  ExpectCourse({"Start", "AllyTank_Destroyed", "LoseSequence_Start", "BattleEnd_False"});
  EXPECT_FALSE(heard.Contains("Trigger_Gameplay_Intro_Start"));
  EXPECT_EQ(GameResultData::PlaythroughWinTimes()->Value(), 0);
}

// Follows three drones of one battle: the first is left alone and must bring a stomp within 2 s,
// the second dies just before its time and must bring none, and the third has to vanish when its
// tank loses most of its health.
TEST_F(Duel, ADroneThatIsLeftAloneBringsAStompAndOneThatIsDestroyedAStun) {
  // The list belongs to the loaded asset and is no copy. It is changed before the scene loads, so
  // the battle meets the new first move.
  List<TankAIPaternData>& moves = AssetStore::Load<TankAIState>("Game/Variable/AI/States/IronDuke")->OrderedAIPatterns;
  moves[0] =
      moves[moves.FindIndex([](const TankAIPaternData& move) { return move.customTransition; })];  // drones alone
  crew.emplace(game, 1);
  crew->SetIdle(true);
  TankData::GetEnemyTank()->SetTank("Iron Duke");
  SceneManager::Load("GameplayScene");
  // Looks the drone up anew at each call, because one drone goes and another comes during the
  // test.
  const auto drone = [] { return SceneManager::FindFirst<SpecialAttackDroneController>(); };
  // Waits for the event and also for the drone to be gone. Otherwise the wait for the second drone
  // below could still find the first.
  ASSERT_TRUE(crew->PlayUntil([&] { return heard.Contains("Trigger_Gameplay_Drone_AllDestroyed") && !drone(); }, 60));
  EXPECT_TRUE(crew->PlayUntil([&] { return heard.Contains("Tank Enemy Stomp Event"); }, 2));
  EXPECT_FALSE(heard.Contains("Trigger_Gameplay_Drone_AttackCanceled"));

  // Above 0.98 the counter is all but full, so the drone dies at the last moment at which its
  // attack can still be called off.
  ASSERT_TRUE(crew->PlayUntil([&] { return drone() && drone()->SpecialCounterUIBar()->FillAmount() > 0.98f; }, 30));
  // Forgets the stomp of the first drone, which would fail the check for the second.
  heard.Clear();
  drone()->Find<EnemyBehaviour>()->Transition("Die");
  // The condition is never met, so this just plays on for 9 s, time enough for a stomp that was
  // wrongly kept.
  crew->PlayUntil([] { return false; }, 9);
  EXPECT_TRUE(heard.Contains("Trigger_Gameplay_Drone_AttackCanceled"));
  EXPECT_FALSE(heard.Contains("Tank Enemy Stomp Event"));
  EXPECT_FALSE(drone());

  ASSERT_TRUE(crew->PlayUntil([] { return *SpecialAttackDroneController::IsSpecialAttackOn; }, 30));  // it flies in
  // Integer division, so a health of 90 would become 22.
  TankData::GetTankHealth(true)->SetValue(Health(true) / 4);
  crew->PlayUntil([] { return false; }, 4);
  EXPECT_FALSE(drone()) << "its tank has gone on to its last stand";
}

// The first drone is destroyed and its shot must stay away; the second is left alone and its shot
// must come.
TEST_F(Duel, TheShotThatADroneShowsIsFiredUnlessItIsDestroyed) {
  List<TankAIPaternData>& moves = AssetStore::Load<TankAIState>("Game/Variable/AI/States/Sleet")->OrderedAIPatterns;
  moves[0] = moves[moves.FindIndex([](const TankAIPaternData& move) { return move.customTransition; })];
  // Sends both ways out of the move back to index 0, where the move itself now stands. The tank
  // therefore repeats it, and a second drone follows the one that is destroyed.
  moves[0].exitSignals[0].targetStateIndex = moves[0].targetPatternIndex = 0;
  crew.emplace(game, 1);
  crew->SetIdle(true);
  TankData::GetEnemyTank()->SetTank("Sleet");
  // Each enemy shot appends its ID. A second shot or one of another kind makes the text differ
  // from "IceChain", so the last check also proves that nothing else was fired.
  std::string fired;
  VariableGetter::GetEventEnemyShoot()->RegisterOnRaise(
      [&](Shared<ItemResourceInstanceData> shot) { fired += shot->currentData->GetID(); });
  SceneManager::Load("GameplayScene");
  const auto drone = [] { return SceneManager::FindFirst<SpecialAttackDroneController>(); };
  ASSERT_TRUE(crew->PlayUntil([&] { return drone() && drone()->SpecialCounterUIBar()->FillAmount() > 0.5f; }, 60));
  EXPECT_EQ(drone()->Shot(), "IceChain");
  drone()->Find<EnemyBehaviour>()->Transition("Die");
  ASSERT_TRUE(crew->PlayUntil([&] { return heard.Contains("Trigger_Gameplay_Drone_AttackCanceled"); }, 5));
  ASSERT_TRUE(crew->PlayUntil([&] { return drone() && drone()->SpecialCounterUIBar()->FillAmount() > 0.5f; }, 30));
  // By now the second drone is half way through its counter, so a shot of the destroyed one would
  // have shown up.
  EXPECT_EQ(fired, "");
  EXPECT_TRUE(crew->PlayUntil([&] { return fired == "IceChain"; }, 15));
}

// Lets the crew fight for 15 s first, then sets the health to 15 by hand. The rage must follow
// within 2 s and raise the shooting speed above 1.
TEST_F(Duel, ABossThatIsLowOnHealthFliesIntoARage) {
  crew.emplace(game, 1);
  TankData::GetEnemyTank()->SetTank("Avalanche");
  SceneManager::Load("GameplayScene");
  ASSERT_TRUE(crew->PlayUntil([&] { return crew->FightSeconds() > 15; }, 30));
  TankData::GetTankHealth(true)->SetValue(15);
  ASSERT_TRUE(crew->PlayUntil([&] { return heard.Contains("EnemyTankBuffApply_Rage"); }, 2));
  EXPECT_GT(game.Get<TankAIController>("Duel").Model()->ShootSpeed(), 1);
}

// A tank and the enemy name of the boarder that it must bring.
struct Guard {
  const char *tank, *boarder;
};
struct DuelWithGuard : Duel, testing::WithParamInterface<Guard> {};

// No mission stays in their biomes long enough for the budget to bring these.
TEST_P(DuelWithGuard, BringsItAboardAtHalfHealth) {
  crew.emplace(game, 1);
  crew->SetIdle(true);
  TankData::GetEnemyTank()->SetTank(GetParam().tank, 1);
  SceneManager::Load("GameplayScene");
  ASSERT_TRUE(crew->PlayUntil([&] { return crew->FightSeconds() > 11; }, 30));
  // Halved only after 11 s of fighting, so that the drop happens in a running battle. The boarder
  // then has 20 s to appear.
  TankData::GetTankHealth(true)->SetValue(Health(true) / 2);
  const auto isGuard = [](const Ref<EnemyBehaviour>& enemy) { return enemy->GetEnemyName() == GetParam().boarder; };
  EXPECT_TRUE(crew->PlayUntil([&] { return Aboard().Any(isGuard); }, 20));
}

// The boarder names the test, as in BringsItAboardAtHalfHealth/Boar. Google Test takes only
// letters, digits and underscores here, so a tank name such as "Dune Skipper" would be refused for
// its space.
INSTANTIATE_TEST_SUITE_P(Tanks, DuelWithGuard,
                         testing::Values(Guard{"Thornback", "Boar"}, Guard{"Hive", "Beetle"},
                                         Guard{"Dune Skipper", "Tortoise"}),
                         [](const auto& info) { return std::string(info.param.boarder); });

struct DuelAgainst : Duel, testing::WithParamInterface<const char*> {};

// GEARLOCK_CREW=1 to 4 is for balancing.
TEST_P(DuelAgainst, IsFoughtToItsEnd) {
  // Unset, the variable gives a null pointer and the tank is fought by one player.
  const char* wish = std::getenv("GEARLOCK_CREW");
  const std::optional<bool> hasWon = Fight(GetParam(), wish ? std::atoi(wish) : 1);
  // A win and a loss both pass; only a fight without a result fails.
  EXPECT_TRUE(hasWon.has_value());
}

// Without a name generator the tests are numbered from 0 in this order, so Hive is number 0.
INSTANTIATE_TEST_SUITE_P(EveryTank, DuelAgainst,
                         testing::Values("Hive", "Thornback", "Dune Skipper", "Iron Duke", "Sleet", "Avalanche"));

}  // namespace

}  // namespace gearlock
