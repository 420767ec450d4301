// What a battle has set in the game's shared assets ends with it, also when it is left in the middle.
#include "game/battle/buffs/TankBuff.h"
#include "game/battle/buffs/TankBuffController.h"
#include "game/battle/switches/HitSwitches.h"
#include "game/core/events/TypedEvents.h"
#include "game/data/definitions/TankVariable.h"
#include "game/enemy/EnemyBehaviourManager.h"
#include "tests/game/modifier/ModifierSteps.h"
#include "tests/support/ScriptedCrew.h"

namespace gearlock {
namespace {

// Writes out the data assets at the start of a battle and compares them with those at the start of
// a later one, so that anything a battle leaves behind shows up with its path and field.
struct LeftBattle : testing::Test, ModifierSteps {
  using Values = std::map<std::string, std::string>;

  // Serves only for writing. A reference becomes the class name of its target, or null if it is
  // empty, so two battles that hold different objects of the same class still compare equal.
  struct Names : engine::ContentContext {
    Ref<Object> Resolve(const Json&, const engine::Type&) override { return {}; }
    Json NameOf(const Ref<Object>& target) override { return target ? Json(target->GetClass().name) : Json(); }
  };

  /// Every field of every data asset.
  static Values AssetValues() {
    // What the enemy draws by chance, and what the crew has seen.
    const List<std::string_view> exceptions{"CurrentEnemyPatternWaiter", "EnemyTankIsAimUp", "Variable_State_Flags"};
    // Keyed by asset path and field name, so a failed comparison names the field.
    Values values;
    Names names;
    AssetStore& assets = AssetStore::Current();
    for (const auto& entry : assets.Index().All()) {
      const bool isException =
          exceptions.Any([&](std::string_view name) { return entry->path.find(name) != std::string::npos; });
      if (!entry->kind->IsA(DataAsset::StaticClass()) || isException) continue;
      const Ref<Object> asset = assets.LoadKind(entry->path, *entry->kind);
      for (const engine::Field& field : asset->GetClass().Fields())
        values[entry->path + " " + std::string(field.name)] = field.type->Write(field.In(asset.Get()), names).Write();
    }
    return values;
  }

  // Starts a battle against the same enemy with the same health each time, so that two snapshots
  // can differ only by what came before. It returns as soon as the start trigger has been raised.
  // Loading the scene also abandons the battle that was running.
  void Begin() {
    bool hasBegun = false;
    const Callback<void()> note = [&] { hasBegun = true; };
    VariableGetter::GetGameplayStartTrigger()->RegisterOnRaise(note);
    TankData::GetAllyTank()->SetTank(TankVariable::DefaultTank());
    TankData::GetEnemyTank()->SetTank("Avalanche");
    Health().SetValue(30);
    SceneManager::Load("GameplayScene");
    for (const std::string& id : relics) Add(id);
    ASSERT_TRUE(crew.PlayUntil([&] { return hasBegun; }, 30));
    // The callback refers to a local variable of this method, so it must not stay registered after
    // the return.
    VariableGetter::GetGameplayStartTrigger()->UnregisterOnRaise(note);
  }

  TestGame game{WithContent()};
  ScriptedCrew crew{game, 2};
  List<std::string> relics;
};

// Three battles: a plain one gives the snapshot to compare with, the second changes as much as it
// can and is left half-way, and the third must start like the first.
TEST_F(LeftBattle, LeavesNothingForTheNext) {
  // Begin loads the scene anew each time, and the modifier loader has to survive that.
  SceneManager::KeepAcrossLoads(*Copy(AssetStore::Load<SceneObject>("Modifier/Loader")));
  Begin();
  const Values first = AssetValues();

  relics = {"BulletTime", "PowerBuff", "EnhancedDefense", "ArmoredSkin"};
  Begin();
  for (const char* debuff : {"Freeze", "Burn", "Corrosive", "Ink"})
    for (const bool onAlly : {true, false})
      TankBuffController::TryAddBuff(LoadData<TankBuff>(std::string("Buffs/") + debuff), onAlly);
  for (const char* boarder : {"Mite", "Slinger"})
    EnemyBehaviourManager::SpawnEnemyWithRandomPosition(boarder, EnemyBehaviourManager::kBoardingPoint);
  TankData::GetTankArmor(true)->SetValue(12);
  crew.PlayUntil([] { return false; }, 6);
  const List<Ref<HitSwitchController>> machines = SceneManager::FindAll<HitSwitchController>();
  // Each relic must have brought its own machine; otherwise the hits below would leave some effect
  // untried.
  EXPECT_EQ(machines.Count(), relics.Count());
  for (const auto& machine : machines) machine->OnGetHit();
  // Half a second only, so the third battle begins while the machines' effects have just set in.
  crew.PlayUntil([] { return false; }, 0.5f);

  // Both are needed: the list would make Begin add the relics again, and the event clears those
  // already active.
  relics.Clear();
  VariableGetter::GetEventTrigger("Trigger_GameplayEvent_ClearModifier")->Raise();
  Begin();
  // Looking a value up with at() throws if the first battle had no such field, so an added one
  // does not pass unnoticed.
  for (const auto& [name, value] : AssetValues()) EXPECT_EQ(value, first.at(name)) << name;
  EXPECT_FALSE(SceneManager::FindByName("Prefab_VFX_ShieldBreak(Clone)")) << "the next enemy has lost its armour";
}

}  // namespace
}  // namespace gearlock
