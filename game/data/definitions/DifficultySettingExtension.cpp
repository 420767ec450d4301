/*
 * Resolves which difficulty applies, reading the assets into a map on first use and choosing
 * between the host's value and the saved one.
 */
#include "game/data/definitions/DifficultySettingExtension.h"

#include "game/data/save/SaveGameSettingVariable.h"

namespace gearlock {

const Map<int, Ref<DifficultySettingData>>& DifficultySettingExtension::PossibleSettings() {
  // An empty map counts as not loaded, so a folder without assets is read again at each call.
  if (_possibleSettings->IsEmpty())
    for (const auto& preset : AssetStore::LoadFolder<DifficultySettingData>("DifficultySettingData"))
      _possibleSettings->Add(preset->DifficultyValue, preset);
  return *_possibleSettings;
}

Ref<DifficultySettingData> DifficultySettingExtension::CurrentSetting() {
  // The host's value wins while it is set, and the saved setting stays untouched.
  const int value = _hosts.Get().value_or(SaveGameSettingVariable::Get()->Data().DifficultyType);
  return PossibleSettings().Get(value, PossibleSettings().Get(0));
}

bool DifficultySettingExtension::TrySetCurrentDifficultyValue(int difficultyValue) {
  if (!PossibleSettings().Contains(difficultyValue)) return false;
  SaveGameSettingVariable::Get()->Data().DifficultyType = difficultyValue;
  return true;
}

}  // namespace gearlock
