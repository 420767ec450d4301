/*
 * Keeps the player's settings in one SettingData value and tells listeners of each change. Every
 * setter writes its fields first and notifies afterwards, so a listener that reads Data() sees the
 * new values.
 */
#include "game/data/save/SaveGameSettingVariable.h"

#include "game/data/definitions/DifficultySettingExtension.h"

namespace gearlock {

// Works on a copy and leaves the stored values alone. The limits themselves are allowed: a volume
// of 1 stays, while 1.5 becomes 0.7. NaN fails both comparisons and is replaced too. An untouched
// CurrentAspectRatio of 0 lies outside 0.9 to 1.1, but its replacement is again 0, so "not
// adjusted" survives.
SettingData SettingData::Sensible() const {
  const auto isWithin = [](float value, float least, float most) { return least <= value && value <= most; };
  const SettingData defaults;
  SettingData data = *this;
  if (!isWithin(BGM_Volume, 0, 1)) data.BGM_Volume = defaults.BGM_Volume;
  if (!isWithin(SFX_Volume, 0, 1)) data.SFX_Volume = defaults.SFX_Volume;
  if (!isWithin(CurrentAspectRatio, 0.9f, 1.1f)) data.CurrentAspectRatio = defaults.CurrentAspectRatio;
  if (!DifficultySettingExtension::PossibleSettings().Contains(DifficultyType))
    data.DifficultyType = defaults.DifficultyType;
  return data;
}

DESCRIBE(SaveGameSettingVariable) {
  FIELDS(_data);
  OPERATIONS(SetBGM, SetSFX, SetNewAspectRatio, SetLanguage, SetResolution, SetFullscreenMode, SetDifficulty);
}

void SaveGameSettingVariable::SetData(const SettingData& data) {
  _data = data;
  OnUpdate();
}

void SaveGameSettingVariable::SetBGM(bool active, float volume) {
  _data.BGM = active;
  _data.BGM_Volume = volume;
  OnUpdate();
}

void SaveGameSettingVariable::SetSFX(bool active, float volume) {
  _data.SFX = active;
  _data.SFX_Volume = volume;
  OnUpdate();
}

// Listeners for the scale run before the general ones.
void SaveGameSettingVariable::SetNewAspectRatio(float aspectRation) {
  _data.CurrentAspectRatio = aspectRation;
  OnApsectRatioUpdated();
  OnUpdate();
}

void SaveGameSettingVariable::SetLanguage(const std::string& newLanguage) {
  _data.Language = newLanguage;
  OnUpdate();
}

void SaveGameSettingVariable::SetResolution(int newResolution) {
  _data.ResolutionType = newResolution;
  OnUpdate();
}

void SaveGameSettingVariable::SetFullscreenMode(bool newFullscreen) {
  _data.FullScreen = newFullscreen;
  OnUpdate();
}

void SaveGameSettingVariable::SetDifficulty(int difficulty) {
  _data.DifficultyType = difficulty;
  DifficultySettingExtension::TrySetCurrentDifficultyValue(difficulty);
  OnUpdate();
}

}  // namespace gearlock
