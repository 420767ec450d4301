#pragma once
#include "game/core/Core.h"

namespace gearlock {

class GameStageTileType;

/// The measures of all terrain, in world units.
class GTSetting : public DataAsset {
  ENGINE_CLASS(GTSetting, DataAsset)

 public:
  /// The asset "GTSetting", or the defaults.
  static Ref<GTSetting> instance();

  static Vector3 gridSize() { return instance()->_gridSize; }
  static float maxHeightDifference() { return instance()->_maxHeightDifference; }
  static float cliffSeamLength() { return instance()->_cliffSeamLength; }
  static float cliffSeamLengthTop() { return instance()->_cliffSeamLengthTop; }
  static float cliffShadowIntensity() { return instance()->_cliffShadowIntensity; }
  static float cliffSeamLengthTopExtrudePos() { return instance()->_cliffSeamLengthTopExtrudePos; }
  static float cliffSeamLengthTopExtrude() { return instance()->_cliffSeamLengthTopExtrude; }
  static float cliffBotSeamForwardOffset() { return instance()->_cliffBotSeamForwardOffset; }
  static float cliffExtrude() { return instance()->_cliffExtrude; }
  static float textureExtrude() { return instance()->_textureExtrude; }

  Ref<GameStageTileType> _holeType;  // its cells are not drawn; while it is unset, those without a type are not

 private:
  Vector3 _gridSize{3, 0.5f, 3};                        // a cell's width, a step of height, a cell's depth
  float _maxHeightDifference = 2;                       // an edge that rises by more is a cliff
  float _cliffSeamLength = 1, _cliffSeamLengthTop = 1;  // heights of the bands at a cliff's foot and crest
  float _cliffShadowIntensity = 0.5f;
  float _cliffSeamLengthTopExtrudePos = 0.5f;  // share of the upper band at which it bulges
  float _cliffSeamLengthTopExtrude = 0.5f;
  float _cliffBotSeamForwardOffset = 0.2f;
  float _cliffExtrude = 0.3f;  // lean of sloped cliffs, as a share of half a cell
  float _textureExtrude = 2;   // inset of an atlas's cells, in its pixels
};

/// The measures of the isometric picture.
class GridmoldSetting {
 public:
  static constexpr float pixelPerUnit = 100;
  static constexpr float isoSize = 0.65f;  // how deep a square cell looks
  static constexpr int pixelSnappingDistance = 5;
  /// Degrees.
  static float isoAngle() { return std::asin(isoSize) * RadiansToDegrees; }
};

}  // namespace gearlock
