/*
 * Times frames of the whole game without a window, once with a tank floor full of items and once
 * with twenty boarders. Both benchmarks add four heroes before they load the scene, then play some
 * frames untimed until the scene is busy, and time the steps that follow. The tank floor is also
 * fed and stirred while it is timed, and reports how many items it had, so that a frame can't pass
 * as cheap because the floor was empty.
 */
#include "bench/Bar.h"
#include "engine/scene/Game.h"
#include "game/core/events/TypedEvents.h"
#include "game/data/definitions/ProjectileDatabase.h"
#include "game/data/definitions/TankData.h"
#include "game/data/registry/GlobalConstant.h"
#include "game/data/registry/ItemResourceSet.h"
#include "game/data/registry/PlayerDataSet.h"
#include "game/data/registry/PlayerDataVariable.h"
#include "game/data/registry/VariableGetter.h"
#include "game/enemy/EnemyBehaviourManager.h"
#include "game/gameplay/grab/GrabableComponent.h"
#include "game/gameplay/items/ItemResourceInstanceData.h"
#include "game/tank/scrap/ProjectileCrafter.h"
#include "game/tank/scrap/ProjectileScrapController.h"

namespace gearlock {
namespace {

// Dispensing goes on up to two more, which leaves room for items that vanish before the next one
// comes.
constexpr int kItems = 100;

/// Four heroes, as much scrap as the game allows with a piece always in the air, and projectiles nose to tail on the
/// belts. Run from the project's root.
void UpdateTankFloor(benchmark::State& state) {
  Game game({.contentFolder = "content", .randomSeed = 1});
  const Game::Scope scope(&game);
  for (int id = 1; id <= 4; ++id) VariableGetter::GetActivePlayerDataSet()->Add(VariableGetter::GetPlayerData(id));
  TankData::GetEnemyTank()->SetTank("Empty Enemy");  // a real one would fall, and the belts would stop
  SceneManager::Load("GameplayScene");
  for (int frame = 0; frame < 120; ++frame) game.Step(1 / 60.0f);
  // The first two crafters take turns, so the scene needs at least two. Each piece gets 40 frames,
  // two thirds of a second, before the next.
  for (int i = 0; i < ProjectileScrapController::MAX_SCRAP_COUNT_LIMIT; ++i) {
    ProjectileCrafter::ActiveProjectileCrafter()[i % 2]->ForceSpawnScrap(-1);
    for (int frame = 0; frame < 40; ++frame) game.Step(1 / 60.0f);
  }

  // Taken once, after the last piece has spawned. Entries may go empty later, so the toss below
  // tests each before it uses it.
  const List<Ref<GrabableComponent>> loose = SceneManager::FindAll<GrabableComponent>();
  const auto dispensed =
      AssetStore::Load<GameEventItemResInstanceData>("Game/EventTrigger/Gameplay/Trigger_Gameplay_Item_Dispensed");
  const auto items = [&] { return loose.Count() + GlobalConstant::instance()->itemResActiveSet->items.Count(); };
  int frame = 0;
  // The 900 frames before the timing and the timed ones share this step and its frame number, so
  // the rhythm goes on unbroken.
  const auto step = [&] {
    // At most one item in four frames, which is 15 a second.
    if (++frame % 4 == 0 && items() < kItems + 2)
      dispensed->Raise(Make<ItemResourceInstanceData>(VariableGetter::GetProjectileDatabase()->GetDefaultProjectile()));
    // Four times a second the next piece has its turn: frame 15 takes index 1, frame 30 index 2,
    // and after the last it starts over. An entry that is no scrap is passed over.
    if (const auto& item = loose[frame / 15 % loose.Count()];
        frame % 15 == 0 && item && item->Find<ProjectileScrapController>())
      item->TossToRandomPositon(9);
    game.Step(1 / 60.0f);
  };
  while (frame < 900) step();

  double itemFrames = 0;
  for (auto _ : state) {
    step();
    itemFrames += items();
  }
  state.counters["items"] = itemFrames / state.iterations();
  // A mean of 98.5 items leaves 1.5 missing, and one of 103 leaves 0.
  state.counters["items missing"] = std::max(0.0, kItems - itemFrames / state.iterations());
}

/// Four heroes who stand still, and twenty boarders who go for them.
void UpdateBoarders(benchmark::State& state) {
  Game game({.contentFolder = "content", .randomSeed = 1});
  const Game::Scope scope(&game);
  for (int id = 1; id <= 4; ++id) VariableGetter::GetActivePlayerDataSet()->Add(VariableGetter::GetPlayerData(id));
  SceneManager::Load("GameplayScene");
  for (int frame = 0; frame < 120; ++frame) game.Step(1 / 60.0f);
  // Five kinds, four of each. They get two seconds to come aboard before the timing starts.
  for (const char* kind : {"Mite", "Boar", "Spider", "Slinger", "Hopper"})
    for (int i = 0; i < 4; ++i)
      EnemyBehaviourManager::SpawnEnemyWithRandomPosition(kind, EnemyBehaviourManager::kBoardingPoint);
  for (int frame = 0; frame < 120; ++frame) game.Step(1 / 60.0f);
  for (auto _ : state) game.Step(1 / 60.0f);
}

// The fixed count makes each repetition play the same 30 seconds of the game.
BENCHMARK(UpdateBoarders)->Iterations(1800)->Repetitions(3)->Unit(benchmark::kMillisecond);
const Bar boarders("Milliseconds for a frame with 20 boarders, without drawing", "UpdateBoarders", "", 2);

BENCHMARK(UpdateTankFloor)->Iterations(1800)->Repetitions(3)->Unit(benchmark::kMillisecond);
const Bar frame("Milliseconds for a frame of the tank floor with 100 items, without drawing", "UpdateTankFloor", "", 2);
const Bar crowd("Items fewer than 100 in that frame", "items missing", "", 0);

}  // namespace
}  // namespace gearlock
