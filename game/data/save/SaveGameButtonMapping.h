#pragma once
#include "game/core/Core.h"

namespace gearlock {

struct ButtonMappingData {
  std::string MappingID;  // the action's name
  int ElementIdentifierID = 0;
  int KeyboardIndex = 0;  // a key code
  bool operator==(const ButtonMappingData&) const = default;
  ENGINE_STRUCT(ButtonMappingData, MappingID, ElementIdentifierID, KeyboardIndex)
};

/// The keys that the player has bound; empty until the first change.
class SaveGameButtonMapping : public DataAsset {
  ENGINE_CLASS(SaveGameButtonMapping, DataAsset)

 public:
  List<ButtonMappingData> Values;
  Chain<void()> OnUpdate;

  /// The bindings in force at the first call.
  const List<ButtonMappingData>& DefaultMappings();
  void ApplyChanges(const List<ButtonMappingData>& mappings);

 private:
  List<ButtonMappingData> _defaultMappings;
};

}  // namespace gearlock
