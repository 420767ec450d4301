/*
 * Builds two rows of flat pictures as child objects, one down the left side of a floor and one
 * along its top. Both are measured from the same depth, which counts three cells beyond the
 * floor's own height. Each row is an object with a scale of its own, so the pictures inside it are
 * placed in unscaled units. Generating again replaces the rows by name.
 */
#include "game/stage/terrain/TankExcessBGGenerator.h"

#include "engine/render/SpriteRenderer.h"
#include "game/data/registry/GlobalConstant.h"
#include "game/stage/terrain/GTSetting.h"

namespace gearlock {

DESCRIBE(TankExcessBGGenerator) {
  FIELDS(sideBGSprite, topBGSprite, scrapConverterOnBG, spriteDiffuseMaterial, spriteYPos, spriteScale, topBG,
         scrapOffset, width, height, leftSideOffset, topSideOffset);
  REQUIRED(sideBGSprite, topBGSprite, spriteScale);
  OPERATIONS(Generate);
}

namespace {

constexpr const char *LEFTSIDE_PARENT_NAME = "leftSide", *TOPSIDE_PARENT_NAME = "topSide";
constexpr float LEFTSIDE_XOFFSET = 0.22f;
constexpr int TOPSIDE_GRID_HEIGHT = 3;  // cells
// In pixels.
constexpr float LEFTSIDE_SPRITE_HEIGHT = 328, TOPSIDE_SPRITE_WIDTH = 240, TOPSIDE_SCRAPCONVERTER_WIDTH = 366;
constexpr float topBGSquareSize = 32;

constexpr float Units(float pixels) { return pixels / GridmoldSetting::pixelPerUnit; }

}  // namespace

void TankExcessBGGenerator::Generate() {
  const float cell = GlobalConstant::instance()->gridSize, depth = cell * (height + TOPSIDE_GRID_HEIGHT);
  LayLeftSide(cell, depth);
  LayTopSide(cell, depth);
}

void TankExcessBGGenerator::LayLeftSide(float cell, float depth) {
  constexpr float step = Units(LEFTSIDE_SPRITE_HEIGHT);
  const Ref<SceneObject> row =
      ReplaceRow(LEFTSIDE_PARENT_NAME, {cell * leftSideOffset.x, spriteYPos, depth + cell * leftSideOffset.y});
  // The row's z scale is spriteScale / isoSize, so a picture covers only step * spriteScale /
  // isoSize of the depth. Rounding up leaves no bare end: 10.2 pictures' worth of depth gets 11.
  const int count = CeilToInt(depth * GridmoldSetting::isoSize / (step * spriteScale));
  for (int i = 0; i < count; ++i) AddSprite(row, sideBGSprite, {LEFTSIDE_XOFFSET, 0, -step * i})->sortingOrder = 1;
}

void TankExcessBGGenerator::LayTopSide(float cell, float depth) {
  constexpr float step = Units(TOPSIDE_SPRITE_WIDTH), gap = Units(TOPSIDE_SCRAPCONVERTER_WIDTH);
  const float floorWidth = cell * width;
  // Lies 0.01 lower than the left row, so the two do not share a plane where they meet.
  const Vector3 place(floorWidth + cell * topSideOffset.x, spriteYPos - 0.01f, depth + cell * topSideOffset.y);
  const Ref<SceneObject> row = ReplaceRow(TOPSIDE_PARENT_NAME, place);
  // The gap is taken off the width before the pictures are counted. They run from east to west,
  // and the later half moves on by the gap: with 5 pictures, 0 and 1 come before it and 2 to 4
  // after it. A floor no wider than the gap gets none.
  const int count = CeilToInt((floorWidth - gap * spriteScale) / (step * spriteScale)), beforeGap = count / 2;
  for (int i = 0; i < count; ++i) AddSprite(row, topBGSprite, {-step * i - (i >= beforeGap ? gap : 0), 0, 0});

  if (topBG) {
    topBG->GetObject().SetLocalPosition(place + Vector3(-floorWidth / 2, 0, 2 * cell));
    // The wanted size is divided by the picture's own size in units, which gives the floor's width
    // by four cells.
    topBG->GetObject().SetLocalScale({floorWidth / Units(topBGSquareSize), 4 * cell / Units(topBGSquareSize), 1});
  }
  if (scrapConverterOnBG)
    scrapConverterOnBG->SetLocalPosition(place + (scrapOffset - Vector3(step * beforeGap, 0, 0)) * spriteScale);
}

Ref<SceneObject> TankExcessBGGenerator::ReplaceRow(const char* name, const Vector3& position) {
  DestroyNow(GetObject().FindChild(name));
  const Ref<SceneObject> row = NewObject(name, &GetObject());
  row->SetLocalPosition(position);
  // Only z is divided by isoSize. LayLeftSide counts on this when it works out how many pictures
  // it needs.
  row->SetLocalScale({spriteScale, 1, spriteScale / GridmoldSetting::isoSize});
  return row;
}

Ref<SpriteRenderer> TankExcessBGGenerator::AddSprite(const Ref<SceneObject>& row, const List<Ref<Sprite>>& sprites,
                                                     const Vector3& position) {
  // Read before the new object joins the row, so the first picture is 0. It also picks the sprite:
  // with 3 sprites, picture 4 shows sprite 1.
  const int index = row->ChildCount();
  const Ref<SceneObject> object = NewObject(fmt::format("sprite{}", index), row);
  object->SetLocalPosition(position);
  object->SetLocalEulerAngles({90, 0, 0});
  const Ref<SpriteRenderer> renderer = object->Add<SpriteRenderer>();
  if (!sprites.IsEmpty()) renderer->SetSprite(sprites[index % sprites.Count()]);
  renderer->SetSharedMaterial(spriteDiffuseMaterial);
  return renderer;
}

}  // namespace gearlock
