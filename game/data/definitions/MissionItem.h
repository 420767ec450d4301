#pragma once
#include "game/core/Core.h"

namespace gearlock {

class WorldMapEndMissionAction;

/// Steps on the world map that run one after another, around a cell.
using WorldMapActions = List<Shared<WorldMapEndMissionAction>>;

/// A scripted place of a mission: what is put up there, and what happens when the tank arrives.
struct MissionItem {
  WorldMapActions _setupActions, _endMissionActions;
  ENGINE_STRUCT(MissionItem, _setupActions, _endMissionActions)

  bool IsActionExist() const { return !_endMissionActions.IsEmpty(); }
  bool IsSetupExist() const { return !_setupActions.IsEmpty(); }
  void EnterSetupPhase(Vector2Int pivotPosition, int currentActionIndex = 0) const;
  void EnterArrivePhase(Vector2Int pivotPosition, Callback<void()> onComplete, int currentActionIndex = 0) const;
  void PreloadMissionItemAssets() const;
};

/// What happens on the world map around a battle.
struct WorldmapEnemyEncounterAction {
  WorldMapActions _setupActions, _preBattleActions, _afterBattleActions;
  ENGINE_STRUCT(WorldmapEnemyEncounterAction, _setupActions, _preBattleActions, _afterBattleActions)

  bool IsEmpty() const {
    return _setupActions.IsEmpty() && _preBattleActions.IsEmpty() && _afterBattleActions.IsEmpty();
  }
  void OnWorldmapSetupExecuted(Vector2Int pivotPosition) const;
  void OnPreBattleExecuted(Vector2Int pivotPosition, Callback<void()> onComplete) const;
  void OnAfterBattleExecuted(Vector2Int pivotPosition, Callback<void()> onComplete) const;
  void PreloadMissionActionAssets() const;
};

}  // namespace gearlock
