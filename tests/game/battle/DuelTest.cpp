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
#include "game/battle/strip/FinishingShots.h"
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

struct Duel : testing::Test {
  Duel() {
    GameEventRelayer::OnRelay() += [this](const std::string& channel) { heard.Add(channel); };
  }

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
    int before = -1;
    for (const std::string& step : steps) {
      const std::string channel = "Trigger_Gameplay_" + step;
      EXPECT_EQ(std::ranges::count(heard, channel), 1) << step;
      EXPECT_GT(heard.IndexOf(channel), before) << step;
      before = heard.IndexOf(channel);
    }
  }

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

TEST_F(Duel, TheLastShotHurriesOnlyWhileNobodyStandsInItsRecoil) {
  ASSERT_NO_FATAL_FAILURE(Begin());
  SceneManager::FindFirst<TankAIController>()->StopAI();
  TankData::GetTankIsAimUp(false)->SetValue(false);
  TankData::GetTankMaxHealth(true)->SetValue(10);
  using Grid = ItemGridPositionManager;
  const SkidMark& strip = *SceneManager::FindFirst<SkidMark>();
  const Vector2Int start = Grid::GetIntGridPositionAt(strip.Position());
  for (const bool isInRecoil : {false, true}) {
    Crew().First()->Warp(Grid::GetWorldPositionByGrid(start + Vector2Int(4, isInRecoil ? 0 : 1)));
    game.Step();
    ASSERT_EQ(static_cast<bool>(strip.FindHero()), isInRecoil);
    TankData::GetTankHealth(true)->SetValue(2);
    heard.Clear();
    SceneManager::FindFirst<ItemResourceConsumer>()->AddItemResources(
        ItemResourceView::FetchPooledResourceItem(AssetStore::Load<ItemResourceData>("Game/Projectiles/EmberShell")));
    game.StepSeconds(0.8f);
    EXPECT_EQ(heard.Contains("Tank Ally Shoot Event"), !isInRecoil);
    TankData::GetTankHealth(true)->SetValue(50);
    for (const auto& flying : List(VariableGetter::GetOnAirProjectiles()->projectiles())) flying->SetAsDead(false);
    game.StepSeconds(1);
  }
}

TEST_F(Duel, BeltsAndShotsHurryWhileWhatIsOnItsWayWillWin) {
  ASSERT_NO_FATAL_FAILURE(Begin());
  SceneManager::FindFirst<TankAIController>()->StopAI();
  const auto fire = [] {
    VariableGetter::GetEventAllyShoot()->Raise(
        Make<ItemResourceInstanceData>(AssetStore::Load<ItemResourceData>("Game/Projectiles/EmberShell")));
  };
  const auto beltSpeed = [] {
    return LoadData<FloatVariable>("Variable/ConveyorBelt/Variable_ConveyorBeltSpeed")->Value();
  };
  const auto shot = [] { return SceneManager::FindFirst<TankProjectileMidAirView>(); };
  const auto isAnnounced = [&] { return game.Get<CanvasGroup>("Decided").GetAlpha() > 0; };
  const auto music = [] { return Audio::Current().CurrentMusic()->Id(); };
  const float usual = beltSpeed();
  const auto speed = [&] { return shot()->rigidBody->Velocity().x; };
  TankData::GetTankMaxHealth(true)->SetValue(10);
  TankData::GetTankHealth(true)->SetValue(5);
  fire();
  game.StepSeconds(0.5f);
  EXPECT_EQ(beltSpeed(), usual) << "one is not enough";
  const float slow = speed();
  fire();
  game.StepSeconds(0.25f);
  EXPECT_GT(beltSpeed(), usual);
  EXPECT_GT(speed(), slow);
  EXPECT_TRUE(game.Get<VFXSpeedUpConveyor>("Finish wind").IsParticleActive());
  EXPECT_FALSE(isAnnounced()) << "both have to hit";
  TankData::GetTankHealth(true)->SetValue(3);
  EXPECT_TRUE(music().ends_with("Normal")) << "another piece would begin just before the fanfare";

  TankData::GetTankHealth(true)->SetValue(50);
  game.StepSeconds(0.25f);
  EXPECT_EQ(beltSpeed(), usual);
  EXPECT_EQ(speed(), slow);
  EXPECT_FALSE(game.Get<VFXSpeedUpConveyor>("Finish wind").IsParticleActive());

  TankData::GetTankHealth(true)->SetValue(3);
  EXPECT_TRUE(music().ends_with("Win"));
  game.StepSeconds(0.25f);
  EXPECT_TRUE(isAnnounced());
  EXPECT_EQ(game.Get<CanvasGroup>("Low health/Enemy").GetAlpha(), 0) << "one notice lies over the other";

  TankBattleVariable& strip = *VariableGetter::GetOnAirProjectiles();
  const auto enemyFires = [&] {
    const int before = strip.projectiles().Count();
    SceneManager::FindFirst<TankAIController>()->Model()->Shoot(
        AssetStore::Load<ItemResourceData>("Game/Projectiles/EmberShell"), true);
    return strip.projectiles().Count() > before;
  };
  EXPECT_FALSE(enemyFires()) << "nothing stops that shot any more";
  TankData::GetTankHealth(true)->SetValue(50);
  game.StepSeconds(0.5f);
  EXPECT_TRUE(enemyFires());
  for (const auto& flying : List(strip.projectiles())) flying->SetAsDead(false);
  TankData::GetTankHealth(true)->SetValue(1);
  SceneManager::FindFirst<ItemResourceConsumer>()->AddItemResources(
      ItemResourceView::FetchPooledResourceItem(AssetStore::Load<ItemResourceData>("Game/Projectiles/EmberShell")));
  game.StepSeconds(0.25f);
  EXPECT_GT(beltSpeed(), usual) << "it is still in the cannon";
}

TEST_F(Duel, BeltsHurryForAShotThatFliesToThemOrGetsWhatARelicHasSavedUp) {
  ASSERT_NO_FATAL_FAILURE(Begin());
  Copy(AssetStore::Load<SceneObject>("Modifier/Loader"));
  VariableGetter::GetAddModifierTrigger()->Raise("Grudge");
  SceneManager::FindFirst<TankAIController>()->StopAI();
  const auto kind = AssetStore::Load<ItemResourceData>("Game/Projectiles/EmberShell");
  TankData::GetTankMaxHealth(true)->SetValue(10);
  TankData::GetTankHealth(true)->SetValue(7);
  SceneManager::FindFirst<ItemResourceConsumer>()->AddItemResources(ItemResourceView::FetchPooledResourceItem(kind));
  game.StepSeconds(0.25f);
  EXPECT_FALSE(IsFightDecided());
  for (int hit = 0; hit < 2; ++hit)
    VariableGetter::GetEventTankAllyGetShot()->Raise(Make<ItemResourceInstanceData>(kind));
  game.StepSeconds(0.25f);
  EXPECT_TRUE(IsFightDecided());

  TankData::GetTankHealth(true)->SetValue(10);
  game.StepSeconds(1);
  for (const auto& flying : List(VariableGetter::GetOnAirProjectiles()->projectiles())) flying->SetAsDead(false);
  TankData::GetTankHealth(true)->SetValue(3);
  game.StepSeconds(0.25f);
  ASSERT_FALSE(IsFightDecided());
  ItemResourceView::FetchPooledResourceItem(kind)->TossToPosition({12, 0, 12});
  EXPECT_TRUE(crew->PlayUntil(&IsFightDecided, 0.4f)) << "as from a trampoline";
}

TEST_F(Duel, AnEnemyWithHardlyAnyHealthLeftIsBeatenUnlessItHasArmour) {
  ASSERT_NO_FATAL_FAILURE(Begin());
  TankData::GetTankMaxHealth(true)->SetValue(100);
  const struct {
    int health, armor;
    bool isBeaten;
  } cases[] = {{9, 0, false}, {2, 3, false}, {8, 0, true}};
  for (const auto& each : cases) {
    TankData::GetTankArmor(true)->SetValue(each.armor);
    TankData::GetTankHealth(true)->SetValue(each.health);
    game.StepSeconds(0.25f);
    EXPECT_EQ(heard.Contains("Trigger_Gameplay_GameOver_Start"), each.isBeaten) << each.health << ", " << each.armor;
    EXPECT_FALSE(IsFightDecided()) << "nothing flies";
  }
}

TEST_F(Duel, TheLastHitTakesAndShowsAllThatTheEnemyHadLeft) {
  ASSERT_NO_FATAL_FAILURE(Begin());
  List<int> shown;
  LoadData<GameEventInt>("Variable/Tank Battle/EnemyTankDamageNormal")->RegisterOnRaise([&](int damage) {
    shown.Add(damage);
  });
  TankData::GetTankMaxHealth(true)->SetValue(100);
  const auto shot = Make<ItemResourceInstanceData>(LoadData<ItemResourceData>("Projectiles/Trash"));
  const int damage = TankHealthManager::Of(false)->HarmBy(*shot);
  ASSERT_GT(damage, 0);
  VariableGetter::GetEventAllyShoot()->Raise(shot);
  for (const int left : {50, damage + 8}) {
    TankData::GetTankHealth(true)->SetValue(left);
    EXPECT_EQ(SceneManager::FindFirst<TankProjectileMidAirView>()->Numbers().harm, left == 50 ? damage : left);
    TankHealthManager::Of(false)->GetShot(shot);
    game.Step(3);
  }
  EXPECT_EQ(shown, (List<int>{damage, damage + 8}));
  EXPECT_EQ(TankData::GetTankHealth(true)->Value(), 0);
}

TEST_F(Duel, TheRustThatAShotBringsIsInItsNumber) {
  ASSERT_NO_FATAL_FAILURE(Begin());
  int hit = 0;
  for (const char* kind : {"Normal", "Weakness", "Immunity"})
    LoadData<GameEventInt>(std::string("Variable/Tank Battle/EnemyTankDamage") + kind)
        ->RegisterOnRaise([&](int damage) { hit = damage; });
  for (const bool isRusty : {false, true}) {
    const auto shot = Make<ItemResourceInstanceData>(LoadData<ItemResourceData>("Projectiles/Creeper"));
    VariableGetter::GetEventAllyShoot()->Raise(shot);
    const int label = SceneManager::FindFirst<TankProjectileMidAirView>()->Numbers().harm;
    EXPECT_GT(label, shot->CurrentDamage()) << isRusty;
    VariableGetter::GetEventTankEnemyGetShot()->Raise(shot);
    game.Step(3);
    EXPECT_EQ(hit, label) << isRusty;
  }
}

TEST_F(Duel, AfterAWinAPressHastensTheExplosion) {
  crew.emplace(game, 1);
  crew->SetIdle(true);
  TankData::GetEnemyTank()->SetTank("Rust Bucket");
  SceneManager::Load("GameplayScene");
  const auto comesTo = [&](const char* step, float seconds) {
    return crew->PlayUntil([&] { return heard.Contains(std::string("Trigger_Gameplay_") + step); }, seconds);
  };
  ASSERT_TRUE(comesTo("Start", 20));
  LoadData<GameEvent>("Variable/Tank Battle/EnemyTankAutoLose")->Raise();
  ASSERT_TRUE(comesTo("WinSequence_Start", 20));
  game.Play("press Return");
  game.StepSeconds(1.2f);
  EXPECT_FALSE(comesTo("WinSequence_Done", 0.1f)) << "nobody misses how it bursts";
  game.Play("press Return");
  EXPECT_TRUE(comesTo("WinSequence_Done", 0.2f));
}

TEST_F(Duel, AnIdleCrewLosesTheSparringOfASceneThatIsStartedByItself) {
  EXPECT_EQ(Fight("", 4, true), false);
  ExpectCourse({"Start", "AllyTank_Destroyed", "LoseSequence_Start", "BattleEnd_False"});
  EXPECT_FALSE(heard.Contains("Trigger_Gameplay_Intro_Start"));
  EXPECT_EQ(GameResultData::PlaythroughWinTimes()->Value(), 0);
}

TEST_F(Duel, ADroneThatIsLeftAloneBringsAStompAndOneThatIsDestroyedAStun) {
  List<TankAIPaternData>& moves = AssetStore::Load<TankAIState>("Game/Variable/AI/States/IronDuke")->OrderedAIPatterns;
  moves[0] =
      moves[moves.FindIndex([](const TankAIPaternData& move) { return move.customTransition; })];  // drones alone
  crew.emplace(game, 1);
  crew->SetIdle(true);
  TankData::GetEnemyTank()->SetTank("Iron Duke");
  SceneManager::Load("GameplayScene");
  const auto drone = [] { return SceneManager::FindFirst<SpecialAttackDroneController>(); };
  ASSERT_TRUE(crew->PlayUntil([&] { return heard.Contains("Trigger_Gameplay_Drone_AllDestroyed"); }, 60));
  EXPECT_TRUE(crew->PlayUntil([&] { return heard.Contains("Tank Enemy Stomp Event"); }, 2));
  EXPECT_FALSE(heard.Contains("Trigger_Gameplay_Drone_AttackCanceled"));

  ASSERT_TRUE(crew->PlayUntil([&] { return drone() && drone()->SpecialCounterUIBar()->FillAmount() > 0.5f; }, 30));
  heard.Clear();
  drone()->Find<EnemyBehaviour>()->Transition("Die");
  crew->PlayUntil([] { return false; }, 9);
  EXPECT_TRUE(heard.Contains("Trigger_Gameplay_Drone_AttackCanceled"));
  EXPECT_FALSE(heard.Contains("Tank Enemy Stomp Event"));
  EXPECT_FALSE(drone());
}

TEST_F(Duel, TheShotThatADroneShowsIsFiredUnlessItIsDestroyed) {
  List<TankAIPaternData>& moves = AssetStore::Load<TankAIState>("Game/Variable/AI/States/Sleet")->OrderedAIPatterns;
  moves[0] = moves[moves.FindIndex([](const TankAIPaternData& move) { return move.customTransition; })];
  moves[0].exitSignals[0].targetStateIndex = moves[0].targetPatternIndex = 0;
  crew.emplace(game, 1);
  crew->SetIdle(true);
  TankData::GetEnemyTank()->SetTank("Sleet");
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
  EXPECT_EQ(fired, "");
  EXPECT_TRUE(crew->PlayUntil([&] { return fired == "IceChain"; }, 15));
}

TEST_F(Duel, ABossThatIsLowOnHealthFliesIntoARage) {
  crew.emplace(game, 1);
  TankData::GetEnemyTank()->SetTank("Avalanche");
  SceneManager::Load("GameplayScene");
  ASSERT_TRUE(crew->PlayUntil([&] { return crew->FightSeconds() > 15; }, 30));
  TankData::GetTankHealth(true)->SetValue(15);
  ASSERT_TRUE(crew->PlayUntil([&] { return heard.Contains("EnemyTankBuffApply_Rage"); }, 2));
  EXPECT_GT(game.Get<TankAIController>("Duel").Model()->ShootSpeed(), 1);
}

TEST_F(Duel, TheFirstBossHasTimeToFightEvenIfTwoHitsCouldBeatIt) {
  crew.emplace(game, 1);
  crew->SetIdle(true);
  VariableGetter::GetCurrentMission()->Mission =
      AssetStore::Load<MissionSingle>("Missions/Mission_ForestPatrol")->Mission;
  TankData::GetEnemyTank()->SetTank("Thornback", 1);
  SceneManager::Load("GameplayScene");
  ASSERT_TRUE(crew->PlayUntil([] { return Shows(GameTextManager::GetText("trouble-Armour")); }, 30));
  ASSERT_TRUE(crew->PlayUntil([&] { return crew->FightSeconds() > 8; }, 30));
  while (TankData::GetTankHealth(true)->Value() > 0) {
    LoadData<GameEventInt>("Variable/Tank Battle/EnemyTankDamageAny")
        ->Raise(TankData::GetTankMaxHealth(true)->Value() / 2);
    crew->PlayUntil([] { return false; }, 3);
  }
  EXPECT_GT(crew->FightSeconds(), 15);
}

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
  TankData::GetTankHealth(true)->SetValue(Health(true) / 2);
  const auto isGuard = [](const Ref<EnemyBehaviour>& enemy) { return enemy->GetEnemyName() == GetParam().boarder; };
  EXPECT_TRUE(crew->PlayUntil([&] { return Aboard().Any(isGuard); }, 20));
}

INSTANTIATE_TEST_SUITE_P(Tanks, DuelWithGuard,
                         testing::Values(Guard{"Thornback", "Boar"}, Guard{"Hive", "Beetle"},
                                         Guard{"Dune Skipper", "Tortoise"}),
                         [](const auto& info) { return std::string(info.param.boarder); });

// The pace is only for crews; one player has enough to do.
TEST(Duels, AMissionsStarsMakeTheEnemyTougherAndQuickerAndWinsEndAnEasyOnesRelief) {
  const auto enemyOf = [](const std::string& mission, int battlesWon = 0) {
    TestGame game{WithContent()};
    ScriptedCrew crew(game, 4);
    VariableGetter::GetCurrentMission()->Mission = AssetStore::Load<MissionSingle>("Missions/" + mission)->Mission;
    GameResultData::PlaythroughWinTimes()->SetValue(battlesWon);
    TankData::GetEnemyTank()->SetTank("Rust Bucket");
    SceneManager::Load("GameplayScene");
    crew.PlayUntil([&] { return crew.FightSeconds() > 0; }, 30);
    return std::pair(TankData::GetTankMaxHealth(true)->Value(),
                     game.Get<TankAIController>("Duel").Model()->ShootSpeed());
  };
  const auto [health, speed] = enemyOf("Mission_ForestPatrol");
  const auto [laterHealth, laterSpeed] = enemyOf("Mission_Whiteout");
  EXPECT_GT(enemyOf("Mission_ForestPatrol", 2).first, health);
  EXPECT_EQ(enemyOf("Mission_Whiteout", 2).first, laterHealth);
  EXPECT_GT(laterHealth, health);
  EXPECT_GT(laterSpeed, speed);
}

struct DuelAgainst : Duel, testing::WithParamInterface<const char*> {};

// GEARLOCK_CREW=1 to 4 is for balancing.
TEST_P(DuelAgainst, IsFoughtToItsEnd) {
  const char* wish = std::getenv("GEARLOCK_CREW");
  const std::optional<bool> hasWon = Fight(GetParam(), wish ? std::atoi(wish) : 1);
  EXPECT_TRUE(hasWon.has_value());
}

INSTANTIATE_TEST_SUITE_P(EveryTank, DuelAgainst,
                         testing::Values("Hive", "Thornback", "Dune Skipper", "Iron Duke", "Sleet", "Avalanche"));

}  // namespace

}  // namespace gearlock
