#pragma once
#include <optional>

#include "game/core/Core.h"
#include "game/data/definitions/DifficultySettingData.h"

namespace gearlock {

/// The difficulty that the player has chosen, or in a session's battle the host.
class DifficultySettingExtension {
 public:
  /// By their DifficultyValue.
  static const Map<int, Ref<DifficultySettingData>>& PossibleSettings();
  /// The one of value 0 when the saved value is unknown.
  static Ref<DifficultySettingData> CurrentSetting();
  /// A guest's battle goes by this one's value until it is taken back with none.
  static void FollowHost(std::optional<int> difficultyValue) { _hosts = difficultyValue; }
  /// False when no difficulty has that value.
  static bool TrySetCurrentDifficultyValue(int difficultyValue);

 private:
  static inline GameLocal<Map<int, Ref<DifficultySettingData>>> _possibleSettings;
  static inline GameLocal<std::optional<int>> _hosts;
};

}  // namespace gearlock
