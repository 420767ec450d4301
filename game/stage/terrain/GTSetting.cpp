#include "game/stage/terrain/GTSetting.h"

#include "game/core/AssetPath.h"
#include "game/stage/GameStageData.h"

namespace gearlock {

DESCRIBE(GTSetting) {
  FIELDS(_gridSize, _maxHeightDifference, _cliffSeamLength, _cliffSeamLengthTop, _cliffShadowIntensity,
         _cliffSeamLengthTopExtrudePos, _cliffSeamLengthTopExtrude, _cliffBotSeamForwardOffset, _cliffExtrude,
         _textureExtrude, _holeType);
}

Ref<GTSetting> GTSetting::instance() {
  static GameLocal<Ref<GTSetting>> kept;
  ASSET(GTSetting, Setting, "/GTSetting");
  if (!kept) kept = Setting();
  if (!kept) kept = AssetStore::Create<GTSetting>();
  return kept;
}

}  // namespace gearlock
