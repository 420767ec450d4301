#pragma once
#include "engine/input/ControllerMap.h"
#include "game/core/Core.h"

namespace gearlock {

/// One key of one player that drives an action.
struct CachedKeyweaveInputData {
  ControllerMap* Map = nullptr;
  ElementMap Element;
};

/// One line of the screen on which keys are changed.
struct FieldData {
  List<int> _actionIDs;  // that share the key
  List<int> _targetCategories, _targetPlayers;
  AxisRange _axisRange = AxisRange::Full;
  std::string _actionName;  // a text id, and the id of the mapping
  std::string _category;    // a text id
  std::string _controllerImageText = "<sprite name=>";
  std::string _keyboardImageText;
  ENGINE_STRUCT(FieldData, _actionIDs, _targetCategories, _targetPlayers, _axisRange, _actionName, _category,
                _controllerImageText, _keyboardImageText)

  /// The keys that it has now: each action's first one in each map. Further ones, such as the arrows, never change.
  List<CachedKeyweaveInputData> AllMapping() const;
  /// The name of the first key that is bound to it now; empty when there is none.
  std::string GetKeyweaveKey() const;
};

/// By mapping id; KeyCode::None for a mapping that has lost its key.
using KeyAssignments = Map<std::string, KeyCode>;

/// Mappings that must not share a key.
struct MappingConflictDetector {
  List<std::string> _checkedMappingIds;
  ENGINE_STRUCT(MappingConflictDetector, _checkedMappingIds)

  /// The first other mapping of this group that has the same key.
  std::optional<std::string> CheckAnyConflict(const std::string& checkingMapping, const KeyAssignments& keys) const;
};

/// The actions that players can give other keys.
class InputMappingDatabase : public DataAsset {
  ENGINE_CLASS(InputMappingDatabase, DataAsset)

 public:
  const List<FieldData>& ChangeableMapping() const { return _changeableMappings; }
  const List<MappingConflictDetector>& ConflictDetectors() const { return _conflictDetectors; }
  const FieldData* FindField(const std::string& fieldName) const;
  /// By the first detector that knows of one.
  std::optional<std::string> FindConflict(const std::string& fieldName, const KeyAssignments& keys) const;
  /// False for a reserved key, and for a number that is no key.
  bool CanBind(KeyCode key) const;

  // For texts. Both are empty for an unknown mapping.
  std::string GetControllerSprite(const std::string& fieldName) const;
  /// The key's name, or with `isGetImageText` its picture where the mapping has one.
  std::string GetKeyboardKey(const std::string& fieldName, bool& isSprite, bool isGetImageText) const;
  /// The keyboard's glyphs show the keys as they come, on a US layout. This writes the players' own keys in their
  /// place.
  std::string WithChosenKeys(std::string text) const;

 private:
  List<FieldData> _changeableMappings;
  List<MappingConflictDetector> _conflictDetectors;
  List<KeyCode> _reservedKeys;  // have work that can't be changed
};

}  // namespace gearlock
