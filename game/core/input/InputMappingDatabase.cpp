#include "game/core/input/InputMappingDatabase.h"

#include "engine/input/Input.h"
#include "engine/object/Describe.h"
#include "game/data/registry/SaveGameExtension.h"
#include "game/data/save/SaveGameButtonMapping.h"

namespace gearlock {

DESCRIBE(InputMappingDatabase) { FIELDS(_changeableMappings, _conflictDetectors, _reservedKeys); }

List<CachedKeyweaveInputData> FieldData::AllMapping() const {
  const Pole pole = _axisRange == AxisRange::Negative ? Pole::Negative : Pole::Positive;
  List<CachedKeyweaveInputData> keys;
  for (const InputPlayer* player : Input::Current().Everybody()) {
    if (player->Id() >= 0 && !_targetPlayers.Contains(player->Id())) continue;
    for (ControllerMap* map : player->Maps()) {
      if (map->GetController()->Type() != ControllerType::Keyboard || !_targetCategories.Contains(map->CategoryId()))
        continue;
      for (const int action : _actionIDs) {
        const List<ElementMap> bound = map->ElementMapsWithAction(action);
        const int first = bound.FindIndex([&](const ElementMap& element) { return element.axisContribution == pole; });
        if (first >= 0) keys.Add({map, bound[first]});
      }
    }
  }
  return keys;
}

std::string FieldData::GetKeyweaveKey() const {
  const List<CachedKeyweaveInputData> keys = AllMapping();
  return keys.IsEmpty() ? "" : keys.First().Element.ElementIdentifierName();
}

std::optional<std::string> MappingConflictDetector::CheckAnyConflict(const std::string& checkingMapping,
                                                                     const KeyAssignments& keys) const {
  if (!_checkedMappingIds.Contains(checkingMapping)) return std::nullopt;
  for (const std::string& other : _checkedMappingIds)
    if (other != checkingMapping && keys.Get(other) == keys.Get(checkingMapping)) return other;
  return std::nullopt;
}

std::optional<std::string> InputMappingDatabase::FindConflict(const std::string& fieldName,
                                                              const KeyAssignments& keys) const {
  for (const MappingConflictDetector& detector : _conflictDetectors)
    if (const auto other = detector.CheckAnyConflict(fieldName, keys)) return other;
  return std::nullopt;
}

bool InputMappingDatabase::CanBind(KeyCode key) const {
  return key > KeyCode::None && !KeyName(key).empty() && !_reservedKeys.Contains(key);
}

static std::string KeyCap(const std::string& keyName) {
  const std::string& print = keyName == "Return" ? "\u21b5" : keyName;  // called Enter by some
  return fmt::format("\u00a0<mark=text padding=\"6, 6, 0, 0\"><color=night><b>{}</b></color></mark>\u00a0", print);
}

/// Of an action in menus, whose keys never change: one for each direction, in the order of the glyph.
static List<KeyCode> FixedKeysOf(int action) {
  const Input& input = Input::Current();
  const int menu = input.Setup().CategoryId("Menu");
  List<ElementMap> found;
  for (const ElementMap& element : input.Setup().DefaultMaps(*input.Keyboard(), menu)) {
    const auto isSameWay = [&](const ElementMap& other) { return other.axisContribution == element.axisContribution; };
    if (element.actionId == action && !found.Any(isSameWay)) found.Add(element);
  }
  List<KeyCode> keys;
  for (const ElementMap& element : found) keys.Add(element.keyCode);
  return keys;
}

std::string InputMappingDatabase::WithChosenKeys(std::string text) const {
  if (text.find("<sprite") == text.npos) return text;
  const List<ButtonMappingData>& defaults = SaveGameExtension::GetButtonMappingSave()->DefaultMappings();
  for (const InputSetup::Action& action : Input::Current().Setup().actions) {
    if (text.find(action.name) == text.npos) continue;
    std::string caps;
    bool isAsDrawn = true;
    const auto add = [&](const std::string& key, KeyCode drawn) {
      isAsDrawn = isAsDrawn && KeyByName(key) == drawn;  // the glyphs show a US layout
      caps += KeyCap(key);
    };
    for (const ButtonMappingData& original : defaults)
      if (const FieldData& field = *FindField(original.MappingID); field._actionIDs.Contains(action.id))
        add(field.GetKeyweaveKey(), static_cast<KeyCode>(original.KeyboardIndex));
    if (caps.empty())
      for (const KeyCode key : FixedKeysOf(action.id)) add(KeyName(key), key);
    if (isAsDrawn) continue;
    for (const std::string_view quote : {"", "\""}) {
      const std::string glyph = fmt::format("<sprite name={0}{1}{0}>", quote, action.name);
      for (size_t at = text.find(glyph); at != text.npos; at = text.find(glyph, at + caps.size()))
        text.replace(at, glyph.size(), caps);
    }
  }
  return text;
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
  const int index =
      _changeableMappings.FindIndex([&](const FieldData& field) { return field._actionName == fieldName; });
  return index < 0 ? nullptr : &_changeableMappings[index];
}

}  // namespace gearlock
