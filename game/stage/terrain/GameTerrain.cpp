/*
 * Turns rows of heights, paint and cells into points and tiles, and builds the visible mesh and
 * the colliders from those. On waking, the rows are read first and Generate then does the
 * building. Edits of size and tiles change the stored data and call Generate again, while edits of
 * layers and RandomizeHeight change only the data, so the mesh follows at the next Generate.
 * Points lie row by row from the south, and a point names its layer by the index in `textures`
 * plus one.
 */
#include "game/stage/terrain/GameTerrain.h"

#include "engine/navigation/NavMeshObstacle.h"
#include "engine/physics/Collider.h"
#include "engine/render/MeshRenderer.h"
#include "game/data/registry/GlobalConstant.h"
#include "game/stage/GameStage.h"
#include "game/stage/terrain/GTSetting.h"
#include "game/stage/terrain/GTSquareGrid.h"
#include "game/stage/terrain/GTTextureData.h"

namespace gearlock {

DESCRIBE(GameTerrain) {
  FIELDS(points, _size, baseTexture, textures, tileInfos, heights, paint, cells, legend, isWalkedOnByShape,
         staysInPlay);
  REQUIRED(baseTexture);
  // ShowMesh and UpdateFloorColliders use these components without testing for null.
  REQUIRES(MeshRenderer, MeshCollider, BoxCollider);
  OPERATIONS(SetSize, InitPoints, Generate, UpdateCollider, CheckAndValidateStageEdgeCollider, SetTileType,
             DeleteTileType, RemoveAllHole, SetBaseTexture, RemoveTextureLayer, SwapTextureLayer, RandomizeHeight);
}
DESCRIBE(GTEM) {}
DESCRIBE(ObjectBrushPack) { FIELDS(objectVariants, isFlippable, sizeVariance); }

namespace {

// In paint it leaves the point's layer as it was, and in cells it needs no entry in the legend.
constexpr char kNothing = '.';

void Fit(BoxCollider& box, const Vector3& center, const Vector3& size) {
  box.SetCenter(center);
  box.SetSize(size);
}

// Both ends belong to the range, so a single cell has first equal to last.
struct CellRange {
  Vector2Int first, last;
};

/// Covers the cells with rectangles, each as wide and then as deep as it can be.
List<CellRange> MergeCells(List<Vector2Int> cells) {
  // The first cell is then the westernmost left, so growing east and north is enough. From (0, 0),
  // (1, 0) and (0, 1) come two ranges: (0, 0) to (1, 0), since (1, 1) is missing, and (0, 1)
  // alone.
  cells.Sort([](Vector2Int a, Vector2Int b) { return std::pair(a.x, a.y) < std::pair(b.x, b.y); });
  List<CellRange> ranges;
  while (!cells.IsEmpty()) {
    const Vector2Int first = cells.First();
    Vector2Int last = first;
    while (cells.Contains(Vector2Int(last.x + 1, first.y))) ++last.x;
    const auto isRowWhole = [&](int z) {
      for (int x = first.x; x <= last.x; ++x)
        if (!cells.Contains(Vector2Int(x, z))) return false;
      return true;
    };
    while (isRowWhole(last.y + 1)) ++last.y;
    // Takes out repeated cells too, which stacked tiles can produce, and keeps later ranges from
    // overlapping this one.
    cells.RemoveWhere([&](Vector2Int cell) {
      return cell.x >= first.x && cell.x <= last.x && cell.y >= first.y && cell.y <= last.y;
    });
    ranges.Add({first, last});
  }
  return ranges;
}

}  // namespace

void GameTerrain::CheckContent(ContentFaults& faults) const {
  const Vector2Int size = heights.IsEmpty() ? _size : Vector2Int(heights.First().Count(), heights.Count());
  if (size.x < 2 || size.y < 2) faults.Add("it needs 2 by 2 points at least");
  if (heights.Any([&](const List<float>& row) { return row.Count() != size.x; }))
    faults.Add("the rows of heights differ in length");
  const auto expectRows = [&](const char* name, const List<std::string>& rows, Vector2Int wanted) {
    const bool isRagged = rows.Any([&](const std::string& row) { return std::ssize(row) != wanted.x; });
    // Paint and cells are optional, so an empty list passes.
    if (!rows.IsEmpty() && (isRagged || rows.Count() != wanted.y))
      faults.Add(fmt::format("{} needs {} rows of {}", name, wanted.y, wanted.x));
  };
  expectRows("paint", paint, size);
  // Cells lie between points: 5 by 4 points need 3 rows of 4.
  expectRows("cells", cells, size - Vector2Int(1, 1));
  for (const std::string& row : cells)
    for (const char letter : row)
      if (letter != kNothing && !legend.Contains({letter})) faults.Add(fmt::format("the legend lacks \"{}\"", letter));
}

void GameTerrain::OnWake() {
  ReadRows();
  Generate();
  // The call dereferences the stage it finds, so it needs one to exist.
  if (Find<GameStage>()) CheckAndValidateStageEdgeCollider();
}

void GameTerrain::OnStart() {
  if (!staysInPlay) Destroy(Ref<Component>(this));
}

void GameTerrain::ReadRows() {
  ResizePoints(heights.IsEmpty() ? _size : Vector2Int(heights.First().Count(), heights.Count()));
  for (GTPoint& point : points) {
    // The rows are written from north to south while z grows to the north: of 4 rows, row 0
    // belongs to z = 3.
    const int x = point.ID.x, row = _size.y - 1 - point.ID.y;
    if (!heights.IsEmpty()) {
      point.height = heights[row][x];
      // Depends on the position alone, so each load picks the same pictures. For x = 2 and row = 1
      // it is (14 + 13 + 2) % 11 = 7.
      point.varianceID = (x * 7 + row * 13 + x * row) % 11;
    }
    // The digit is the layer's number: '2' selects textures[1], and '0' none.
    if (!paint.IsEmpty() && paint[row].at(x) != kNothing) point.textureType = paint[row][x] - '0';
  }
  // Flipped like the points, but by the count of the cell rows, which is one less.
  for (int row = 0; row < cells.Count(); ++row)
    for (int x = 0; x < std::ssize(cells[row]); ++x)
      if (const auto type = legend.Get({cells[row][x]})) tileInfos.Add({{x, cells.Count() - 1 - row}, type});
}

// Editing.

void GameTerrain::SetSize(Vector2Int newSize) {
  if (newSize != _size) InitPoints(newSize);
}

void GameTerrain::InitPoints(Vector2Int newSize) {
  if (newSize.x < 2 || newSize.y < 2) return;
  ResizePoints(newSize);
  Generate();
}

void GameTerrain::ResizePoints(Vector2Int newSize) {
  // If the count does not match _size, the old points cannot be looked up by it, and the new ones
  // start from defaults.
  const bool hasPoints = points.Count() == _size.x * _size.y;
  List<GTPoint> resized;
  // Points inside both sizes survive, anchored at the south-west corner; the others are new. The
  // order gives the index z * width + x.
  for (int z = 0; z < newSize.y; ++z)
    for (int x = 0; x < newSize.x; ++x)
      resized.Add(hasPoints && x < _size.x && z < _size.y ? GetPoints(x, z) : GTPoint()).ID = {x, z};
  points = std::move(resized);
  // Set after the copy, because the loop compares with the old size.
  _size = newSize;
}

Vector3 GameTerrain::GetPointPosition(Vector2Int pointId) const {
  // A point outside the grid answers with the terrain's own position.
  if (pointId.x < 0 || pointId.y < 0 || pointId.x >= _size.x || pointId.y >= _size.y) return Position();
  const float height = points[GetPointsID(pointId.x, pointId.y, _size)].height;
  return Position() + Scale(Vector3(pointId.x, height, pointId.y), GTSetting::gridSize());
}

void GameTerrain::SetTileType(int x, int y, Ref<GameStageTileType> newType) {
  const Vector2Int cell(x, y);
  if (tileInfos.Any([&](const TileInformation& tile) { return tile.pos == cell && tile.type == newType; })) return;
  // One tile that does not accept the new type, or has no type, clears the whole cell, including
  // tiles that would have accepted it.
  const auto isInTheWay = [&](const TileInformation& tile) {
    return tile.pos == cell && !(tile.type && tile.type->stackableTypes.Contains(newType));
  };
  if (tileInfos.Any(isInTheWay)) tileInfos.RemoveWhere([&](const TileInformation& tile) { return tile.pos == cell; });
  tileInfos.Add({cell, newType});
  Generate();
}

Ref<GameStageTileType> GameTerrain::GetTileType(int x, int y) const {
  // Finds the first tile on the cell. In a stack the later ones stay unseen, so BuildMesh hides a
  // square only if the hole comes first.
  const int index = tileInfos.FindIndex([&](const TileInformation& tile) { return tile.pos == Vector2Int(x, y); });
  return index < 0 ? nullptr : tileInfos[index].type;
}

void GameTerrain::DeleteTileType(int x, int y) {
  tileInfos.RemoveWhere([&](const TileInformation& tile) { return tile.pos == Vector2Int(x, y); });
  Generate();
}

void GameTerrain::RemoveAllHole() {
  tileInfos.RemoveWhere([](const TileInformation& tile) { return tile.type == GTSetting::instance()->_holeType; });
  Generate();
}

void GameTerrain::RemoveTextureLayer(int layerId) {
  textures.RemoveAt(layerId);
  for (GTPoint& point : points) {
    // Points of the removed layer become bare, and higher numbers move down with the list:
    // removing layer 1 turns 2 into 0 and 3 into 2.
    if (point.textureType == layerId + 1)
      point.textureType = 0;
    else if (point.textureType > layerId + 1)
      --point.textureType;
  }
}

void GameTerrain::SwapTextureLayer(int layer1, int layer2) {
  std::swap(textures[layer1], textures[layer2]);
  for (GTPoint& point : points) {
    // Both the list and the numbers change, so each point keeps its picture. The else stops a
    // point from being swapped back.
    if (point.textureType == layer1 + 1)
      point.textureType = layer2 + 1;
    else if (point.textureType == layer2 + 1)
      point.textureType = layer1 + 1;
  }
}

void GameTerrain::RandomizeHeight() {
  for (GTPoint& point : points) {
    point.textureType = Random::Current().Range(0, 4);
    // Moves a height by at most 7 and stays within 0 to 10: from 2 the range is 0 to 9, from 8 it
    // is 1 to 10.
    point.height = Random::Current().Range(std::max(0.0f, point.height - 7), std::min(10.0f, point.height + 7));
  }
}

// Building.

void GameTerrain::Generate() {
  if (points.Count() != _size.x * _size.y) ResizePoints(_size);
  MeshData data = BuildMesh();
  // Must come before UpdateFloorColliders, which takes the data over.
  ShowMesh(data);
  UpdateFloorColliders(std::move(data));
  UpdateCollider();
}

MeshData GameTerrain::BuildMesh() {
  MeshData data;
  // One part for each MeshPart before the layers, then one for each layer. ShowMesh lists its
  // materials in the same order.
  data.parts.resize(GTSquare::kFirstLayer + textures.Count());
  std::vector<GTSquare> squares;
  // x outside and z inside is the order by which GTSquareGrid finds a square. The points go in
  // clockwise from the north-west, and z + 1 is north.
  for (int x = 0; x + 1 < _size.x; ++x)
    for (int z = 0; z + 1 < _size.y; ++z)
      squares.emplace_back(
          std::array{GetPoints(x, z + 1), GetPoints(x + 1, z + 1), GetPoints(x + 1, z), GetPoints(x, z)}, data,
          *baseTexture, GetTileType(x, z) != GTSetting::instance()->_holeType);
  for (GTSquare& square : squares) square.ApplyVarianceTexture(textures);
  // An empty part gets one triangle without area, so no part stays empty.
  for (std::vector<int>& part : data.parts)
    if (part.empty()) part = {0, 0, 0};

  // The grid adjusts these normals in place, so they must exist before its passes, and
  // recalculating them later would undo the passes.
  data.RecalculateNormals();
  GTSquareGrid grid(std::move(squares), _size - Vector2Int(1, 1), data);
  grid.CreateCliffEdgeNormal();
  grid.SmoothingCliffSeamsNormal();
  grid.SmoothingGroundSurface();
  return data;
}

void GameTerrain::ShowMesh(const MeshData& data) {
  List<Ref<Material>> materials{baseTexture->baseTexData->material, baseTexture->baseWall->material,
                                baseTexture->baseWall->seamMaterial};
  for (const Ref<GTTextureData>& layer : textures) materials.Add(layer->material);
  const Ref<MeshRenderer> renderer = Find<MeshRenderer>();
  renderer->SetSharedMaterials(materials);
  renderer->SetMesh(_mesh.Set(GetObject(), data));
}

void GameTerrain::UpdateFloorColliders(MeshData data) {
  // Keeps the ground and the walls, and drops the seams and the layers, which only repeat ground.
  // The data came by value, so the drawn mesh is not touched.
  data.parts.resize(GTSquare::kWalls + 1);
  const Ref<MeshCollider> shape = Find<MeshCollider>();
  shape->SetMesh(_collisionMesh.Set(GetObject(), std::move(data)));
  shape->SetEnabled(isWalkedOnByShape);

  const Vector3 grid = GTSetting::gridSize(), size(grid.x * _size.x, 1, grid.z * _size.y);
  const Ref<BoxCollider> floor = Find<BoxCollider>();
  // One unit high and centred at -0.5, so its top lies at height 0.
  Fit(*floor, {size.x / 2, -0.5f, size.z / 2}, size);
  // Just one of the two floors is enabled at a time.
  floor->SetEnabled(!isWalkedOnByShape);
}

void GameTerrain::UpdateCollider() {
  Ref<SceneObject> parent = GetObject().FindChild("Colliders");
  if (!parent) parent = NewObject("Colliders", &GetObject());
  // Clears the last build at once, so that old blocks do not stand among the new ones.
  for (const Ref<BoxCollider>& box : parent->FindAll<BoxCollider>()) DestroyNow(Ref<Component>(box));
  for (const Ref<SceneObject>& child : parent->Children()) DestroyNow(child);

  List<Vector2Int> colliding;
  // Tiles can remain outside after the terrain shrinks, and are skipped here.
  for (const TileInformation& tile : tileInfos)
    if (tile.type && tile.type->isColliding && tile.pos.x < _size.x && tile.pos.y < _size.y) colliding.Add(tile.pos);
  const float cell = GlobalConstant::instance()->gridSize;
  for (const auto& [first, last] : MergeCells(colliding)) {
    // Both ends count: cells 2 to 4 are 4 - 2 + 1 = 3 wide.
    const Vector3 size((last.x - first.x + 1) * cell, 8, (last.y - first.y + 1) * cell);
    // Half the size lifts the centre to 4, so a block reaches from 0 to 8.
    const Vector3 center = Vector3(first.x * cell, 0, first.y * cell) + size / 2;
    const Ref<SceneObject> block = NewObject("Collider", parent);
    block->SetPosition(Position());
    Fit(*block->Add<BoxCollider>(), center, size);
    const Ref<NavMeshObstacle> obstacle = block->Add<NavMeshObstacle>();
    obstacle->SetCenter(center);
    obstacle->SetSize(size);
    // Carving cuts the block out of the navigation mesh, so that paths lead around it.
    obstacle->SetIsCarving(true);
  }
}

void GameTerrain::CheckAndValidateStageEdgeCollider() {
  // A reference, so a holder created here is stored in the stage and reused on the next call.
  Ref<SceneObject>& edges = Find<GameStage>()->stageEdgeColliders;
  if (!edges) {
    edges = NewObject("edgeCollider", &GetObject());
    for (int i = 0; i < 4; ++i) edges->Add<BoxCollider>();
  }
  constexpr float kHeight = 60;
  const Vector3 grid = GTSetting::gridSize();
  const float width = grid.x * _size.x, depth = grid.z * _size.y;
  // The order is west, east, south, north. A holder that already exists must carry four boxes.
  const List<Ref<BoxCollider>> walls = edges->FindAll<BoxCollider>();
  // Each wall is one grid step thick and stands outside, with its inner face on the border: at a
  // step of 2 and a width of 10, the east wall is centred at 11 and spans 10 to 12.
  Fit(*walls[0], {-grid.x / 2, 0, depth / 2}, {grid.x, kHeight, depth});
  Fit(*walls[1], {width + grid.x / 2, 0, depth / 2}, {grid.x, kHeight, depth});
  Fit(*walls[2], {width / 2, 0, -grid.z / 2}, {width, kHeight, grid.z});
  Fit(*walls[3], {width / 2, 0, depth + grid.z / 2}, {width, kHeight, grid.z});
}

}  // namespace gearlock
