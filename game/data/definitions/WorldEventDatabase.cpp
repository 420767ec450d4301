/*
 * Turns the event names that a map cell carries into event models. InstantiateEventModel() picks
 * one name and hands it to MakeModel() of the shared database, which compares it with the
 * configured names to choose the class. The model gets the name's position in _allEvents as its
 * index, so the order of that list matters to whoever turns an index back into a name.
 */
#include "game/data/definitions/WorldEventDatabase.h"

#include "game/core/util/RandomItem.h"
#include "game/data/registry/VariableGetter.h"
#include "game/worldmap/model/WorldMapCellModel.h"
#include "game/worldmap/model/WorldMapEventModel.h"

namespace gearlock {

DESCRIBE(WorldEventDatabase) {
  FIELDS(_allEvents, _enemyEventName, _enemyHardEventName, _mechanicEventName, _npcEventName, _relicModifierName,
         _badModifierName, _coinName, _actionSectionStartName, _actionMidIntersectionName, _getMissionItemName,
         _randomName);
}

Ref<WorldEventDatabase> WorldEventDatabase::Get() { return VariableGetter::GetWorldEventDatabase(); }

// Both bounds are checked because GetEventIndex() gives -1 for an unknown name. With 3 events,
// only 0 to 2 lead to a name.
std::string WorldEventDatabase::GetEventName(int eventIndex) const {
  return eventIndex >= 0 && eventIndex < _allEvents.Count() ? _allEvents[eventIndex] : "";
}

Shared<WorldMapEventModel> WorldEventDatabase::InstantiateEventModel(const CellEventDetail& eventDetail,
                                                                     HexCoordinates coordinate) {
  const List<std::string>& names = eventDetail.EventProbalityNames;
  if (names.IsEmpty()) return nullptr;
  return Get()->MakeModel(RandomItem(names), eventDetail, coordinate);
}

Shared<WorldMapEventModel> WorldEventDatabase::MakeModel(const std::string& name, const CellEventDetail& detail,
                                                         HexCoordinates cell) const {
  const int index = GetEventIndex(name);
  if (name == _mechanicEventName) return Make<WorldMapMechanicEventModel>(index, cell);
  if (name == _npcEventName) return Make<WorldMapNPCEventModel>(index, cell);
  // Both enemy names make the same class and differ here only in their index; the additions to
  // difficulty and reward come from the cell.
  if (name == _enemyEventName || name == _enemyHardEventName) {
    const auto enemy = Make<WorldMapEnemyEventModel>(index, cell, detail.EventDifficultyAddition);
    enemy->SetRewardValueAddition(detail.EventRewardValueAddition);
    return enemy;
  }
  // Takes the index of the NPC event, not its own: if NPC is at 1 and the random name at 2, the
  // model gets 1.
  if (name == _randomName) return Make<WorldMapNPCEventModel>(GetEventIndex(_npcEventName), cell);
  if (name == _relicModifierName) return Make<WorldMapRelicTriggerModel>(index, cell);
  if (name == _badModifierName) return Make<WorldMapHiddenTriggerModel>(index, cell);
  if (name == _getMissionItemName) return Make<WorldMapGetMissionItemModel>(index, cell);
  if (name == _actionSectionStartName)
    return Make<WorldMapActionModel>(index, cell, WorldMapActionType::sectionOpening);
  if (name == _actionMidIntersectionName)
    return Make<WorldMapActionModel>(index, cell, WorldMapActionType::sectionEnding);
  if (name == _coinName) return Make<WorldMapCoinEventModel>(index, cell);
  // Names that match none of the above end here, also one that is missing from _allEvents, whose
  // index is -1.
  return Make<WorldMapQueryTriggerModel>(index, cell);
}

}  // namespace gearlock
