#include "engine/ui/Image.h"
#include "game/battle/effects/BattleEffectVariable.h"
#include "game/battle/hud/UIEnemyHealthController.h"
#include "game/character/CharacterHealth.h"
#include "game/core/events/TypedEvents.h"
#include "game/core/observable/Variables.h"
#include "game/data/definitions/DifficultySettingExtension.h"
#include "game/data/definitions/DifficultyVariable.h"
#include "game/data/definitions/ProjectileDatabase.h"
#include "game/data/definitions/TankData.h"
#include "game/data/registry/VariableGetter.h"
#include "game/enemy/spawn/EnemySpawner.h"
#include "game/enemy/spawn/MonsterPool.h"
#include "game/enemy/states/EnemyActions.h"
#include "game/enemy/states/EnemyState.h"
#include "game/gameplay/grid/ItemGridPositionManager.h"
#include "game/gameplay/items/ItemResourceInstanceData.h"
#include "game/tank/scrap/ProjectileCrafter.h"
#include "game/tank/scrap/ProjectileScrapController.h"
#include "tests/game/enemy/Deck.h"

namespace gearlock {

namespace {

using enum DamageSourceType;

struct EnemyRules : testing::Test {
  EnemyRules() {
    AssetStore::Current().AddData("Test", R"({
      "Later": { "class": "EBDTimeElapsed", "usingAbsoluteValue": true, "comparator": 2 },
      "Calm": { "class": "EnemyState", "transitions": [
        { "signalObserved": "Stagger", "targetTrueState": "Test/Reeling" }, { "signalObserved": "Thrown", "targetTrueState": "Test/Flying" },
        { "decisions": ["Test/Later"], "targetTrueState": "Test/Picky" } ] },
      "Reeling": { "class": "EnemyState", "transitions": [ { "signalObserved": "Die", "targetTrueState": "Test/Gone" } ] },
      "Picky": { "class": "EnemyState", "transitions": [ { "signalObserved": "Attack", "targetTrueState": "Test/Gone", "targetFalseState": "Test/Flying" } ] },
      "Flying": "EnemyState", "Gone": "EnemyState" })");
    AssetStore::Current().AddTemplate("Test/Dummy",
                                      R"({ "components": { "EnemyBehaviour": { "defaultState": "Test/Calm" } } })");
  }

  Ref<EnemyBehaviour> Dummy() {
    const Ref<EnemyBehaviour> enemy = Copy(AssetStore::Load<EnemyBehaviour>("Test/Dummy"));
    game.Step();
    return enemy;
  }

  TestGame game{WithContent()};
};

TEST_F(EnemyRules, AHitStaggersThrowsOrKills) {
  const struct {
    bool isBoss;
    int damage;
    DamageSourceType type;
    int health;
    const char* state;
  } cases[] = {{false, 49, Normal, 51, "Reeling"}, {false, 50, Normal, 50, "Flying"},
               {false, 0, Heavy, 100, "Flying"},   {false, 500, Normal, 0, "Gone"},
               {true, 10, Normal, 93, "Calm"},     {true, 10, Nothing, 90, "Reeling"}};
  for (const auto& hit : cases) {
    const Ref<EnemyBehaviour> enemy = Dummy();
    enemy->SetAsBoss(hit.isBoss);
    EXPECT_EQ(enemy->health->Damage(hit.damage, hit.type),
              hit.damage > 0 ? DamageHitInfo::success : DamageHitInfo::reflected);
    EXPECT_EQ(enemy->health->GetHealth(), hit.health);
    EXPECT_EQ(enemy->currentState->Name(), hit.state) << hit.damage;
  }
}

TEST_F(EnemyRules, HealingNeverLowersHealthAndExtraHealthLastsOneLife) {
  BattleEffectVariable::Get()->AddEffect("test", "Monster Health Addition Percentage", 0.5);
  const Ref<EnemyBehaviour> enemy = Dummy();
  enemy->health->Damage(10, Nothing);
  enemy->GetHealed(5);
  EXPECT_EQ(enemy->health->GetHealth(), 140);
  enemy->health->AddMaxHealth(20);
  EXPECT_EQ(enemy->health->GetHealth(), 180);
  enemy->SetActive(false);
  EXPECT_EQ(enemy->health->GetHealth(), 150);
}

TEST_F(EnemyRules, TheDifficultyAndModifiersScaleHealthAndSpeed) {
  BattleEffectVariable::Get()->AddEffect("sturdy", "Monster Health Multiplier", 2);
  BattleEffectVariable::Get()->AddEffect("quick", "Enemy Bonus Movement Speed Percentage", 0.25);
  auto& difficulty = *DifficultySettingExtension::CurrentSetting();
  difficulty.MonsterHealthMultiplier = 1.5f;
  difficulty.MonsterMovementSpeedMultiplier = 2;
  const Ref<EnemyBehaviour> enemy = Dummy();
  enemy->movement->SetSpeed(4);
  EXPECT_EQ(enemy->health->GetHealth(), 300);
  EXPECT_EQ(enemy->agent->Speed(), 10);
  difficulty.MonsterHealthMultiplier = 1;
  EXPECT_EQ(enemy->health->GetHealthPercentage(), 1) << "it has no more than the new maximum";
}

TEST_F(EnemyRules, DecisionsCountEveryFrameAndAFalseStateTakesWhatFails) {
  const Ref<EnemyBehaviour> enemy = Dummy();
  std::string hooks;
  for (const char* hook : {"OnExitCalm", "OnEnterPicky", "OnEnterFlying"})
    enemy->SetFsmMethod(hook, [&, hook] { hooks += hook; });
  EXPECT_FALSE(enemy->Transition("stagger"));
  game.StepSeconds(1.9f);
  EXPECT_EQ(hooks, "");
  game.StepSeconds(0.2f);
  EXPECT_EQ(hooks, "OnExitCalmOnEnterPickyOnEnterFlying");
}

TEST_F(EnemyRules, ASpawnerKeepsItsLimitsAndItsCooldowns) {
  game.Load(R"([ { "components": { "EnemyBehaviourManager": {} } },
    { "name": "Den", "components": { "EnemySpawner": { "isActivelySpawning": true, "spawnData": [
      { "enemy": "template:Test/Dummy", "isContinuous": true, "maxActiveEnemy": 2, "maxSpawnedEnemy": 3, "spawnInterval": 1 } ] } } },
    { "name": "Post", "components": { "EnemySpawner": { "spawnData": [ { "enemy": "template:Test/Dummy", "spawnInterval": 5 } ] } } } ])");
  const auto living = [&](const char* spawner) {
    return game.Get<SceneObject>(spawner).FindAllBelow<EnemyBehaviour>();
  };
  const auto spawn = [&](const char* spawner, float seconds) {
    game.Get<EnemySpawner>(spawner).Spawn(false);
    game.StepSeconds(seconds);
    return living(spawner).Count();
  };
  EXPECT_EQ(spawn("Den", 5), 2);
  EXPECT_EQ(spawn("Den", 5), 2) << "a second call has a limit of its own";
  for (const bool isOn : {true, false}) {
    game.Get<EnemySpawner>("Den").isActivelySpawning = isOn;
    for (const auto& enemy : living("Den")) enemy->Die();
    game.StepSeconds(5);
    EXPECT_EQ(living("Den").Count(), isOn ? 2 : 0);
  }

  EXPECT_EQ(spawn("Post", 0.1f), 1);
  living("Post").First()->Die();
  game.StepSeconds(2);
  EXPECT_EQ(spawn("Post", 4.5f), 0);
  EXPECT_EQ(spawn("Post", 0.1f), 1);
}

struct Boarding : Deck {
  std::string Buy(float budget, bool isForced = false) {
    EnemyBehaviourManager& manager = **EnemyBehaviourManager::instance;
    manager.AddMonsterBuffer(budget - manager.MonsterBuffer());
    manager.SpawnEnemyFromBuffer(isForced);
    CloseTheBudget();
    Play(5);
    std::string bought;
    for (const Ref<EnemyBehaviour>& enemy : Aboard()) bought += enemy->GetEnemyName() + (enemy->isBoss_ ? "! " : " ");
    MonsterPool::Instance->ReturnAllToPool();
    return bought;
  }
};

TEST_F(Boarding, TheBudgetBuysTheDearestFirstAndUpgradesWithTheRest) {
  VariableGetter::GetCurrentSectionID()->SetValue(2);
  const Ref<BiomeVariable> biome = BiomeVariable::GetBiome(VariableGetter::GetCurrentBiomeID()->Value());
  biome->BiomeMonsterData = {{._monsterId = "Mite", ._monsterValue = 2}, {._monsterId = "Boar", ._monsterValue = 5}};
  GlobalConstant::instance()->bossEnemyValueMultiplier = 3;
  GlobalConstant::instance()->enemyMaximumSpawnedPerPlayer = Curve();  // one round over the candidates
  EnemyBehaviourManager::instance->Initiate();
  EXPECT_EQ(Buy(1), "");
  EXPECT_EQ(Buy(1, true), "Boar ");
  EXPECT_EQ(Buy(9), "Boar Mite ");
  EXPECT_EQ(Buy(11), "Boar Mite! ");
  EXPECT_EQ(Buy(17), "Boar! Mite ");
  GlobalConstant::instance()->enemyMaximumSpawnedPerPlayer = Curve::Constant(3);
  for (int i = 0; i < 2; ++i) Board("Mite");
  EXPECT_EQ(Buy(17), "Mite Mite Boar! Mite ") << "those aboard count against the maximum";
  BattleEffectVariable::Get()->AddEffectBool("test", "Monster Always Upgrade", true);
  EXPECT_EQ(Buy(7), "Boar! Mite ");
}

TEST_F(Boarding, TheBudgetFillsByItselfAndTheBattlesEndClearsTheFloor) {
  const float price = 10;
  BiomeVariable::GetBiome("forest")->BiomeMonsterData = {{._monsterId = "Mite", ._monsterValue = price}};
  EnemyBehaviourManager::instance->Initiate();
  EnemyBehaviourManager::ReduceBuffer(EnemyBehaviourManager::instance->MonsterBuffer());
  VariableGetter::GetDifficultyData()->ForceBattleDifficulty(4);
  BattleEffectVariable::Get()->AddEffect("test", "Monster Modifier Multiplier", 0.5);
  const float rate = 0.5f * VariableGetter::GetDifficultyData()->MonsterDifficultyValue();
  ASSERT_GT(rate, 0);
  const float due = std::max(price / rate, VariableGetter::GetDifficultyData()->MinimumMonsterSpawnTime());
  EXPECT_FALSE(PlayUntil([&] { return Raised("Monster_Spawn") > 0; }, due));
  EXPECT_TRUE(PlayUntil([&] { return Raised("Monster_Spawn") > 0; }, 5));
  EnemyBehaviourManager::instance->AddMonsterBuffer(20);
  EXPECT_FALSE(PlayUntil([&] { return Raised("Monster_Spawn") > 1; }, 5)) << "the next ones wait as long";

  const Ref<EnemyBehaviour> late = CallBoarder("Boar");
  VariableGetter::GetEventTrigger("Gameplay/Trigger_Gameplay_EnemyTank_Destroyed")->Raise();
  Play(1.5f);
  EXPECT_TRUE(Aboard().IsEmpty());
  EXPECT_FALSE(late->IsActiveAndEnabled());
}

TEST_F(Boarding, ThoseInTheAirCountAndHoldTheirCellUntilTheyAreCalledOff) {
  const auto freeCells = [] {
    return ItemGridPositionManager::GetAllEmptyTilePositions({.allowOnConveyor = true, .allowOnGrabable = true})
        .Count();
  };
  const int before = freeCells(), limit = EnemyBehaviourManager::instance->GetEnemyLimit("Gremlin");
  for (int i = 0; i < limit; ++i) EXPECT_TRUE(CallBoarder("Gremlin"));
  EXPECT_FALSE(CallBoarder("Gremlin"));
  EXPECT_EQ(freeCells(), before - limit);
  EnemyBehaviourManager::instance->SetActive(false);
  EXPECT_EQ(freeCells(), before);
  EXPECT_FALSE(EnemyBehaviourManager::instance->IsEnemyKindReachLimit("Gremlin"));
}

TEST_F(Boarding, ActionsStaggerAndKillAsTheStatesOfThoseNamesDo) {
  const Ref<EnemyBehaviour> mite = Board("Mite");
  const auto act = [&](const Ref<EnemyAction>& action) { action->Act(*mite); };
  int staggers = 0;
  mite->onStaggered += [&] { ++staggers; };
  act(AssetStore::Create<EBAStagger>());
  EXPECT_EQ(staggers, 1);
  act(AssetStore::Create<EBADie>());
  EXPECT_TRUE(PlayUntil([&] { return Raised("Monster_Die") == 1; }, 3));
}

TEST_F(Boarding, WhoeverLeavesTheFloorForgetsTheirTarget) {
  const Ref<EnemyBehaviour> unarmed = NewObject("Unarmed")->Add<EnemyBehaviour>();
  unarmed->TryGetDamaged(1, hero);
  EXPECT_TRUE(unarmed->currentTarget.IsTargetValid()) << "it turns on whoever hits it";
  hero->Health().SetCurrentHealth(0);
  EXPECT_FALSE(unarmed->currentTarget.IsTargetValid()) << "nobody strikes a hero who is down";
  unarmed->SetActive(false);
  EXPECT_FALSE(unarmed->GetTarget());
}

TEST_F(Boarding, ABoarderThatWasAShotLeavesItsScrapOnce) {
  for (const auto& spawner : SceneManager::FindAll<ProjectileCrafter>()) spawner->SetActive(false);
  Play(2);
  const auto scraps = [] { return SceneManager::FindAll<ProjectileScrapController>().Count(); };
  const int before = scraps();
  for (int life = 0; life < 2; ++life) {
    const Ref<EnemyBehaviour> mite = Board("Mite");
    if (life == 0)
      mite->SetEnemyItem(Make<ItemResourceInstanceData>(LoadData<ItemResourceData>("Projectiles/EmberShell")));
    mite->TryGetDamaged(1000);
    Play(2);
    EXPECT_EQ(scraps(), before + 1) << life;
  }
}

TEST_F(Boarding, ABoarderDoesNotCatchOnTheCornersOfAMachine) {
  const Ref<EnemyBehaviour> mite = Board("Mite");
  mite->SetEnabled(false);
  const Vector3 machine = SceneManager::FindByName("Recycler")->Position(), goal = machine + Vector3(-3, 0, 1.9f);
  mite->agent->Warp(machine + Vector3(3, 0, 1.9f));
  const auto isThere = [&] {
    mite->agent->SetDestination(goal);  // again and again, since it also has plans of its own
    return Distance(mite->Position(), goal) < 0.5f;
  };
  EXPECT_TRUE(PlayUntil(isThere, 4));
}

TEST_F(Boarding, ABoarderRestsAfterABlowWhomeverItNotices) {
  const Ref<EnemyBehaviour> mite = Board("Mite");
  ASSERT_TRUE(PlayUntil([&] { return mite->attacks->IsBetweenAttacks(); }, 10));
  for (int i = 0; i < 2; ++i) mite->senses->NoticeCharacter(hero);
  EXPECT_FALSE(mite->IsInState("Chasing"));
}

TEST_F(Boarding, OneTicketAtATime) {
  EXPECT_TRUE(EnemyBehaviourManager::RequestAttackTicket());
  EXPECT_FALSE(EnemyBehaviourManager::RequestAttackTicket());
  Play(0.25f);
  EXPECT_TRUE(EnemyBehaviourManager::RequestAttackTicket());
}

TEST_F(Boarding, AHealthBarShowsFromTheFirstHitUntilDeath) {
  const Ref<EnemyBehaviour> enemy = Board("Mite");
  const Ref<UIEnemyHealthView> bar = enemy->UIEnemyHealthView_;
  Play(0.1f);
  EXPECT_FALSE(bar->IsActiveAndEnabled());
  enemy->TryGetDamaged(enemy->health->GetMaxHealth() / 2);
  Play(0.1f);
  EXPECT_TRUE(bar->IsActiveAndEnabled());
  EXPECT_EQ(bar->Fill_()->FillAmount(), 0.5f);
  const float width = bar->Find<Rectangle>()->LocalRect().width;
  enemy->health->SetMaxHealth(enemy->health->GetMaxHealth() * 3);
  enemy->TryGetDamaged(1);
  Play(0.1f);
  EXPECT_GT(bar->Find<Rectangle>()->LocalRect().width, width);
  enemy->TryGetDamaged(1000);
  Play(1);
  EXPECT_FALSE(bar->IsActiveAndEnabled());
}

}  // namespace

}  // namespace gearlock
