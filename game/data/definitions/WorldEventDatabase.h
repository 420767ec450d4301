#pragma once
#include "game/core/Core.h"

namespace gearlock {

class WorldMapEventModel;
struct CellEventDetail;
struct HexCoordinates;

/// The kinds of events on the world map, by name and by index.
class WorldEventDatabase : public DataAsset {
  ENGINE_CLASS(WorldEventDatabase, DataAsset)

 public:
  static Ref<WorldEventDatabase> Get();
  /// One of the events that the cell names, by chance; none when it names none.
  static Shared<WorldMapEventModel> InstantiateEventModel(const CellEventDetail& eventDetail,
                                                          HexCoordinates coordinate);

  const List<std::string>& AllEvents() const { return _allEvents; }
  /// -1 for an unknown name.
  int GetEventIndex(const std::string& eventType) const { return _allEvents.IndexOf(eventType); }
  /// Empty for an unknown index.
  std::string GetEventName(int eventIndex) const;

  const std::string& EnemyEventName() const { return _enemyEventName; }
  const std::string& EnemyHardEventName() const { return _enemyHardEventName; }
  const std::string& MechanicEventName() const { return _mechanicEventName; }
  const std::string& NPCEventName() const { return _npcEventName; }
  const std::string& RelicEventName() const { return _relicModifierName; }
  const std::string& BadModifierEventName() const { return _badModifierName; }
  const std::string& CoinName() const { return _coinName; }
  const std::string& ActionSectionStartName() const { return _actionSectionStartName; }
  const std::string& ActionMidIntersectionName() const { return _actionMidIntersectionName; }
  const std::string& GetMissionItemName() const { return _getMissionItemName; }

 private:
  Shared<WorldMapEventModel> MakeModel(const std::string& name, const CellEventDetail& detail,
                                       HexCoordinates cell) const;

  List<std::string> _allEvents;
  std::string _enemyEventName, _enemyHardEventName, _mechanicEventName, _npcEventName, _relicModifierName,
      _badModifierName, _coinName, _actionSectionStartName, _actionMidIntersectionName, _getMissionItemName,
      _randomName;
};

}  // namespace gearlock
