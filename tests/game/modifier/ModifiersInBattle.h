/*
 * Sets up a real battle for tests of modifiers and measures what happens in it. Start loads the
 * scene with the wanted modifiers, steps frames until the start trigger is raised and then calms
 * the battle; Board, Punch and PassThrough look for things in that scene and so come after it.
 * Bonus and Harm compare two numbers and give the difference, not the total. All of it works on
 * the game's shared state, so one step sees what the step before has left.
 */
#pragma once
#include "game/battle/flight/TankProjectileMidAirView.h"
#include "game/data/registry/EnemySet.h"
#include "game/data/registry/FactionExtension.h"
#include "game/data/registry/GlobalConstant.h"
#include "game/data/registry/TankBattleVariable.h"
#include "game/enemy/EnemyBehaviour.h"
#include "game/enemy/EnemyBehaviourManager.h"
#include "game/gameplay/damage/DamageableComponent.h"
#include "game/gameplay/grab/GrabableComponent.h"
#include "game/gameplay/items/ItemResourceView.h"
#include "game/tank/belts/PipeAssembler.h"
#include "game/tank/scrap/ProjectileCrafter.h"
#include "game/tank/scrap/ProjectileScrapController.h"
#include "tests/game/modifier/ModifierSteps.h"

namespace gearlock {

using Ids = List<std::string>;

inline List<Ref<ModifierData>> Shipped() {
  return AssetStore::LoadFolder<ModifierData>("Game/Variable/Modifiers/Type");
}

struct FloorSteps : ModifierSteps {
  /// A battle in which nothing happens by itself, once it has started.
  static void LoadQuietBattle(const Ids& ids) {
    TankData::GetAllyTank()->SetTank(TankVariable::DefaultTank());
    TankData::GetEnemyTank()->SetTank("Empty Enemy");
    // Health of 30 out of 50 leaves room to see both healing and harm.
    MaxHealth().SetValue(50);
    Health().SetValue(30);
    SceneManager::Load("GameplayScene");
    Copy(AssetStore::Load<SceneObject>("Modifier/Loader"));
    // Both controllers outlive the next scene load, so modifiers are still held when a test loads
    // the battle again.
    for (const auto& controller : {Ally(), Enemy()}) SceneManager::KeepAcrossLoads(controller->GetObject());
    for (const std::string& id : ids) Add(id);
  }
  static void Calm() {
    EnemyBehaviourManager::ReduceBuffer(1e6f);
    for (const auto& spawner : SceneManager::FindAll<ProjectileCrafter>()) spawner->SetActive(false);
    // Set only after the start, so tests can count the enemy's losses from 100.
    TankData::GetTankMaxHealth(true)->SetValue(100);
    EnemyHealth().SetValue(100);
  }
  static Ref<GrabableComponent> NewScrap(int type = 0) {
    return ProjectileScrapController::Spawn(ProjectileScrapController::GetScrapPrefab(), {13.5f, 0, 1.5f}, type)
        ->compGrabable();
  }
  // Copies carry "(Clone)" after the prefab's name. The result is empty when there is no such
  // object, which tests use to check for absence.
  static Ref<SceneObject> Machine(const std::string& name) { return SceneManager::FindByName(name + "(Clone)"); }
  static void Punch(const std::string& name) { Machine(name)->Find<DamageableComponent>()->TryGetDamaged(1); }
  static void Feed(const std::string& name, int type = 0) { NewScrap(type)->TossToPosition(Machine(name)->Position()); }
  static int InFlight() {
    const auto& shots = VariableGetter::GetOnAirProjectiles()->projectiles();
    // The list may still hold shots that are dead, so its plain count would be too high.
    return static_cast<int>(std::ranges::count_if(shots, [](const auto& shot) { return !shot->IsDead(); }));
  }
  static float BeltSpeed() { return VariableGetter::GetCurrentConveyorBeltSpeed()->Value(); }
};

struct ModifiersInBattle : testing::Test, FloorSteps {
  void Start(const Ids& ids = {}, const std::string& power = "") {
    bool hasStarted = false;
    const Callback<void()> note = [&] { hasStarted = true; };
    // The callback refers to a local variable, so it has to be unregistered before Start returns.
    VariableGetter::GetGameplayStartTrigger()->RegisterOnRaise(note);
    LoadQuietBattle(ids);
    if (!power.empty()) FactionExtension::GetAddModifierTrigger()->Raise(power);
    for (int frame = 0; frame < 900 && !hasStarted; ++frame) game.Step();
    VariableGetter::GetGameplayStartTrigger()->UnregisterOnRaise(note);
    // A failed ASSERT leaves only this method: Calm is skipped, but the calling test goes on.
    ASSERT_TRUE(hasStarted);
    Calm();
  }
  /// Wipes the shots in flight first.
  int Bonus(const std::string& kind) {
    Raise("MedusaPower");
    game.Step(3);
    // The kind's data keeps its plain damage, so the difference is what modifiers added. Each call
    // fires a real shot, which counts for modifiers that count shots.
    return Fire(kind)->Damage - Kind(kind)->Damage();
  }
  /// What a hit of 4 takes.
  int Harm(bool onEnemy) {
    const Ref<IntVariable> health = TankData::GetTankHealth(onEnemy);
    const int before = health->Value();
    const Shot shot = NewShot("Trash");
    shot->Damage = 4;
    (onEnemy ? VariableGetter::GetEventTankEnemyGetShot() : VariableGetter::GetEventTankAllyGetShot())->Raise(shot);
    game.Step(3);
    return before - health->Value();
  }
  Ref<EnemyBehaviour> Board() {
    const auto mite =
        EnemyBehaviourManager::SpawnEnemyWithRandomPosition("Mite", EnemyBehaviourManager::kBoardingPoint);
    // Boarding takes time, so this waits up to 600 frames for the mite to join the active set. It
    // is returned even if it has not.
    for (int frame = 0; frame < 600 && !GlobalConstant::instance()->activeEnemySet->items.Contains(mite); ++frame)
      game.Step();
    game.Step(2);
    return mite;
  }
  /// The kinds on a device's belt after one projectile has passed its middle.
  std::string PassThrough(const std::string& name, bool isUpgraded = false) {
    const Ref<PipeAssembler> belt = Machine(name)->Find<PipeAssembler>();
    std::string kinds;
    const auto item = ItemResourceView::FetchPooledResourceItem(Kind("IceSpike"));
    if (isUpgraded) item->Upgrade();
    // The item is placed at 0.4 of the way and the belt runs for 0.2 / speed seconds, so it ends
    // near 0.6, just past the middle. At speed 2 that is 0.1 seconds.
    item->SetPosition(belt->GetItemTargetPosition(belt->CompConnectible()->connectibleState.InwardDirection(),
                                                  belt->CompConnectible()->connectibleState.OutwardDirection(), 0.4f));
    item->AssignItemToHandler(belt);
    game.StepSeconds(0.2f / BeltSpeed());
    // This gathers every item view found in the scene, not just those on this belt, and consumes
    // them so that the next call starts empty.
    for (const auto& each : SceneManager::FindAll<ItemResourceView>()) {
      kinds += each->GetData()->currentData->GetID();
      each->Consume();
    }
    return kinds;
  }

  // Each test gets a new fixture and so a new game, but several calls of Start within one test
  // share it.
  TestGame game{WithContent()};
};

}  // namespace gearlock
