#include "game/tank/damage/InternalDamageController.h"

#include "engine/object/Describe.h"
#include "game/core/events/GameEvent.h"
#include "game/core/observable/Variables.h"
#include "game/data/definitions/TankData.h"
#include "game/data/registry/ModifierExtension.h"
#include "game/gameplay/grid/ItemGridPositionManager.h"
#include "game/replication/HealthTankNetworkController.h"
#include "game/replication/PlaceShared.h"
#include "game/session/Role.h"
#include "game/stage/hazards/DebuffHazardManager.h"
#include "game/tank/damage/InternalDamageView.h"

namespace gearlock {

DESCRIBE(InternalDamageController) {
  FIELDS(_templateView, _onTileFirstSpawnEvent, _onTileRepairedEvent, _onTileAllRepairedEvent, _countVariable,
         _repairTimeVariable, _thresholdVariable, _percentagePerTileVariable, _repairPercentageVariable);
  REQUIRED(_templateView, _countVariable, _repairTimeVariable, _thresholdVariable, _percentagePerTileVariable,
           _repairPercentageVariable);
  OPERATIONS(InitializeTile, OnTookDamage, SpawnDamagedTiles, HealTank, DespawnNetworkObjectSpawnedList);
}

void InternalDamageController::OnStart() { _countVariable->SetValue(0); }

void InternalDamageController::InitializeTile() { StartRoutine(Recount(2, false)); }

void InternalDamageController::OnTookDamage(bool triggerFirstTime) {
  if (!_coroutineWaitToCalculateDamage.IsRunning())
    _coroutineWaitToCalculateDamage = StartRoutine(Recount(1, triggerFirstTime));
}

Routine InternalDamageController::Recount(int frames, bool triggerFirstTime) {
  co_await Frames(frames);
  const auto addition =
      static_cast<float>(ModifierExtension::GetValueSum("Internal Damage Minimum Threshold Addition"));
  const int needed = InternalDamageModel::CalculateRepairTileCount(
      TankData::GetTankHealth(false)->Value(), TankData::GetTankMaxHealth(false)->Value(),
      std::max(_thresholdVariable->Value() + addition, 0.001f), _percentagePerTileVariable->Value());

  const int current = _activeFloorTiles.Count();
  if (current < needed) {
    if (Role::IsClient()) co_return;
    SpawnDamagedTiles(needed - current);
    _countVariable->SetValue(needed);
    if (current == 0 && triggerFirstTime) RaiseIfSet(_onTileFirstSpawnEvent);
  } else if (current == 0 && std::exchange(_hasRepairToAnnounce, false)) {
    RaiseIfSet(_onTileAllRepairedEvent);
  }
}

void InternalDamageController::SpawnDamagedTiles(int addedTileCount) {
  using Grid = ItemGridPositionManager;
  if (Role::IsClient()) return;
  const Grid::Cells taken = DebuffHazardManager::TroubledCells();
  for (const Vector3& place :
       Grid::GetRandomEmptyTilePosition(addedTileCount, {.allowOnGrabable = true, .exceptions = taken})) {
    const Ref<InternalDamageView> spot = PlaceShared(_templateView, &GetObject(), place);
    if (!spot) continue;
    spot->Init(Make<InternalDamageModel>(Grid::GetIntGridPositionAt(place), _repairTimeVariable));
    spot->SetupEvent({this, &Self::OnRepaired});
    _activeFloorTiles.Add(spot);
  }
}

void InternalDamageController::OnRepaired(Ref<InternalDamageView> view) {
  HealTank();
  _activeFloorTiles.Remove(view);
  CountRepair();
  Destroy(&view->GetObject());
}

void InternalDamageController::CountRepair() {
  _countVariable->SetValue(_countVariable->Value() - 1);
  _hasRepairToAnnounce = true;
  RaiseIfSet(_onTileRepairedEvent);
}

void InternalDamageController::OnMirrorAppeared(Ref<InternalDamageView> view) {
  if (_activeFloorTiles.Contains(view)) return;
  _activeFloorTiles.Add(view);
  _countVariable->SetValue(_activeFloorTiles.Count());
  if (_activeFloorTiles.Count() == 1) RaiseIfSet(_onTileFirstSpawnEvent);
}

void InternalDamageController::OnMirrorGone(Ref<InternalDamageView> view) {
  if (_activeFloorTiles.Remove(view) && !HealthTankNetworkController::IsClearingUp()) CountRepair();
}

void InternalDamageController::HealTank() {
  const Ref<IntVariable> health = TankData::GetTankHealth(false);
  const int most = TankData::GetTankMaxHealth(false)->Value();
  if (health->Value() <= 0) return;  // a wreck stays one
  const auto bonus = static_cast<float>(ModifierExtension::GetValueSum("Internal Damage Repair Bonus Percentage"));
  const int heal = RoundToInt(_repairPercentageVariable->Value() * (1 + bonus) * static_cast<float>(most));
  health->SetValue(health->Value() + std::max(0, std::min(heal, most - health->Value())));
}

void InternalDamageController::DespawnNetworkObjectSpawnedList() {
  if (!Role::IsHost()) return;
  for (const Ref<InternalDamageView>& spot : std::exchange(_activeFloorTiles, {}))
    if (spot) Destroy(&spot->GetObject());
}

}  // namespace gearlock
