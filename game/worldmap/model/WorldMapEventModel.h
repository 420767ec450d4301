#pragma once
#include "game/core/ui/BaseModel.h"
#include "game/worldmap/model/HexCoordinates.h"

namespace gearlock {

/// What waits for the tank on a cell of the world map.
/// Unfinished: events are data only; none can be played yet.
class WorldMapEventModel : public IBaseModel {
 public:
  WorldMapEventModel(int eventState, HexCoordinates coordinates, bool hasExecuted = false, bool needAnimated = false)
      : _eventState(eventState), _hasExecuted(hasExecuted), _needAnimated(needAnimated), _coordinates(coordinates) {}

  /// Its index in the event database.
  int EventState() const { return _eventState; }
  bool HasExecuted() const { return _hasExecuted; }
  bool NeedAnimated() const { return _needAnimated; }
  HexCoordinates Coordinates() const { return _coordinates; }

 private:
  int _eventState;
  bool _hasExecuted, _needAnimated;
  HexCoordinates _coordinates;
};

ENGINE_ENUM(WorldMapActionType, sectionOpening, sectionEnding);

class WorldMapActionModel : public WorldMapEventModel {
 public:
  WorldMapActionModel(int eventState, HexCoordinates coordinates, WorldMapActionType actionType, std::string eventName)
      : WorldMapEventModel(eventState, coordinates), _eventName(std::move(eventName)), _actionType(actionType) {}

  WorldMapActionType ActionType() const { return _actionType; }

 private:
  std::string _eventName;
  WorldMapActionType _actionType;
};

class WorldMapEnemyEventModel : public WorldMapEventModel {
 public:
  WorldMapEnemyEventModel(int eventState, HexCoordinates coordinates, int difficultyAddition)
      : WorldMapEventModel(eventState, coordinates), _difficultyAddition(difficultyAddition) {}

  int DifficultyAddition() const { return _difficultyAddition; }
  int RewardValueAddition() const { return _rewardValueAddition; }
  void SetRewardValueAddition(int addition) { _rewardValueAddition = addition; }

 private:
  int _difficultyAddition;
  int _rewardValueAddition = 0;
};

#define MAP_EVENT(Name, Base) \
  class Name : public Base {  \
   public:                    \
    using Base::Base;         \
  }
MAP_EVENT(WorldMapNPCEventModel, WorldMapEventModel);
MAP_EVENT(WorldMapCoinEventModel, WorldMapNPCEventModel);
MAP_EVENT(WorldMapMechanicEventModel, WorldMapNPCEventModel);
MAP_EVENT(WorldMapGetMissionItemModel, WorldMapEventModel);
MAP_EVENT(WorldMapHiddenTriggerModel, WorldMapEventModel);
MAP_EVENT(WorldMapQueryTriggerModel, WorldMapEventModel);
MAP_EVENT(WorldMapRelicTriggerModel, WorldMapQueryTriggerModel);
#undef MAP_EVENT

}  // namespace gearlock
