#pragma once
#include "game/core/Core.h"

namespace gearlock {

class GameEvent;

ENGINE_ENUM(WorldmapEndMissionActionType, none = -1, spawnPrefab, waitTime, applyPattern, raiseSignal, playCutscene,
            prefabAnimation, spawnTank, spawnItem, passItem, emptyTile);

/// One scripted step on the world map.
/// Unfinished: only waits and signals do something yet; the other kinds complete at once.
class WorldMapEndMissionAction : public Record {
  ENGINE_CLASS(WorldMapEndMissionAction, Record)

 public:
  /// May complete within the call.
  void Execute(Vector2Int pivotPosition, Callback<void()> onComplete);
  void PreloadAllAssets();

 private:
  WorldmapEndMissionActionType _actionType = WorldmapEndMissionActionType::none;
  std::string _beforeAnimationCutscene;
  Ref<GameEvent> _eventRaised;
  bool _isUsingDelay = false;
  float _timeDuration = 0;  // seconds
};

}  // namespace gearlock
