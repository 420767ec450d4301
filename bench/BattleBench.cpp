// The busiest battle of four, on every stage. Run from the project's root.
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

FrameSeries Fight(const std::string& stage, int firstRelic) {
  TestGame game(WithContent());
  const FrameMeter meter;
  ScriptedCrew crew(game, 4);
  Prepare(stage, firstRelic);
  bool hasBegun = false;
  VariableGetter::GetGameplayStartTrigger()->RegisterOnRaise([&] { hasBegun = true; });
  SceneManager::Load("GameplayScene");
  if (!crew.PlayUntil([&] { return hasBegun; }, 30)) throw std::runtime_error("the battle did not begin");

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
    for (const char* stage : {"Workshop", "Greenhouse", "Foundry", "Icehouse", "Portal", "WeightLimit", "Hologram",
                              "Trampoline", "Recycler"}) {
      const FrameSeries frames = Fight(stage, firstRelic += kRelics);
      fmt::print("{}: {}\n", stage, frames.Summary());
      frames.Report(state, "Busiest battle");
    }
}

BENCHMARK(FightOnEveryStage)->Iterations(1)->Unit(benchmark::kSecond);
const FrameBars busiest("Busiest battle");

}  // namespace
}  // namespace gearlock
