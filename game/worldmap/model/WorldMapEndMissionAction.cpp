/*
 * Runs one scripted step on the world map and reports its end through a callback. Execute chooses
 * by action type: steps that take time pass the callback on to a timer, cutscene, animation or
 * flight, while changes to a cell are made at once and complete within the call. Cells are found
 * by adding the step's offsets to the pivot, in hex coordinates. A step that lacks what it needs
 * completes right away, so a sequence built on these callbacks can go on.
 */
#include "game/worldmap/model/WorldMapEndMissionAction.h"

#include "engine/object/Describe.h"
#include "game/core/events/GameEvent.h"
#include "game/core/util/GlobalFunction.h"
#include "game/data/registry/VariableGetter.h"
#include "game/replication/WorldMapTankBehaviorRPC.h"
#include "game/story/cutscene/CutsceneData.h"
#include "game/story/cutscene/CutscenePlayer.h"
#include "game/worldmap/buildings/FactionBuildingController.h"
#include "game/worldmap/buildings/FactionBuildingRelay.h"
#include "game/worldmap/model/WorldMapCellModel.h"
#include "game/worldmap/model/WorldMapCellVariable.h"
#include "game/worldmap/view/WorldmapAssetManager.h"

namespace gearlock {

using ActionType = WorldmapEndMissionActionType;

DESCRIBE(WorldMapEndMissionAction) {
  FIELDS(_actionType, _spawnedPrefab, _patternName, _tankName, _itemName, _offsetPosition, _targetPosition,
         _beforeAnimationCutscene, _eventRaised, _isUsingDelay, _timeDuration, _oneTimeBuildingAimation,
         _stateBuildingAnimation, _isSkipWaitTime);
  description.Names("cutscene", "_beforeAnimationCutscene", _beforeAnimationCutscene);
}

// Meant to run ahead of Execute: PlayCutscene asks for preloaded data and skips the scene if it
// gets none.
void WorldMapEndMissionAction::PreloadAllAssets() {
  if (_actionType == ActionType::spawnItem || _actionType == ActionType::passItem)
    WorldmapAssetManager::PreloadedPassItemPrefab();
  if (_actionType == ActionType::spawnPrefab) WorldmapAssetManager::PreloadDecorationPrefab(_spawnedPrefab);
  if (_actionType == ActionType::playCutscene && !_beforeAnimationCutscene.empty())
    CutscenePlayer::PreloadCutsceneData(_beforeAnimationCutscene);
}

void WorldMapEndMissionAction::Execute(Vector2Int pivotPosition, Callback<void()> onComplete) {
  switch (_actionType) {
    case ActionType::waitTime:
      GlobalFunction::StartCoroutineWaitASecond(onComplete, _timeDuration);
      return;
    case ActionType::raiseSignal:
      return RaiseSignal(onComplete);
    case ActionType::playCutscene:
      return PlayCutscene(onComplete);
    case ActionType::prefabAnimation:
      return AnimateBuildings(onComplete);
    case ActionType::passItem:
      return PassItem(pivotPosition, onComplete);
    case ActionType::none:
      return onComplete();
    // Takes the types that change a cell. A type newly added to the enum also lands here and
    // completes without doing anything until ChangeCell knows it.
    default:
      ChangeCell(pivotPosition);
      onComplete();
  }
}

void WorldMapEndMissionAction::ChangeCell(Vector2Int pivot) const {
  WorldMapCellVariable& cells = *VariableGetter::GetWorldMapData();
  if (_actionType == ActionType::spawnPrefab)
    cells.SetDecorationOnRoadEndGrid(_spawnedPrefab, pivot, _offsetPosition, _stateBuildingAnimation);
  if (_actionType == ActionType::applyPattern)
    cells.SetPatternOnRoadEndGrid(_patternName, pivot, _offsetPosition, true);
  if (_actionType == ActionType::spawnTank) cells.SetTankOnRoadEndGrid(_tankName, pivot, _offsetPosition);
  if (_actionType == ActionType::spawnItem) cells.SetItemOnRoadEndGrid(_itemName, pivot, _offsetPosition);
  if (_actionType == ActionType::emptyTile) cells.SetTileEmptyOnRoadEndGrid(pivot, _offsetPosition);
}

void WorldMapEndMissionAction::RaiseSignal(Callback<void()> onComplete) const {
  RaiseIfSet(_eventRaised);
  // The delay starts after the signal and applies only if there is one; a step with no event
  // completes at once even when it asks for a delay.
  if (_eventRaised && _isUsingDelay)
    GlobalFunction::StartCoroutineWaitASecond(onComplete, _timeDuration);
  else
    onComplete();
}

void WorldMapEndMissionAction::PlayCutscene(Callback<void()> onComplete) const {
  if (_beforeAnimationCutscene.empty()) return onComplete();
  const Ref<CutsceneData> cutscene = CutscenePlayer::TryGetPreloadCutsceneData(_beforeAnimationCutscene);
  if (!cutscene) return onComplete();
  // The extra frame lets the cutscene's own callback return before the next step begins.
  CutscenePlayer::Play(cutscene, [onComplete] { GlobalFunction::StartCoroutineWaitAFrame(onComplete); });
}

void WorldMapEndMissionAction::AnimateBuildings(Callback<void()> onComplete) const {
  // A copy, because the filter below would otherwise take buildings out of the shared list of
  // active ones.
  List<Ref<FactionBuildingController>> buildings = *FactionBuildingController::ActiveBuildingControllers;
  buildings.RemoveWhere([this](const Ref<FactionBuildingController>& building) {
    const auto lacks = [&](const std::string& name) { return !name.empty() && !building->IsAnimationValid(name); };
    // The null test has to come first, as the tests after it use the building. An animation name
    // left empty rules nobody out, but a building missing either named animation is dropped.
    return !building || !building->Name().starts_with(_spawnedPrefab) || lacks(_oneTimeBuildingAimation) ||
           lacks(_stateBuildingAnimation);
  });
  const bool waits = !buildings.IsEmpty() && !_isSkipWaitTime;
  // Shared by the callbacks, which may run after this method has returned. With three buildings it
  // goes 3, 2, 1, 0, and the last to finish completes the step.
  const auto pending = std::make_shared<int>(buildings.Count());
  for (const Ref<FactionBuildingController>& building : buildings)
    building->SetBuildingAnimation(_stateBuildingAnimation, _oneTimeBuildingAimation, [=] {
      if (--*pending == 0 && waits) onComplete();
    });
  // Covers both an empty selection, where no callback would ever come, and a step that doesn't
  // wait. In the latter the callbacks still count down, but `waits` keeps them from completing it
  // twice.
  if (!waits) onComplete();
}

void WorldMapEndMissionAction::PassItem(Vector2Int pivot, Callback<void()> onComplete) const {
  const auto drawnCell = [&](Vector2Int offset) {
    const Shared<WorldMapCellModel> cell =
        VariableGetter::GetWorldMapData()->GetCellData(pivot.x + offset.x, pivot.y + offset.y, false);
    return cell ? cell->ObjectTransform : nullptr;
  };
  const Ref<SceneObject> from = drawnCell(_offsetPosition), to = drawnCell(_targetPosition);
  const auto item = from ? FactionBuildingAsItemController::NewFlyingItem(_itemName, from->Position(), from) : nullptr;
  if (!item) return onComplete();

  // Without a drawn target cell the item comes down where it started, and the step still
  // completes.
  const Vector3 start = from->Position(), end = to ? to->Position() : start;
  if (const auto relay = WorldMapTankBehaviorRPC::OnHost<FactionBuildingRelay>())
    relay->RPC_WorldMissionSpawnPassedObj(start, end, _itemName, _timeDuration);
  // An offset of (0, 0) is the pivot, which counts as the tank's cell. By default an item starts
  // at (2, 0) and lands at (0, 0), so it is handed to the tank.
  if (_offsetPosition == Vector2Int()) VariableGetter::GetPassItemFromTankEvent()->Raise();
  VariableGetter::GetPassItemEvent()->Raise();
  item->Fly(start, end, _timeDuration,
            [onComplete, waits = !_isSkipWaitTime, endsAtTank = _targetPosition == Vector2Int()] {
              if (waits) onComplete();
              if (endsAtTank) VariableGetter::GetPassItemToTankEvent()->Raise();
            });
  if (_isSkipWaitTime) onComplete();
}

}  // namespace gearlock
