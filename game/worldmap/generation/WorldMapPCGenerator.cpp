/*
 * Turns a lane graph into map cells, in steps that build on each other. SetBiome has to come
 * first, as the other steps read the shape, terrain and patterns that it stores. GenerateMap then
 * makes the graph and shifts the noise, ApplyCellsWithPCG lays roads and events along the links,
 * and ApplyCellWithBackground paints and decorates around them, so it needs the roads in place.
 * Nodes are placed in flat coordinates, where x runs straight east and y is the row, and are
 * converted to hex coordinates to reach a cell.
 */
#include "game/worldmap/generation/WorldMapPCGenerator.h"

#include "engine/object/Describe.h"
#include "game/character/Crew.h"
#include "game/core/observable/Variables.h"
#include "game/data/definitions/MissionBiome.h"
#include "game/data/definitions/WorldEventDatabase.h"
#include "game/data/definitions/WorldMapSectionData.h"
#include "game/worldmap/decoration/DecorationPlacerDatabase.h"
#include "game/worldmap/decoration/WorldMapDecorationManager.h"
#include "game/worldmap/generation/LaneGraphBuilder.h"
#include "game/worldmap/generation/WorldMapPCGSettingDatabase.h"
#include "game/worldmap/generation/WorldMapPCGVisual.h"
#include "game/worldmap/model/HexMetrics.h"
#include "game/worldmap/model/WorldMapCellModel.h"
#include "game/worldmap/model/WorldMapCellVariable.h"
#include "game/worldmap/model/WorldMapECellType.h"
#include "game/worldmap/model/WorldMapExtension.h"

namespace gearlock {

DESCRIBE(WorldMapPCGenerator) {}

static Shared<WorldMapCellModel> CellAtFlat(WorldMapCellVariable& cells, Vector2 flat) {
  return cells.GetCellData(HexMetrics::FlatCoord2HexCoord(flat.x, ToInt(flat.y)));
}

// Shape and look fall back to the database separately, so a mission may name just one of them. The
// patterns are thinned out anew at each call, even when the look stays the same.
void WorldMapPCGenerator::SetBiome(const std::string& biome, std::optional<WorldMapPCGCustomSetting> custom) {
  const WorldMapPCGSettingDatabase& database = *WorldMapPCGSettingDatabase::Get();
  _shape =
      custom && custom->PCGShapeSetting ? custom->PCGShapeSetting : database.GetRandomValidShapeData(biome).PCGSetting;
  const Ref<WorldMapPCGVisual> visual =
      custom && custom->PCGTerrainSetting ? custom->PCGTerrainSetting : database.GetRandomValidVisualData(biome).Data;
  _terrain = visual->TerrainSetting;
  _placers = visual->GetRandomizedValidPlacerData(biome);
  _custom = std::move(custom);
}

Shared<WorldMapPCGData> WorldMapPCGenerator::GenerateMap(int width, int lanes,
                                                         const Shared<WorldMapPCGData>& previous) {
  const auto graph = Make<WorldMapPCGData>(width, lanes);
  LaneGraphBuilder builder(*_shape, *graph);
  builder.EstablishDefaultRoute(previous ? std::optional(previous->endNode->yPos) : std::nullopt);
  builder.GrowBranches();
  _terrain->RandomizePerlinOffset();
  return graph;
}

// Roads and events

Vector2 WorldMapPCGenerator::DataNodePosToFlatCoord(int column, int lane, Vector2 offset) const {
  // With the defaults, lanes 0, 1 and 2 lie in rows -4, 0 and 4, and column 2 lies at 2 + 3 * 2 =
  // 8, before the offset.
  const int row = _shape->cellNodeStartLane + ToInt(offset.y) + lane * _shape->cellNodeLaneDistance;
  return {offset.x + _shape->cellNodeStartX + _shape->cellNodeXDistance * column, static_cast<float>(row)};
}

Vector2Int WorldMapPCGenerator::GetStartNodeHexCoordinate(const WorldMapPCGData& graph) const {
  // The section starts at flat x 0, where the road to the first node begins, so just the row comes
  // from the node.
  return HexMetrics::FlatCoord2HexCoord(0, ToInt(DataNodePosToFlatCoord(0, graph.startNode->yPos, {}).y));
}

void WorldMapPCGenerator::ApplyCellsWithPCG(WorldMapCellVariable& cells, Vector2 offset, WorldMapPCGData& graph,
                                            const Shared<MissionBiome>& section) const {
  const WorldEventDatabase& names = *WorldEventDatabase::Get();
  for (const WorldMapPCGNode* node : graph.GetAllActiveNodes()) {
    const Vector2 place = DataNodePosToFlatCoord(node->xPos, node->yPos, offset);
    const Shared<WorldMapCellModel> cell = CellAtFlat(cells, place);
    // The section before may have made this cell already, as part of its margin.
    cell->EventInitiated = false;
    // Whatever their type, active nodes in the last column become the edge, with an enemy. The
    // roads that reach them are laid from the nodes to the west.
    if (node->xPos == graph.width - 1) {
      cell->SetEdge(true);
      cell->AddEventProbability(names.EnemyEventName());
      continue;
    }
    // Taking off the start distance leads back to the section's offset: with an offset of 20 and a
    // distance of 2, this road runs from 20 to 22.
    if (node->xPos == 0) ApplyCellWithRoad(cells, {place.x - SectionStartExtraRoad(), place.y}, place);
    for (const WorldMapPCGNode* next : node->connectedTo)
      ApplyCellWithRoad(cells, place, DataNodePosToFlatCoord(next->xPos, next->yPos, offset));
    AddCandidates(cells, *cell, *node);
    // This has to follow AddCandidates, which removes all candidates from a node whose type has no
    // event.
    if (node->xPos == 0 && section && section->HasOpeningSectionCutscene())
      cell->AddEventProbability(names.ActionSectionStartName());
  }
  AddGiftForLonePlayer(cells);
}

void WorldMapPCGenerator::AddCandidates(WorldMapCellVariable& cells, WorldMapCellModel& cell,
                                        const WorldMapPCGNode& node) const {
  const WorldEventDatabase& names = *WorldEventDatabase::Get();
  cell.EventDetail.EventDifficultyAddition = node.difficultyAddition;
  cell.EventDetail.EventRewardValueAddition = node.rewardValueAddition;
  switch (node.nodeType) {
    case WorldMapPCGNodeType::mechanic:
      ApplyCellWithGridPatch(cells, _shape->mechanicGridPatch, cell.Coordinate.Vec2Coord());
      return cell.AddEventProbability(names.MechanicEventName());
    case WorldMapPCGNodeType::merchant:
      return cell.AddEventProbability(names.NPCEventName());
    case WorldMapPCGNodeType::relic:
      return cell.AddEventProbability(names.RelicEventName());
    case WorldMapPCGNodeType::enemyWeak:
    case WorldMapPCGNodeType::boss:
      return cell.AddEventProbability(names.EnemyEventName());
    case WorldMapPCGNodeType::enemyStrong:
      return cell.AddEventProbability(names.EnemyHardEventName());
    case WorldMapPCGNodeType::actionSectionStart:
      return cell.AddEventProbability(names.ActionSectionStartName());
    case WorldMapPCGNodeType::actionIntersection:
      return cell.AddEventProbability(names.ActionMidIntersectionName());
    case WorldMapPCGNodeType::coin:
      return cell.AddEventProbability(names.CoinName());
    default:
      return cell.RemoveAllEventProbability();
  }
}

void WorldMapPCGenerator::AddGiftForLonePlayer(WorldMapCellVariable& cells) const {
  const bool isFirstSection = WorldMapExtension::GetCurrentFinishedGeneratedSectionCount()->Value() < 1;
  // The curve serves as a switch here, not as a chance. No offset is needed in the first section;
  // with the default start of 2 the cell is at flat (0, 0).
  if (isFirstSection && CrewSize() == 1 && _shape->relicSpawnChance.Evaluate(1) > 0)
    CellAtFlat(cells, {_shape->cellNodeStartX - 2, 0})
        ->AddEventProbability(WorldEventDatabase::Get()->RelicEventName());
}

void WorldMapPCGenerator::ApplyCellWithRoad(WorldMapCellVariable& cells, Vector2 start, Vector2 end) const {
  const auto pave = [&](Vector2 flat) {
    const Shared<WorldMapCellModel> cell = CellAtFlat(cells, flat);
    cell->SetType(WorldMapECellType::Road);
    cell->SetOverrideImage(_terrain->roadTextureName);
  };
  Vector2 at = start;
  // Each row moves the road half a column east, which is one step to a neighbouring hex. From (2,
  // 0) to (5, 4) this paves (2, 0), (2.5, 1), (3, 2) and (3.5, 3); the loop below goes on with (4,
  // 4) and (5, 4).
  for (; ToInt(at.y) != ToInt(end.y); at += Vector2(0.5f, Sign(end.y - at.y))) pave(at);
  for (; at.x <= end.x; at.x += 1) pave(at);
}

void WorldMapPCGenerator::ApplyCellWithGridPatch(WorldMapCellVariable& cells, const Ref<WorldMapGridPatchData>& patch,
                                                 Vector2Int anchor) {
  if (!patch) return;
  for (const Shared<WorldMapCellModel>& stamp : patch->Grids()) {
    const Shared<WorldMapCellModel> cell = cells.GetCellData(anchor + stamp->Coordinate.Vec2Coord());
    // Empty texts in a stamp change nothing. A road takes the decoration but keeps its own tile.
    if (!stamp->DecorationPrefab.empty()) cell->DecorationPrefab = stamp->DecorationPrefab;
    if (!cell->IsRoad() && !stamp->TileSpriteOverride.empty()) cell->TileSpriteOverride = stamp->TileSpriteOverride;
  }
}

// Terrain and decorations

void WorldMapPCGenerator::ApplyCellWithBackground(WorldMapCellVariable& cells, float minFlatX) const {
  const Ref<WorldMapDecorationManager> decorations = WorldMapDecorationManager::Instance();
  List<Vector2Int> shuffled;
  for (const Shared<WorldMapCellModel>& cell : cells.WorldHexes()) {
    const Vector2Int hex = cell->Coordinate.Vec2Coord();
    // Hex x slants by half a cell per row: hex (3, -4) is at flat x 1. This makes the cut at
    // minFlatX a straight line across the rows.
    const Vector2 flat(hex.x + 0.5f * hex.y, static_cast<float>(hex.y));
    if (flat.x < minFlatX) continue;
    // The reset and the painting are finished before the first pattern is placed. Patterns reach
    // into neighbouring cells, so in a single pass a later reset would wipe out parts of them.
    cell->IsOccupied = false;
    decorations->ClearDecorationOnPos(hex);
    shuffled.Insert(Random::Current().Range(0, shuffled.Count()), hex);
    cell->SetOverrideImage(
        _terrain->GetGridImageFromPerlinValue(_terrain->GetPerlinValueAtFlatPos(flat), cell->IsRoad()));
  }

  Placements placed;
  for (const Vector2Int hex : shuffled) {
    const Shared<DecorationPlacerData> placer = DrawPlacer(cells, hex, placed);
    if (!placer) continue;
    ApplyPatternAtCoordinate(cells, placer->Pattern, hex, true);
    placed.GetOrAdd(placer->Name).Add(hex);
  }
}

Shared<DecorationPlacerData> WorldMapPCGenerator::DrawPlacer(WorldMapCellVariable& cells, Vector2Int hex,
                                                             Placements& placed) const {
  const List<HexPatternScanElement> scan = GetNearbyPatternScan(cells, hex);
  const auto fits = [&](const DecorationPlacerData& placer) {
    const List<Vector2Int>& others = placed.GetOrAdd(placer.Name);
    if (placer.LimitPerSection > 0 && others.Count() >= placer.LimitPerSection) return false;
    // Distance is the sum of the steps along both hex axes. With a minimum of 3, an equal object
    // at (2, 1) from here forbids this one, and one at (2, 2) does not.
    return placer.Pattern.IsPatternMatch(scan) && !others.Any([&](Vector2Int other) {
      return std::abs(other.x - hex.x) + std::abs(other.y - hex.y) <= placer.MinimumDistanceWithSameObject;
    });
  };

  List<Shared<DecorationPlacerData>> best;
  for (const Shared<DecorationPlacerData>& placer : _placers) {
    // Only the highest tier that fits takes part: fitting placers of tiers 1, 2 and 1 leave just
    // the 2. A lower tier gets no turn even if the draw below leaves the cell bare.
    if ((!best.IsEmpty() && placer->DecorationTier < best.First()->DecorationTier) || !fits(*placer)) continue;
    if (!best.IsEmpty() && placer->DecorationTier > best.First()->DecorationTier) best.Clear();
    best.Add(placer);
  }

  float total = 0;
  for (const Shared<DecorationPlacerData>& placer : best) total += placer->SpawnChance;
  // Up to a total of 1 the chances are absolute: with 0.2 and 0.3, half of the draws leave the
  // cell bare. Above 1 they are weights: 1 and 3 give a quarter and three quarters.
  float drawn = Random::Current().Range(0.0f, std::max(total, 1.0f));
  for (const Shared<DecorationPlacerData>& placer : best) {
    drawn -= placer->SpawnChance;
    if (drawn <= 0) return placer;
  }
  return nullptr;
}

List<HexPatternScanElement> WorldMapPCGenerator::GetNearbyPatternScan(WorldMapCellVariable& cells, Vector2Int middle) {
  constexpr int kReach = HexPattern::PATTERN_RADIUS;
  List<HexPatternScanElement> scan;
  for (int z = kReach; z >= -kReach; --z) {
    // The bounds cut the square to a hexagon: for a radius of 2, row 2 would run from -2 to 0 and
    // row 0 from -2 to 2, 19 cells in all.
    for (int x = std::max(-kReach, -kReach - z); x <= std::min(kReach, kReach - z); ++x) {
      const Shared<WorldMapCellModel> cell = cells.GetCellData(middle + Vector2Int(x, z));
      scan.Add({{x, z}, cell->GridType, cell->TileSpriteOverride, cell->IsOccupied});
    }
  }
  return scan;
}

void WorldMapPCGenerator::ApplyPatternAtCoordinate(WorldMapCellVariable& cells, const HexPattern& pattern,
                                                   Vector2Int anchor, bool force) {
  const Ref<WorldMapDecorationManager> decorations = WorldMapDecorationManager::Instance();
  Ref<SceneObject> mainObject;
  List<Vector2Int> takenWithoutObject;
  for (const HexPatternElement& element : pattern.patternElements) {
    const Vector2Int hex = anchor + element.position;
    const Shared<WorldMapCellModel> cell = cells.GetCellData(hex.x, hex.y, false);
    // Force overrides occupation just for elements that take space themselves; others still leave
    // a taken cell alone.
    if (!cell || (cell->IsOccupied && !(force && element.isSpaceOccupied))) continue;

    // Cells of another type, such as roads, keep their tile and get no object, but an element that
    // takes space still marks them as occupied.
    const bool isGround = cell->GridType == WorldMapECellType::Empty;
    const bool spawns = isGround && !element.objectSpawned.empty();
    if (isGround && !element.tileOverride.empty()) cell->SetOverrideImage(element.tileOverride);
    if (spawns) cell->Drain();
    const Ref<SceneObject> spawned = spawns ? decorations->Place(element.objectSpawned, hex) : nullptr;
    if (!element.isSpaceOccupied) continue;
    cell->IsOccupied = true;
    if (!spawns) takenWithoutObject.Add(hex);
    // The first object on an element that takes space stands for the whole pattern. Cells without
    // an object may come before it, so they are collected and handed over at the end.
    if (!mainObject) mainObject = spawned;
  }
  if (mainObject) decorations->SetDecoration(mainObject, takenWithoutObject);
}

}  // namespace gearlock
