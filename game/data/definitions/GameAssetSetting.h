#pragma once
#include "game/core/Core.h"

namespace gearlock {

/// The folders of what cutscenes load by name. Content may change them with an asset named "AssetSetting".
class GameAssetSetting : public DataAsset {
  ENGINE_CLASS(GameAssetSetting, DataAsset)

 public:
  static Ref<GameAssetSetting> Instance();

  static std::string GameStageResourcePath() { return Instance()->_GameStageResourcePath; }
  static std::string CutsceneResourcePath() { return Instance()->_CutsceneResourcePath; }
  static std::string CharacterPrefabPath() { return Instance()->_CharacterPrefabPath; }
  static std::string VNCharacterResourcePath() { return Instance()->_VNCharacterResourcePath; }

 private:
  static inline GameLocal<Ref<GameAssetSetting>> _instance;

  std::string _GameStageResourcePath = "StageData";
  std::string _CutsceneResourcePath = "Cutscenes";
  std::string _CharacterPrefabPath = "Characters";
  std::string _VNCharacterResourcePath = "VNCharacters";
};

}  // namespace gearlock
