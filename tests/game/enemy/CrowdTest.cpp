#include "game/core/events/GameEvent.h"
#include "game/data/registry/VariableGetter.h"
#include "game/enemy/EnemyBehaviour.h"
#include "game/enemy/EnemyBehaviourManager.h"
#include "game/gameplay/grid/ItemGridPositionManager.h"
#include "tests/game/stage/StagePlay.h"
#include "tests/support/ScriptedCrew.h"

namespace gearlock {
namespace {

struct Boarder {
  Ref<EnemyBehaviour> enemy;
  Vector3 from;
  float seconds = 0;  // of running without getting away from there
};

TEST(BoarderCrowd, NobodyRunsOnTheSpotAmongBeltsAndMachines) {
  TestGame game(WithContent());
  ScriptedCrew crew(game, 1);
  ForceStage("Foundry");
  SceneManager::Load("GameplayScene");
  bool hasBegun = false;
  VariableGetter::GetGameplayStartTrigger()->RegisterOnRaise([&] { hasBegun = true; });
  ASSERT_TRUE(crew.PlayUntil([&] { return hasBegun; }, 30));
  crew.SetIdle(true);

  List<Boarder> crowd;
  for (const char* kind : {"Mite", "Gremlin", "Magpie", "Hopper", "Slinger", "Mite", "Gremlin", "Ram"}) {
    Vector3 cell;
    ASSERT_TRUE(ItemGridPositionManager::GetRandomEmptyTilePosition(cell, {.allowOnGrabable = true}));
    crowd.Add({EnemyBehaviourManager::SpawnEnemyWithRandomPosition(kind, cell, false, false), cell});
  }
  float longest = 0;
  for (int frame = 0; frame < 40 * 60; ++frame) {
    TankData::GetTankHealth(true)->SetValue(40);
    crew.Step();
    for (Boarder& boarder : crowd) {
      if (!boarder.enemy) continue;
      const Vector3 now = boarder.enemy->Position();
      const bool runsOnTheSpot = boarder.enemy->GetAnimatorBool("isRunning") && Distance(now, boarder.from) < 0.3f;
      boarder.seconds = runsOnTheSpot ? boarder.seconds + 1.0f / 60 : 0;
      if (!runsOnTheSpot) boarder.from = now;
      longest = std::max(longest, boarder.seconds);
    }
  }
  EXPECT_LT(longest, 0.7f);
}

}  // namespace
}  // namespace gearlock
