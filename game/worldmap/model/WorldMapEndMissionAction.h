#pragma once
#include "game/core/Core.h"

namespace gearlock {

class GameEvent;

ENGINE_ENUM(WorldmapEndMissionActionType, none = -1, spawnPrefab, waitTime, applyPattern, raiseSignal, playCutscene,
            prefabAnimation, spawnTank, spawnItem, passItem, emptyTile);

/// One scripted step on the world map. What it names but can't find never holds up the steps after it.
class WorldMapEndMissionAction : public Record {
  ENGINE_CLASS(WorldMapEndMissionAction, Record)

 public:
  /// Completes once, perhaps within the call.
  void Execute(Vector2Int pivotPosition, Callback<void()> onComplete);
  void PreloadAllAssets();

 private:
  void ChangeCell(Vector2Int pivot) const;
  void RaiseSignal(Callback<void()> onComplete) const;
  void PlayCutscene(Callback<void()> onComplete) const;
  void AnimateBuildings(Callback<void()> onComplete) const;
  void PassItem(Vector2Int pivot, Callback<void()> onComplete) const;

  WorldmapEndMissionActionType _actionType = WorldmapEndMissionActionType::none;
  std::string _spawnedPrefab;  // a decoration; for an animation, how the buildings' names begin
  std::string _patternName, _tankName, _itemName;
  Vector2Int _offsetPosition{2, 0};  // from the pivot to the cell that is meant
  Vector2Int _targetPosition;        // from the pivot to where a passed item lands
  std::string _beforeAnimationCutscene;
  Ref<GameEvent> _eventRaised;
  bool _isUsingDelay = false;
  float _timeDuration = 0;  // seconds
  std::string _oneTimeBuildingAimation, _stateBuildingAnimation;
  bool _isSkipWaitTime = false;  // doesn't wait for the animation or flight
};

}  // namespace gearlock
