/*
 * Provides the one shared folder setting, loaded on first use.
 */
#include "game/data/definitions/GameAssetSetting.h"

#include "engine/object/Describe.h"

namespace gearlock {

DESCRIBE(GameAssetSetting) {
  FIELDS(_GameStageResourcePath, _CutsceneResourcePath, _CharacterPrefabPath, _VNCharacterResourcePath);
}

Ref<GameAssetSetting> GameAssetSetting::Instance() {
  if (!_instance) _instance = AssetStore::Load<GameAssetSetting>("AssetSetting");
  // Without an authored asset, an instance with the member defaults takes its place, so callers
  // need no null check.
  if (!_instance) _instance = AssetStore::Create<GameAssetSetting>();
  return _instance;
}

}  // namespace gearlock
