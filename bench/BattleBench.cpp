// The busiest battle of four, on every stage. Run from the project's root.
#include "bench/FragmentCounter.h"
#include "bench/FrameMeter.h"
#include "game/battle/buffs/TankBuff.h"
#include "game/battle/buffs/TankBuffController.h"
#include "game/core/events/TypedEvents.h"
#include "game/data/definitions/DifficultyVariable.h"
#include "game/data/definitions/TankData.h"
#include "game/data/registry/ItemResDataBankVar.h"
#include "game/data/registry/StringsVariable.h"
#include "game/data/registry/VariableGetter.h"
#include "game/enemy/EnemyBehaviourManager.h"
#include "game/gameplay/items/ItemResourceInstanceData.h"
#include "game/stage/StageDataVariable.h"
#include "tests/support/ScriptedCrew.h"

namespace gearlock {
namespace {

constexpr int kSecond = 60;  // frames
constexpr int kRelics = 20;  // more than the longest mission hands out
constexpr const char* kStages[] = {"Workshop",    "Greenhouse", "Foundry",    "Icehouse", "Portal",
                                   "WeightLimit", "Hologram",   "Trampoline", "Recycler"};

/// As hard as the last boss can be, and the crew has a run's relics.
void Prepare(const std::string& stage, int firstRelic) {
  VariableGetter::GetDifficultyData()->ForceBattleDifficulty(5);
  TankData::GetEnemyTank()->SetTank("Avalanche");
  StageDataVariable::Get()->ChangeGameStage(stage);
  StageDataVariable::Get()->LockArena = true;
  VariableGetter::GetGameplayStartTrigger()->RegisterOnRaise([firstRelic] {
    const List<std::string>& relics = VariableGetter::GetAllRelics()->Values;
    for (int i = 0; i < kRelics; ++i)
      VariableGetter::GetAddModifierTrigger()->Raise(relics[(firstRelic + i) % relics.Count()]);
  });
}

/// Neither tank falls, boarders come up to their limit, every kind of shot flies, and one debuff follows the other.
void StirUp(int frame, const List<Ref<ItemResourceData>>& shots) {
  constexpr int health = 1'000'000;  // shots grow with their number
  for (const bool isEnemy : {false, true}) {
    if (frame == 0) TankData::GetTankMaxHealth(isEnemy)->SetValue(health);
    if (TankData::GetTankHealth(isEnemy)->Value() < health * 0.4)
      TankData::GetTankHealth(isEnemy)->SetValue(health * 45 / 100);
  }
  if (frame % 10 == 0 &&
      EnemyBehaviourManager::ManagedEnemies().Count() < EnemyBehaviourManager::DEFAULT_ENEMY_LIMIT_COUNT)
    EnemyBehaviourManager::SpawnEnemyWithRandomPosition(
        std::array{"Mite", "Boar", "Spider", "Slinger", "Hopper"}[frame / 10 % 5],
        EnemyBehaviourManager::kBoardingPoint);
  if (frame % 30 == 5)
    VariableGetter::GetEventAllyShoot()->Raise(Make<ItemResourceInstanceData>(shots[frame / 30 % shots.Count()]));
  if (frame % (5 * kSecond) != 0) return;
  const std::string debuff = std::array{"Freeze", "Burn", "Corrosive", "Ink"}[frame / (5 * kSecond) % 4];
  for (const auto& side : SceneManager::FindAll<TankBuffController>())
    if (side->IsAlly()) side->TryAddBuff(LoadData<TankBuff>("Buffs/" + debuff));
}

/// StirUp stands for what the game does within a frame, so it is part of one.
Routine KeepStirring() {
  const auto shots = AssetStore::LoadFolder<ItemResourceData>(DataPath("Projectiles"));
  for (int frame = 0;; ++frame) {
    co_await NextFrame();
    StirUp(frame, shots);
  }
}

void Begin(ScriptedCrew& crew) {
  bool hasBegun = false;
  VariableGetter::GetGameplayStartTrigger()->RegisterOnRaise([&] { hasBegun = true; });
  SceneManager::Load("GameplayScene");
  if (!crew.PlayUntil([&] { return hasBegun; }, 30)) throw std::runtime_error("the battle did not begin");
}

FrameSeries Fight(const std::string& stage, int firstRelic) {
  TestGame game(WithContent());
  const FrameMeter meter;
  ScriptedCrew crew(game, 4);
  Prepare(stage, firstRelic);
  Begin(crew);

  const Routine stirring = game->StartRoutine(KeepStirring());
  FrameSeries frames;
  for (int frame = 0; frame < 30 * kSecond; ++frame) {
    crew.Step();
    frames.Add(meter.LastFrame());
  }
  if (stirring.IsDone() || EnemyBehaviourManager::IsFightOver() || SceneManager::ActiveName() != "GameplayScene")
    throw std::runtime_error("the battle ended early");
  return frames;
}

void FightOnEveryStage(benchmark::State& state) {
  int firstRelic = 0;
  for (auto _ : state)
    for (const char* stage : kStages) {
      const FrameSeries frames = Fight(stage, firstRelic += kRelics);
      fmt::print("{}: {}\n", stage, frames.Summary());
      frames.Report(state, "Busiest battle");
    }
}

BENCHMARK(FightOnEveryStage)->Iterations(1)->Unit(benchmark::kSecond);
const FrameBars busiest("Busiest battle");

/// Fragments for each pixel, as a mean over the battle: of one hero without relics, or of the busiest. Some frames in a
/// row are counted at a time, for what is kept from one to the next.
double CountFragments(const std::string& stage, bool isBusy) {
  TestGame game(WithContent());
  const FragmentCounter counter;
  if (!counter.Works()) return 0;
  ScriptedCrew crew(game, isBusy ? 4 : 1);
  if (isBusy) {
    Prepare(stage, 0);
  } else {
    StageDataVariable::Get()->ChangeGameStage(stage);
    StageDataVariable::Get()->LockArena = true;
  }
  Begin(crew);
  const Routine stirring = isBusy ? game->StartRoutine(KeepStirring()) : Routine();
  double sum = 0;
  constexpr int looks = 10, frames = 3;
  for (int i = 0; i < looks; ++i) {
    crew.PlayUntil([] { return false; }, 2);
    counter.Count();
    for (int frame = 0; frame < frames; ++frame) {
      crew.Step();
      sum += counter.Count();
    }
  }
  return sum / (looks * frames);
}

void CountFragmentsOnEveryStage(benchmark::State& state) {
  double quiet = 0, busy = 0;
  for (auto _ : state)
    for (const char* stage : kStages) {
      const double ofQuiet = CountFragments(stage, false), ofBusy = CountFragments(stage, true);
      fmt::print("{}: {:.2f} fragments a pixel in a quiet battle, {:.2f} in the busiest\n", stage, ofQuiet, ofBusy);
      quiet = std::max(quiet, ofQuiet);
      busy = std::max(busy, ofBusy);
    }
  if (quiet == 0) return;  // not counted
  state.counters["quiet fragments"] = quiet;
  state.counters["busy fragments"] = busy;
}

BENCHMARK(CountFragmentsOnEveryStage)->Iterations(1)->Unit(benchmark::kSecond);
const Bar quietFragments("Fragments a pixel in a quiet battle", "quiet fragments", "", 4);
const Bar busyFragments("Fragments a pixel in the busiest battle", "busy fragments", "", 5);

}  // namespace
}  // namespace gearlock
