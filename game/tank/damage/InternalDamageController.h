#pragma once
#include "game/core/Core.h"

namespace gearlock {

class FloatVariable;
class GameEvent;
class InternalDamageView;
class IntVariable;

/// Breaks the floor as the players' tank loses health, and heals the tank for each spot that is repaired.
/// Only the host of a session makes and removes spots.
class InternalDamageController : public Component {
  ENGINE_CLASS(InternalDamageController, Component)

 public:
  /// For the damage that the tank brings into the battle.
  void InitializeTile();
  /// Counts anew in the next frame. Of several calls in a frame the first counts.
  void OnTookDamage(bool triggerFirstTime);
  void SpawnDamagedTiles(int addedTileCount);
  void HealTank();
  void DespawnNetworkObjectSpawnedList();
  // A client counts the spots that the host shows it.
  void OnMirrorAppeared(Ref<InternalDamageView> view);
  void OnMirrorGone(Ref<InternalDamageView> view);
  Ref<FloatVariable> RepairTimeVariable() const { return _repairTimeVariable; }

 private:
  void OnStart() override;
  void OnDisabled() override { _activeFloorTiles.Clear(); }
  Routine Recount(int frames, bool triggerFirstTime);
  void OnRepaired(Ref<InternalDamageView> view);
  void CountRepair();

  Ref<InternalDamageView> _templateView;
  Ref<GameEvent> _onTileFirstSpawnEvent, _onTileRepairedEvent, _onTileAllRepairedEvent;
  Ref<IntVariable> _countVariable;
  Ref<FloatVariable> _repairTimeVariable;  // seconds
  // Shares of the maximum health: that may be lost without a spot, that makes one, that a repair gives back.
  Ref<FloatVariable> _thresholdVariable, _percentagePerTileVariable, _repairPercentageVariable;

  List<Ref<InternalDamageView>> _activeFloorTiles;
  Routine _coroutineWaitToCalculateDamage;
  bool _hasRepairToAnnounce = false;
};

}  // namespace gearlock
