#pragma once
#include "game/core/Core.h"

namespace engine {
class Material;
class Sprite;
class SpriteRenderer;
}  // namespace engine

namespace gearlock {

/// Lays pictures flat along the west and north of a floor when its object wakes, with a gap for the scrap converter.
class TankExcessBGGenerator : public Component {
  ENGINE_CLASS(TankExcessBGGenerator, Component)

 public:
  void Generate();

 private:
  void OnWake() override { Generate(); }
  void LayLeftSide(float cell, float depth);
  void LayTopSide(float cell, float depth);
  Ref<SceneObject> ReplaceRow(const char* name, const Vector3& position);
  Ref<SpriteRenderer> AddSprite(const Ref<SceneObject>& row, const List<Ref<Sprite>>& sprites, const Vector3& position);

  List<Ref<Sprite>> sideBGSprite, topBGSprite;  // used in turn
  Ref<SceneObject> scrapConverterOnBG;
  Ref<Material> spriteDiffuseMaterial;
  float spriteYPos = 0, spriteScale = 1;
  Ref<SpriteRenderer> topBG;  // the plain backing of the top row
  Vector3 scrapOffset;
  int width = 0, height = 0;                 // of the floor, in cells
  Vector2Int leftSideOffset, topSideOffset;  // cells
};

}  // namespace gearlock
