#pragma once
#include "game/core/AssetPath.h"

namespace gearlock {

struct SettingData {
  bool BGM = true;
  float BGM_Volume = 0.7f;
  bool SFX = true;
  float SFX_Volume = 0.7f;
  std::string Language;
  int ResolutionType = 0;  // the picture's width; 0 until the player has chosen, and then FullScreen doesn't count
  bool FullScreen = true;
  int DifficultyType = 0;
  float CurrentAspectRatio = 0;  // the screen's scale; 0 until it has been adjusted
  ENGINE_STRUCT(SettingData, BGM, BGM_Volume, SFX, SFX_Volume, Language, ResolutionType, FullScreen, DifficultyType,
                CurrentAspectRatio)

  void Copy(SettingData& newData) const { newData = *this; }
  /// With the default in place of each number that no screen could have written.
  SettingData Sensible() const;
};

/// The player's settings.
class SaveGameSettingVariable : public DataAsset {
  ENGINE_CLASS(SaveGameSettingVariable, DataAsset)

 public:
  ASSET(SaveGameSettingVariable, Get, "Variable/Gamestate/Variable_State_Setting");

  Chain<void()> OnUpdate, OnApsectRatioUpdated;

  SettingData& Data() { return _data; }
  void SetData(const SettingData& data);

  void SetBGM(bool active, float volume);
  void SetSFX(bool active, float volume);
  void SetNewAspectRatio(float aspectRation);
  void SetLanguage(const std::string& newLanguage);
  void SetResolution(int newResolution);
  void SetFullscreenMode(bool newFullscreen);
  /// Also puts that difficulty in force.
  void SetDifficulty(int difficulty);

 private:
  SettingData _data;
};

}  // namespace gearlock
