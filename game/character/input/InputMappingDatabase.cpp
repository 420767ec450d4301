/*
 * Finds mapping fields by action name and gives the text or sprite that stands for them on gamepad
 * and keyboard. A field has no key of its own: it looks through the keyboard maps of its players
 * for the bindings of its actions.
 */
#include "game/character/input/InputMappingDatabase.h"

#include "engine/input/Input.h"
#include "engine/object/Describe.h"

namespace gearlock {

DESCRIBE(InputMappingDatabase) { FIELDS(_changeableMappings, _conflictDetectors); }

// Each entry holds a copy of the element beside its map, so a caller can alter the copy and hand
// it back to that map.
List<CachedKeyweaveInputData> FieldData::AllMapping() const {
  // Every range but Negative counts as Positive, so a field for one side of an axis doesn't pick
  // up the keys of the other side.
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

std::string FieldData::GetKeyweaveKey() const {
  const List<CachedKeyweaveInputData> keys = AllMapping();
  return keys.IsEmpty() ? "" : keys.First().Element.ElementIdentifierName();
}

std::string InputMappingDatabase::GetControllerSprite(const std::string& fieldName) const {
  const FieldData* field = FindField(fieldName);
  return field ? field->_controllerImageText : "";
}

std::string InputMappingDatabase::GetKeyboardKey(const std::string& fieldName, bool& isSprite,
                                                 bool isGetImageText) const {
  const FieldData* field = FindField(fieldName);
  isSprite = field && isGetImageText && !field->_keyboardImageText.empty();
  if (!field) return "";
  return isSprite ? field->_keyboardImageText : field->GetKeyweaveKey();
}

const FieldData* InputMappingDatabase::FindField(const std::string& fieldName) const {
  // The first field of that name wins. The pointer leads into the list and holds only while the
  // list stays as it is.
  const int index =
      _changeableMappings.FindIndex([&](const FieldData& field) { return field._actionName == fieldName; });
  return index < 0 ? nullptr : &_changeableMappings[index];
}

}  // namespace gearlock
