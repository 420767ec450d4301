/*
 * Runs the scripted steps of a mission place or of a battle encounter on the world map. Both
 * structs hand one of their lists to Start, which launches RunInOrder as a routine on the global
 * game object, so the phase methods needn't wait for the steps to end. Preloading walks the same
 * lists without executing them.
 */
#include "game/data/definitions/MissionItem.h"

#include "game/core/util/Completion.h"
#include "game/core/util/GlobalFunction.h"
#include "game/worldmap/model/WorldMapEndMissionAction.h"

namespace gearlock {

namespace {

// Takes the list by value: the coroutine keeps its own copy across suspensions, so the steps stay
// alive even if the mission that owned them goes away meanwhile.
Routine RunInOrder(WorldMapActions actions, Vector2Int pivot, Callback<void()> onComplete) {
  for (const Shared<WorldMapEndMissionAction>& action : actions) {
    // Each step gets a fresh completion and must report to it. A step that never reports holds
    // back all later ones and onComplete.
    Completion done;
    action->Execute(pivot, done.Report());
    co_await done;
  }
  onComplete();
}

void Start(const WorldMapActions& actions, Vector2Int pivot, Callback<void()> onComplete = nullptr) {
  GlobalFunction::GetGlobalGameobject()->StartRoutine(RunInOrder(actions, pivot, std::move(onComplete)));
}

void Preload(const WorldMapActions& actions) {
  for (const Shared<WorldMapEndMissionAction>& action : actions) action->PreloadAllAssets();
}

}  // namespace

void MissionItem::EnterSetupPhase(Vector2Int pivotPosition, int) const { Start(_setupActions, pivotPosition); }

void MissionItem::EnterArrivePhase(Vector2Int pivotPosition, Callback<void()> onComplete, int) const {
  Start(_endMissionActions, pivotPosition, onComplete);
}

void MissionItem::PreloadMissionItemAssets() const {
  Preload(_setupActions);
  Preload(_endMissionActions);
}

void WorldmapEnemyEncounterAction::OnWorldmapSetupExecuted(Vector2Int pivotPosition) const {
  Start(_setupActions, pivotPosition);
}

void WorldmapEnemyEncounterAction::OnPreBattleExecuted(Vector2Int pivotPosition, Callback<void()> onComplete) const {
  Start(_preBattleActions, pivotPosition, onComplete);
}

void WorldmapEnemyEncounterAction::OnAfterBattleExecuted(Vector2Int pivotPosition, Callback<void()> onComplete) const {
  Start(_afterBattleActions, pivotPosition, onComplete);
}

void WorldmapEnemyEncounterAction::PreloadMissionActionAssets() const {
  Preload(_setupActions);
  Preload(_preBattleActions);
  Preload(_afterBattleActions);
}

}  // namespace gearlock
