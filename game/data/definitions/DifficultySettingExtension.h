#pragma once
#include "game/core/Core.h"
#include "game/data/definitions/DifficultySettingData.h"

namespace gearlock {

/// The difficulty that the player has chosen.
class DifficultySettingExtension {
 public:
  /// By their DifficultyValue.
  static const Map<int, Ref<DifficultySettingData>>& PossibleSettings();
  /// The one of value 0 when the saved value is unknown.
  static Ref<DifficultySettingData> CurrentSetting();
  /// False when no difficulty has that value.
  static bool TrySetCurrentDifficultyValue(int difficultyValue);

 private:
  static inline GameLocal<Map<int, Ref<DifficultySettingData>>> _possibleSettings;
};

}  // namespace gearlock
