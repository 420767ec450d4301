#include "game/stage/terrain/GTSquare.h"

#include "game/stage/terrain/GTSetting.h"
#include "game/stage/terrain/GTTextureData.h"

namespace gearlock {

namespace {

using Type = GTSquare::GTVertType;

constexpr Vector3 kCornerPlaces[] = {{0, 0, 1}, {1, 0, 1}, {1, 0, 0}, {0, 0, 0}};

Vector3 PlaceOf(int corner) { return kCornerPlaces[corner & 3]; }
Type Wall(int edge) { return Type(GTSquare::NWall + (edge & 3)); }
Type WallTop(int edge) { return Type(GTSquare::NWallTop + (edge & 3)); }
Type OnEdge(int edge, bool isUpper) { return isUpper ? GTSquare::Upper(edge) : GTSquare::Lower(edge); }
bool IsUpper(Type type) { return type / 4 == GTSquare::NTop / 4 || type / 4 == GTSquare::NWallTop / 4; }

}  // namespace

GTSquare::GTSquare(const std::array<GTPoint, 4>& cornerPoints, MeshData& mesh, const GTBaseTextureData& look,
                   bool isVisible)
    : _cornerPoints(cornerPoints),
      _mesh(&mesh),
      _look(&look),
      _slope(look.isWallSloped ? Clamp01(GTSetting::cliffExtrude()) : 0) {
  _vertIds.fill(-1);
  for (int edge = 0; edge < 4; ++edge)
    _isSplit[edge] =
        GTSetting::maxHeightDifference() < std::abs(Height(edge) - Height(edge + 1)) * GTSetting::gridSize().y;
  AddVerts({NW, NE, SE, SW});
  if (isVisible) _shape = FindShape();
  switch (_shape) {
    case Shape::Empty:
      AddTris({NW, NW, NW, NW, NW, NW});
      break;
    case Shape::Flat:
      CreateFlatSquare();
      break;
    case Shape::WestToEast:
      CreateWestToEastSquare();
      break;
    case Shape::NorthToSouth:
      CreateNorthToSouthSquare();
      break;
    case Shape::Corner:
      CreateCornerSplitSquare();
      break;
    case Shape::TwoCorners:
      CreateTwoCornerDownSquare();
      break;
  }
  ApplyBaseTexture();
}

GTSquare::Shape GTSquare::FindShape() const {
  const bool crossesNorthOrSouth = IsSplit(0) || IsSplit(2), crossesEastOrWest = IsSplit(1) || IsSplit(3);
  if (std::ranges::count(_isSplit, true) > 2) return Shape::TwoCorners;
  if (crossesNorthOrSouth && crossesEastOrWest) return Shape::Corner;
  if (crossesEastOrWest) return Shape::WestToEast;
  return crossesNorthOrSouth ? Shape::NorthToSouth : Shape::Flat;
}

// The shapes.

void GTSquare::CreateFlatSquare() {
  if (Height(NW) + Height(SE) < Height(NE) + Height(SW))
    AddTris({NW, NE, SW, NE, SE, SW});
  else
    AddTris({NW, SE, SW, NW, NE, SE});
}

void GTSquare::CreateWestToEastSquare() {
  const bool isNorthHigh = Falls(1) || Rises(3);
  AddVerts({W, E, WTop, ETop});
  AddWallVerts(3, isNorthHigh);
  AddWallVerts(1, !isNorthHigh);
  const Type nW = OnEdge(3, isNorthHigh), nE = OnEdge(1, isNorthHigh);
  const Type sW = OnEdge(3, !isNorthHigh), sE = OnEdge(1, !isNorthHigh);
  if (IsSplit(1))
    AddTris({NW, NE, nW, NE, nE, nW, sW, sE, SE, sW, SE, SW});
  else
    AddTris({NW, NE, nE, NW, nE, nW, sW, sE, SW, sE, SE, SW});

  _downhill = {0, 0, isNorthHigh ? -1.0f : 1.0f};
  const Quad wall = isNorthHigh ? WallBetween(3, 1) : WallBetween(1, 3);
  AddWallTris(wall);
  AddWallSeamVertAndTris(wall, _downhill, _downhill);
}

void GTSquare::CreateNorthToSouthSquare() {
  const bool isEastHigh = Rises(0) || Falls(2);
  AddVerts({N, S, NTop, STop});
  AddWallVerts(0, isEastHigh);
  AddWallVerts(2, !isEastHigh);
  const Type wN = OnEdge(0, !isEastHigh), wS = OnEdge(2, !isEastHigh);
  const Type eN = OnEdge(0, isEastHigh), eS = OnEdge(2, isEastHigh);
  if (IsSplit(0))
    AddTris({NW, wS, SW, NW, wN, wS, eN, NE, eS, NE, SE, eS});
  else
    AddTris({NW, wN, SW, wN, wS, SW, eN, SE, eS, eN, NE, SE});

  _downhill = {isEastHigh ? -1.0f : 1.0f, 0, 0};
  const Quad wall = isEastHigh ? WallBetween(0, 2) : WallBetween(2, 0);
  AddWallTris(wall);
  AddWallSeamVertAndTris(wall, _downhill, _downhill);
}

void GTSquare::CreateCornerSplitSquare() {
  while (!IsSplit(_cutCorner) || !IsSplit(_cutCorner - 1)) ++_cutCorner;
  const int c = _cutCorner;
  const bool isHigh = Falls(c);
  AddVerts({Lower(c - 1), Upper(c - 1), Lower(c), Upper(c)});
  AddWallVerts(c - 1, isHigh);
  AddWallVerts(c, !isHigh);
  const Type before = OnEdge(c - 1, !isHigh), after = OnEdge(c, !isHigh);
  AddTris({Corner(c), OnEdge(c, isHigh), OnEdge(c - 1, isHigh)});
  AddTris(
      {Corner(c - 1), before, after, after, Corner(c + 1), Corner(c - 1), Corner(c + 2), Corner(c - 1), Corner(c + 1)});

  _downhill = (PlaceOf(c + 2) - PlaceOf(c)).Normalized() * (isHigh ? 1.0f : -1.0f);
  const Quad wall = isHigh ? WallBetween(c - 1, c) : WallBetween(c, c - 1);
  AddWallTris(wall);
  if (isHigh)
    AddWallSeamVertAndTris(wall, AlongEdge(c - 1, c - 1), AlongEdge(c, c + 1));
  else
    AddWallSeamVertAndTris(wall, AlongEdge(c, c), AlongEdge(c - 1, c));
}

/// A plateau between the upper vertices, and a wall down to each corner that lies below it.
void GTSquare::CreateTwoCornerDownSquare() {
  const bool isNorthWestHigh = Falls(0) || Falls(2);
  AddVerts({N, S, NTop, STop, E, W, ETop, WTop});
  for (const int edge : {0, 2, 1, 3}) AddWallVerts(edge, (edge % 2 == 1) == isNorthWestHigh);
  AddTris({NTop, ETop, WTop, STop, WTop, ETop});

  Quad southern{};
  for (int c = 0; c < 4; ++c) {
    // On a staircase a corner is the high end of one edge and the low end of the other.
    const bool isHigh = (c % 2 == 0) == isNorthWestHigh;
    const bool isAboveNext = IsSplit(c) ? Falls(c) : isHigh, isAboveLast = IsSplit(c - 1) ? Rises(c - 1) : isHigh;
    AddTris({Corner(c), OnEdge(c, isAboveNext), OnEdge(c - 1, isAboveLast)});
    if (isAboveNext && isAboveLast) continue;
    southern = WallBetween(c, c - 1);
    if (isAboveNext) southern.botLeft = southern.topLeft;
    if (isAboveLast) southern.botRight = southern.topRight;
    AddWallTris(southern);
  }
  if (isNorthWestHigh)
    AddWallSeamVertAndTris(southern, {-1, 0, 0}, {0, 0, -1});
  else
    AddWallSeamVertAndTris(southern, {0, 0, -1}, {1, 0, 0});
}

// Vertices and triangles.

GTSquare::Quad GTSquare::WallBetween(int leftEdge, int rightEdge) {
  return {WallTop(leftEdge), WallTop(rightEdge), Wall(leftEdge), Wall(rightEdge)};
}

/// From the middle of the edge towards one of its ends.
Vector3 GTSquare::AlongEdge(int edge, int corner) const {
  return PlaceOf(corner) * 2 - PlaceOf(edge) - PlaceOf(edge + 1);
}

/// 0 at the edge's first corner, 1 at its second. A cliff leans: its crest stands back, its foot comes forward.
float GTSquare::ShareOfEdge(int edge, bool isUpper) const {
  if (!IsSplit(edge)) return 0.5f;
  return 0.5f + _slope * (Falls(edge) != isUpper ? 0.5f : -0.5f);
}

Vector3 GTSquare::GetVertPosition(GTVertType type) const {
  Vector3 place;
  if (type <= SW) {
    place = PlaceOf(type) + Vector3::Up() * Height(type);
  } else {
    const int edge = type % 4;
    const auto [low, high] = std::minmax({Height(edge), Height(edge + 1)});
    place = Lerp(PlaceOf(edge), PlaceOf(edge + 1), ShareOfEdge(edge, IsUpper(type)));
    place.y = !IsSplit(edge) ? (low + high) / 2 : IsUpper(type) ? high : low;
  }
  const Vector2Int cell = _cornerPoints[SW].ID;
  return Scale(place + Vector3(cell.x, 0, cell.y), GTSetting::gridSize());
}

int GTSquare::Append(const Vector3& position, const Vector2& coordinate) {
  _mesh->vertices.push_back(position);
  _mesh->coordinates.push_back(coordinate);
  return static_cast<int>(_mesh->vertices.size()) - 1;
}

void GTSquare::AddVerts(std::initializer_list<GTVertType> types) {
  for (const Type type : types) _vertIds[type] = Append(GetVertPosition(type));
}

void GTSquare::AddWallVerts(int edge, bool isOnLeftSide) {
  const GTWallTextureData& wall = *_look->baseWall;
  const Vector2Int cell = _cornerPoints[SW].ID;
  const int column = RoundToInt(static_cast<float>(cell.x + cell.y) * Pi) % wall.Columns();
  const float u = (isOnLeftSide ? wall.GetUVBottomLeft(column) : wall.GetUVTopRight(column)).x;
  for (const Type type : {Wall(edge), WallTop(edge)}) {
    const Vector3 position = GetVertPosition(type);
    _vertIds[type] = Append(position, {u, position.y / GTSetting::gridSize().x / wall.heightToWidthTexRatio});
  }
}

void GTSquare::AddTris(std::initializer_list<GTVertType> types) {
  for (const Type type : types) {
    _mesh->parts[kGround].push_back(_vertIds[type]);
    _trisByType.push_back(type);
  }
}

/// The two triangles share the shorter diagonal.
void GTSquare::AddWallTris(const Quad& quad) {
  const auto [topLeft, topRight, botLeft, botRight] = quad;
  const auto length = [this](Type a, Type b) { return Distance(GetVertPosition(a), GetVertPosition(b)); };
  const auto types = length(topRight, botLeft) > length(topLeft, botRight)
                         ? std::array{topLeft, botRight, botLeft, topLeft, topRight, botRight}
                         : std::array{topLeft, topRight, botLeft, topRight, botRight, botLeft};
  for (const Type type : types) _mesh->parts[kWalls].push_back(_vertIds[type]);
}

void GTSquare::AddWallSeamVertAndTris(const Quad& quad, const Vector3& leftNormal, const Vector3& rightNormal) {
  const float topLength = GTSetting::cliffSeamLengthTop(), bulgeAt = GTSetting::cliffSeamLengthTopExtrudePos();
  for (const int side : {0, 1}) {
    const Type topType = side ? quad.topRight : quad.topLeft;
    const Vector3 top = GetVertPosition(topType), bottom = GetVertPosition(side ? quad.botRight : quad.botLeft);
    const Vector3 outwards = side ? rightNormal : leftNormal, bulge = outwards * GTSetting::cliffSeamLengthTopExtrude();
    const bool isSplit = _shape == Shape::TwoCorners || IsSplit(topType % 4);
    const auto add = [&](Type leftType, const Vector3& position, float v) {
      _vertIds[leftType + side] = Append(position, {static_cast<float>(side), v});
    };
    add(WSeamTop1Left, top, 1);
    add(WSeamTop2Left, MoveTowards(top, bottom, topLength), 0.5f);
    add(WSeamTopBetweenLeft, MoveTowards(top, bottom, topLength * bulgeAt) + bulge, (2 - bulgeAt) / 2);
    add(WSeamTopBetween2Left, MoveTowards(top, bottom, 2 * topLength * bulgeAt) + bulge * 0.8f, 1 - bulgeAt);
    add(WSeamBot1Left, bottom + outwards * (isSplit ? GTSetting::cliffBotSeamForwardOffset() : 0), 0);
    add(WSeamBot2Left, MoveTowards(bottom, top, GTSetting::cliffSeamLength()), 0.5f);
  }
  std::vector<int>& seams = _mesh->parts[kSeams];
  const auto left = [this](Type row) { return _vertIds[row]; };
  const auto right = [this](Type row) { return _vertIds[row + 1]; };
  for (const auto [upper, lower] : {std::pair{WSeamTop1Left, WSeamTopBetweenLeft},
                                    {WSeamTopBetweenLeft, WSeamTopBetween2Left},
                                    {WSeamTopBetween2Left, WSeamTop2Left}})
    seams.insert(seams.end(), {left(upper), right(upper), right(lower), left(upper), right(lower), left(lower)});
  seams.insert(seams.end(), {left(WSeamBot1Left), left(WSeamBot2Left), right(WSeamBot1Left), left(WSeamBot2Left),
                             right(WSeamBot2Left), right(WSeamBot1Left)});
}

// Textures.

GTSquare::Corners GTSquare::AtlasPattern() const {
  switch (_shape) {
    case Shape::WestToEast:
      return {true, true, false, false};
    case Shape::NorthToSouth:
      return {false, true, true, false};
    case Shape::Corner:
      return {_cutCorner == NW, _cutCorner == NE, _cutCorner == SE, _cutCorner == SW};
    case Shape::TwoCorners:
      return {true, false, true, false};
    default:
      return {true, true, true, true};
  }
}

void GTSquare::ApplyBaseTexture() {
  const Corners has = AtlasPattern();
  Vector2 northWest, southEast;
  _look->baseTexData->GetTextureCoord(has[NW], has[NE], has[SE], has[SW], _cornerPoints[NW].varianceID, northWest,
                                      southEast);
  for (int type = NW; type <= WTop; ++type)
    if (_vertIds[type] >= 0) ApplyUVToVert(_vertIds[type], Type(type), northWest, southEast);
}

void GTSquare::ApplyUVToVert(int vertIdx, GTVertType type, const Vector2& NWTexCoord, const Vector2& SETexCoord) {
  const Vector2 corners[] = {NWTexCoord, {SETexCoord.x, NWTexCoord.y}, SETexCoord, {NWTexCoord.x, SETexCoord.y}};
  const int edge = type % 4;
  const float share = type <= SW ? 0 : ShareOfEdge(edge, IsUpper(type));
  _mesh->coordinates[vertIdx] = Lerp(corners[edge], corners[(edge + 1) % 4], share);
}

void GTSquare::ApplyVarianceTexture(const List<Ref<GTTextureData>>& layers) {
  List<int> painted;
  for (const GTPoint& point : _cornerPoints)
    if (const int layer = point.textureType - 1; layer >= 0 && layer < layers.Count() && !painted.Contains(layer))
      painted.Add(layer);

  for (const int layer : painted) {
    const auto has = [&](int corner) { return _cornerPoints[corner].textureType == layer + 1; };
    Vector2 northWest, southEast;
    layers[layer]->GetTextureCoord(has(NW), has(NE), has(SE), has(SW), _cornerPoints[NW].varianceID, northWest,
                                   southEast);
    for (const Type type : _trisByType) {
      const int copy = Append(GetVertPosition(type));
      ApplyUVToVert(copy, type, northWest, southEast);
      _mesh->parts[kFirstLayer + layer].push_back(copy);
      _textureVertToBaseVertMap.emplace_back(copy, _vertIds[type]);
    }
  }
}

}  // namespace gearlock
