#include "game/character/input/InputMappingDatabase.h"

#include "engine/input/Input.h"
#include "engine/object/Describe.h"

namespace gearlock {

DESCRIBE(InputMappingDatabase) { FIELDS(_changeableMappings, _conflictDetectors); }

List<CachedKeyweaveInputData> FieldData::AllMapping() const {
  const Pole pole = _axisRange == AxisRange::Negative ? Pole::Negative : Pole::Positive;
  List<CachedKeyweaveInputData> keys;
  for (const int id : _targetPlayers) {
    const InputPlayer* player = Input::Current().GetPlayer(id);
    if (!player) continue;
    for (ControllerMap* map : player->Maps()) {
      if (map->GetController()->Type() != ControllerType::Keyboard || !_targetCategories.Contains(map->CategoryId()))
        continue;
      for (const int action : _actionIDs)
        for (const ElementMap& element : map->ElementMapsWithAction(action))
          if (element.axisContribution == pole) keys.Add({map, element});
    }
  }
  return keys;
}

}  // namespace gearlock
