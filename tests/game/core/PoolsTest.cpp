#include "game/core/pool/GlobalPool.h"
#include "game/data/registry/VariableGetter.h"
#include "game/enemy/EnemyBehaviour.h"
#include "game/enemy/spawn/MonsterPool.h"
#include "game/modifier/ModifierData.h"
#include "game/modifier/VariableModifiers.h"
#include "tests/support/TestGame.h"

namespace gearlock {
namespace {

struct GlobalPoolTest : testing::Test {
  GlobalPoolTest() {
    AssetStore::Current().AddTemplate("Things/Nut", R"({ "name": "Nut" })");
    AssetStore::Current().AddTemplate("Things/Puff",
                                      R"({ "name": "Puff", "components": { "ParticleSystem": { "duration": 0.2 } } })");
    game.Load(
        R"([ { "name": "Pool", "components": { "GlobalPool": { "_poolParent": "Free" } }, "children": [ { "name": "Free" } ] } ])");
    game.Step();
  }
  Ref<SceneObject> Fetch(const char* name, int count = 2) { return GlobalPool::Instance->Fetch(name, "Things", count); }
  int FreeCount() { return game.Get<SceneObject>("Free").ChildCount(); }

  TestGame game;
};

TEST_F(GlobalPoolTest, GrowsOnlyWhenItHasRunDry) {
  EXPECT_FALSE(Fetch("Unknown"));
  EXPECT_FALSE(Fetch("Nut", 0));
  List<int> free;
  for (int i = 0; i < 4; ++i) {
    EXPECT_TRUE(Fetch("Nut", 3)->IsActiveInHierarchy());
    free.Add(FreeCount());
  }
  EXPECT_EQ(free, List<int>({2, 1, 0, 2}));
}

TEST_F(GlobalPoolTest, ACopyReturnedTwiceIsHandedOutOnce) {
  const auto nut = Fetch("Nut", 1), stranger = NewObject("Stranger");
  nut->SetParent(stranger);
  for (const auto& object : {nut, nut, stranger}) GlobalPool::Instance->ReturnToPool(object);
  EXPECT_FALSE(nut->IsActiveSelf());
  EXPECT_TRUE(stranger->IsActiveSelf());
  EXPECT_EQ(Fetch("Nut"), nut);
  EXPECT_NE(Fetch("Nut"), nut);
}

TEST_F(GlobalPoolTest, AnEffectComesBackByItself) {
  const auto puff = Fetch("Puff", 1);
  game.StepSeconds(1.5f);
  EXPECT_EQ(Fetch("Puff", 1), puff);
}

TEST_F(GlobalPoolTest, AnEffectWithAnOwnerOfItsOwnOnlyHides) {
  game.Load(
      R"([ { "name": "Spark", "components": { "ParticleSystem": { "duration": 0.2 }, "ParticlePoolObject": {} } } ])");
  game.Step();
  EXPECT_TRUE(game.Get<SceneObject>("Spark").IsActiveSelf());
  game.StepSeconds(1.5f);
  EXPECT_FALSE(game.Get<SceneObject>("Spark").IsActiveSelf());
}

TEST_F(GlobalPoolTest, FreeCopiesOutliveTheSceneAndUsedOnesDoNot) {
  const auto used = Fetch("Nut");
  AssetStore::Current().AddScene("Next", R"({ "objects": [] })");
  SceneManager::Load("Next");
  game.Step();
  EXPECT_FALSE(used);
  EXPECT_EQ(Fetch("Nut")->Parent()->Name(), "Active Pool");
  EXPECT_EQ(FreeCount(), 0);
}

TEST(MonsterPoolTest, EnemiesComeBackWhenTheyDieOrAreCalled) {
  TestGame game(WithContent());
  AssetStore::Current().AddData("", R"({ "GlobalConstant": { "class": "GlobalConstant", "enemyPoolSize": 2 } })");
  AssetStore::Current().AddTemplate("Enemy/Imp", R"({ "tag": "Enemy", "components": { "EnemyBehaviour": {} } })");
  game.Load(R"([ { "name": "Free" }, { "name": "Aboard" },
    { "components": { "MonsterPool": { "_poolParent": "/Free", "_activeParent": "/Aboard" } } } ])");
  game.Step();
  MonsterPool& pool = **MonsterPool::Instance;
  const auto counts = [&] {
    return Vector2Int(game.Get<SceneObject>("Free").ChildCount(), game.Get<SceneObject>("Aboard").ChildCount());
  };
  EXPECT_FALSE(pool.FetchPooledMonster("Unknown"));

  const auto first = pool.FetchPooledMonster("Imp");
  first->OnDie(first);
  EXPECT_FALSE(first->IsActiveAndEnabled());
  EXPECT_EQ(pool.FetchPooledMonster("Imp"), first);
  EXPECT_EQ(first->OnDie.Count(), 1);

  Destroy(&first->GetObject());
  game.Step();  // the others of a new pool come one a frame
  for (int i = 0; i < 2; ++i) pool.FetchPooledMonster("Imp");
  game.Step();
  EXPECT_EQ(counts(), Vector2Int(1, 2));
  pool.ReturnAllToPool();
  EXPECT_EQ(counts(), Vector2Int(3, 0));
  pool.DestroyPool(true);
  EXPECT_EQ(counts(), Vector2Int(0, 0));
  for (int i = 0; i < 2; ++i) pool.FetchPooledMonster("Imp");
  game.Step(3);
  EXPECT_EQ(counts(), Vector2Int(0, 2));
}

TEST(MonsterPoolTest, EachEnemyThatAnOwnedProjectileOrAModifierBringsIsPreparedOnce) {
  TestGame game;
  AssetStore::Current().AddData("", R"({ "GlobalConstant": { "class": "GlobalConstant", "enemyPoolSize": 2 },
    "Egg": { "class": "ItemResourceData", "SpawnedEnemyName": "Imp" }, "Stone": "ItemResourceData",
    "Owned": { "class": "ItemResDataBankVar", "_value": ["Egg", "Stone", "Egg"] } })");
  AssetStore::Current().AddData("Game/Variable/Modifiers", R"({ "Variable_Modifiers_Enemy_Active": "VariableModifiers",
    "Swarm": { "class": "ModifierData", "BattleStartEffects": [{ "class": "ModifierEffectSpawnMonster", "spawnedEnemy": "Gnat" }] } })");
  VariableGetter::GetEnemyActiveModifier()->Add(AssetStore::Load<ModifierData>("Game/Variable/Modifiers/Swarm"));
  for (const char* name : {"Enemy/Imp", "Enemy/Gnat"})
    AssetStore::Current().AddTemplate(name, R"({ "components": { "EnemyBehaviour": {} } })");
  game.Load(R"([ { "name": "Free" },
    { "name": "Pool", "components": { "MonsterPool": { "_poolParent": "/Free", "_playerCurrentItemBank": "Owned" } } } ])");
  for (int i = 0; i < 2; ++i) game.Get<MonsterPool>("Pool").Pool();
  EXPECT_EQ(game.Get<SceneObject>("Free").ChildCount(), 4);
}

}  // namespace
}  // namespace gearlock
