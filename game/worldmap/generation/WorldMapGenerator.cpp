/*
 * Lays the mission's map into the shared cell data, section by section, and fills it with events.
 * A new map resets the state of the mission and builds section 1; each later section is appended
 * at the last edge column. Within a section the order is fixed: roads, from the procedural graph
 * or from a stored drawing, then the road onward, the background, the events, and last the
 * finished count. Only the host or an offline player generates. On a client, the network code at
 * the end switches the instantiation of tiles and decorations on and off.
 */
#include "game/worldmap/generation/WorldMapGenerator.h"

#include "engine/object/Describe.h"
#include "engine/object/Log.h"
#include "game/core/observable/Variables.h"
#include "game/core/util/RandomItem.h"
#include "game/core/util/SmartRandom.h"
#include "game/data/definitions/MissionBiome.h"
#include "game/data/definitions/MissionData.h"
#include "game/data/definitions/MissionSingle.h"
#include "game/data/definitions/NPCData.h"
#include "game/data/definitions/TankVariable.h"
#include "game/data/definitions/WorldMapSectionData.h"
#include "game/data/registry/GlobalConstant.h"
#include "game/data/registry/VariableGetter.h"
#include "game/session/Role.h"
#include "game/session/matchmaking/NetworkSceneTransition.h"
#include "game/session/spawn/BatchedPrefabNetworkInstantiatorManager.h"
#include "game/session/spawn/PrefabDatabase.h"
#include "game/worldmap/decoration/WorldMapDecorationManager.h"
#include "game/worldmap/generation/WorldMapPCGSetting.h"
#include "game/worldmap/generation/WorldMapPCGenerator.h"
#include "game/worldmap/model/HexMetrics.h"
#include "game/worldmap/model/MapEventInitiator.h"
#include "game/worldmap/model/WorldMapCellModel.h"
#include "game/worldmap/model/WorldMapCellVariable.h"
#include "game/worldmap/model/WorldMapEventModel.h"
#include "game/worldmap/model/WorldMapExtension.h"
#include "game/worldmap/options/WorldFactionEffectController.h"

namespace gearlock {

DESCRIBE(WorldMapGenerator) {
  FIELDS(_mapProceduralGenerator, _gridDatabase, _decorationDatabase);
  REQUIRED(_mapProceduralGenerator);
  OPERATIONS(NewMap, NewSection, CleanMap, EnabledNetworkMap);
}

static WorldMapCellVariable& Cells() { return *VariableGetter::GetWorldMapData(); }
static IntVariable& FinishedSections() { return *WorldMapExtension::GetCurrentFinishedGeneratedSectionCount(); }

void WorldMapGenerator::OnDestroyed() {
  // The cells live outside this object and would go on reporting a generated map after it is gone.
  if (const Ref<WorldMapCellVariable> cells = VariableGetter::GetWorldMapData()) {
    cells->Generated = false;
    cells->ClearWorldHexes();
  }
}

bool WorldMapGenerator::HasGenerated() const { return Cells().Generated; }

void WorldMapGenerator::CleanMap() {
  if (WorldMapDecorationManager::IsInstanceAvailable()) WorldMapDecorationManager::Instance()->ClearDecorations();
  Cells().ClearWorldHexes();
  // NewSection derives its number from this count, so zero makes the next section number 1.
  FinishedSections().SetValue(0);
  WorldMapEventModel::LastWorldMapEventExecuted = Shared<WorldMapEventModel>();
}

void WorldMapGenerator::NewMap() {
  CleanMap();
  _sectionFilter.Clear();
  _sectionFilter.SetupMap(*VariableGetter::GetCurrentMission());
  Cells().Init();
  // Without a previous graph, the first section does not carry on from the roads of an earlier
  // map.
  _previousProceduralData = nullptr;
  _enemyGenerator = WorldMapEnemyGenerator(MissionData::Current().BiomeTypes());
  // Needs the section filter, the cells and the enemy generator in their fresh state. The spawn
  // coordinate is set while the section is laid, so the tank can be positioned only afterwards. On
  // a client this call lays nothing, but the lines after it still run.
  NewSection();
  VariableGetter::GetTankPosition()->SetValue({Cells().TankSpawnCoordinate.x, 0, Cells().TankSpawnCoordinate.y});
  Cells().Generated = true;
}

void WorldMapGenerator::NewSection() {
  if (Role::IsHostOrOffline()) GenerateNewSection(Cells().LastEdgeX, FinishedSections().Value() + 1);
}

// Sections are numbered from 1 here, while the mission's section data is indexed from 0, hence the
// number - 1 wherever that data is fetched.
void WorldMapGenerator::GenerateNewSection(int startColumn, int number) {
  WorldMapCellVariable& cells = Cells();
  const GlobalConstant& constants = *GlobalConstant::instance();
  // SetUpAllEvent later asks the same filter for its current biome, so the filter has to move on
  // before anything of the section is made.
  const Shared<WorldMapSectionData> entry = _sectionFilter.IntoNewSection()->data;
  const bool isLast = number == MissionData::Current().MissionLength();

  const Shared<MissionBiome> section = MissionData::Current().GetMissionSectionData(number - 1);
  _mapProceduralGenerator->SetBiome(entry->Biome(), section ? std::optional(section->CustomSetting()) : std::nullopt);
  // Laying the roads also records the section's bounds, which the zoomed-out view below reads. The
  // coordinate stored here is the origin from which PaintDrawnScenery places its hexes.
  cells.SetSpawnCoordinate(entry->IsProcedural() ? LayRoads(startColumn, number)
                                                 : LayDrawnRoads(*entry, startColumn, number));
  // The view reaches half way into the intersection, or over the whole mission item road in the
  // last section.
  const float roadAfter = isLast ? constants.WorldGetMissionItemRoadLength : constants.WorldIntersectionLength * 0.5f;
  cells.SetZoomoutData(entry->ZoomoutOffset(), entry->ZoomoutOrtoSize(),
                       cells.CurrentSectionMinFlatCoord - Vector2(1.5f, 2.5f),
                       cells.CurrentSectionMaxFlatCoord + Vector2(roadAfter + 1.5f, 3.5f));
  WorldMapExtension::GetCurrentMapName()->SetValue(entry->MapName());
  WorldMapExtension::GetCurrentBiomeVariable()->SetValue(entry->Biome());

  // A last section without a mission item gets no road beyond its end.
  if (!isLast)
    cells.AddIntersectionCells(section);
  else if (MissionData::Current().HasMissionItem())
    cells.AddItemMissionRoad();
  // The first section paints what lies behind the start as well.
  _mapProceduralGenerator->ApplyCellWithBackground(cells, startColumn - (number == 1 ? 10.55f : 0.55f));
  if (!entry->IsProcedural()) PaintDrawnScenery(*entry);
  cells.CalculateSize(cells.WorldHexes());
  SetUpAllEvent(number);
  if (number == 1) cells.AddStartBase();

  OnSectionCreated();
  // Raised last, so whoever reads the count finds the section complete. The maximum keeps it from
  // falling when a lower number is generated again.
  FinishedSections().SetValue(std::max(FinishedSections().Value(), number));
}

// Records the section's bounds and creates empty cells around them, with 5 rows to spare below and
// 7 above. It must run before any road is laid, because it also empties every existing cell from
// the start column on.
void WorldMapGenerator::ClearGround(Vector2 first, Vector2 last, int startColumn, int number) {
  WorldMapCellVariable& cells = Cells();
  const GlobalConstant& constants = *GlobalConstant::instance();
  cells.CurrentSectionMinFlatCoord = first;
  cells.CurrentSectionMaxFlatCoord = last;
  // Only the recorded bounds grow by the mission item road; the range of cells below still works
  // from the bounds passed in.
  if (number == MissionData::Current().MissionLength())
    cells.CurrentSectionMaxFlatCoord.x +=
        constants.WorldGetMissionItemRoadLength + constants.WorldGetMissionAverageXOffset;

  const int behindStart = number == 1 ? 8 : 0;  // so that the country does not begin where the road does
  cells.GenerateEmptyRange({FloorToInt(first.x) - behindStart, FloorToInt(first.y - 5)},
                           {CeilToInt(last.x) + constants.WorldIntersectionLength, CeilToInt(last.y + 7)});
  // The view has drawn the road of the section before on to the edge of the map.
  for (const Shared<WorldMapCellModel>& cell : cells.WorldHexes())
    if (cell->Coordinate.x + cell->Coordinate.z / 2 >= startColumn) cell->GridType = WorldMapECellType::Empty;
}

Vector2Int WorldMapGenerator::LayRoads(int startColumn, int number) {
  WorldMapPCGenerator& generator = *_mapProceduralGenerator;
  const Shared<MissionBiome> section = MissionData::Current().GetMissionSectionData(number - 1);
  const Ref<WorldMapPCGSetting> shape = section ? section->CustomSetting().PCGShapeSetting : nullptr;
  // A section without a shape of its own gets 8 columns and 3 lanes.
  const Vector2Int size = shape ? shape->mapSize : Vector2Int(8, 3);

  const Vector2 offset(static_cast<float>(startColumn), 0);
  // The graph of the section before goes in and the new one takes its place, ready to be handed to
  // the next section.
  _previousProceduralData = generator.GenerateMap(size.x, size.y, _previousProceduralData);
  // The first corner is moved back by the extra road at the start, so that this stretch lies
  // within the section's bounds too.
  ClearGround(generator.DataNodePosToFlatCoord(0, 0, offset) - Vector2(generator.SectionStartExtraRoad(), 0),
              generator.DataNodePosToFlatCoord(size.x - 1, size.y - 1, offset), startColumn, number);
  generator.ApplyCellsWithPCG(Cells(), offset, *_previousProceduralData, section);
  return generator.GetStartNodeHexCoordinate(*_previousProceduralData);
}

Vector2Int WorldMapGenerator::LayDrawnRoads(WorldMapSectionData& drawn, int startColumn, int number) {
  WorldMapCellVariable& cells = Cells();
  // Later sections start in the row where the last road ended, so that the two roads meet.
  const int row = number == 1 ? 0 : cells.LastRoadPosition().y;
  const Vector2Int start = HexMetrics::FlatCoord2HexCoord(static_cast<float>(startColumn), row);

  constexpr float kLeastHalfHeight = 4;  // as of three lanes, for which the overview is made
  // The rows span at least -4 to 4 and grow only where roads go further: roads from row -6 to row
  // 2 give -6 to 4.
  Vector2 first(static_cast<float>(startColumn), -kLeastHalfHeight), last(first.x, kLeastHalfHeight);
  for (const Shared<WorldMapCellModel>& stored : drawn.Grids()) {
    if (!stored->IsRoad()) continue;
    const Vector2 hex = start + stored->Coordinate.Vec2Coord();
    first.y = std::min(first.y, hex.y);
    // A hex's flat column is its x plus half its row, so hex (4, 2) counts as column 5.
    last = {std::max(last.x, hex.x + hex.y / 2), std::max(last.y, hex.y)};
  }
  ClearGround(first, last, startColumn, number);

  for (const Shared<WorldMapCellModel>& stored : drawn.Grids()) {
    WorldMapCellModel& cell = *cells.GetCellData(start + stored->Coordinate.Vec2Coord());
    cell.SetType(stored->GridType);
    cell.Height = stored->Height;
    cell.IsEdge = stored->IsEdge;
    cell.EventDetail = stored->EventDetail;
    // SetUpAllEvent passes over initiated cells, so the flag is cleared to have the drawn event
    // made.
    cell.EventInitiated = false;
  }
  return start;
}

void WorldMapGenerator::PaintDrawnScenery(WorldMapSectionData& drawn) {
  for (const Shared<WorldMapCellModel>& stored : drawn.Grids()) {
    // Stored coordinates are relative to the start hex. LayDrawnRoads returned that hex and it was
    // kept as the spawn coordinate, so scenery and roads share one origin.
    const Vector2Int hex = Cells().TankSpawnCoordinate + stored->Coordinate.Vec2Coord();
    const Shared<WorldMapCellModel> cell = Cells().GetCellData(hex);
    if (!stored->DecorationPrefab.empty()) {
      cell->Drain();
      WorldMapDecorationManager::Instance()->Place(stored->DecorationPrefab, hex);
    }
    if (!stored->TileSpriteOverride.empty()) cell->SetOverrideImage(stored->TileSpriteOverride);
  }
}

// Events

void WorldMapGenerator::SetUpAllEvent(int number) {
  WorldMapCellVariable& cells = Cells();
  SmartRandom<Ref<NPCData>> characters(WorldMapNPCModel::GetValidNPC(_sectionFilter.GetCurrentBiome()));
  cells.ForAllHexCells([&](Shared<WorldMapCellModel> cell) {
    // The walk covers the cells of earlier sections as well; an event already initiated is left as
    // it is.
    if (cell->EventInitiated) return;
    cell->SetEvent();
    const Shared<WorldMapEventModel> event = cell->CellEvent;
    if (const auto enemy = event.As<WorldMapEnemyEventModel>()) {
      // The edge cell holds the boss. If no tank can be found, the cell loses its event instead of
      // keeping an enemy without a tank.
      if (!SetUpEnemy(*enemy, cell->IsEdge, number)) cell->SetEvent(nullptr);
    } else if (const auto action = event.As<WorldMapActionModel>()) {
      action->SetupTargetSection(number - 1);
    } else if (const auto visit = event.As<WorldMapNPCEventModel>(); visit && !event.As<WorldMapCoinEventModel>()) {
      // A mechanic keeps the character it came with, while other visits draw one valid for the
      // biome. Coin events are left out of this branch altogether, and a visit that ends up with
      // no character is removed.
      if (!event.As<WorldMapMechanicEventModel>()) visit->SetNPC(characters.RandomPick());
      if (!visit->GetNPC()) return cell->SetEvent(nullptr);
      WorldMapPCGenerator::ApplyCellWithGridPatch(cells, visit->GetNPC()->GridPatchData, cell->Coordinate.Vec2Coord());
    }
  });
}

// Completes an enemy event in place. False means that no tank was found, and the caller then
// discards the event.
bool WorldMapGenerator::SetUpEnemy(WorldMapEnemyEventModel& enemy, bool isBoss, int number) {
  const int index = number - 1;
  const Shared<MissionBiome> section = MissionData::Current().GetMissionSectionData(index);
  // The boss flag and the difficulty have to be set before ChooseTank, which reads both.
  enemy.SetIsBoss(isBoss);
  if (isBoss && section) enemy.SetDifficultyAddition(enemy.DifficultyAddition() + section->BonusBossAIDifficulty());

  const List<std::string> powers = WorldFactionEffectController::GetAllPossibleLevelModifier();
  const bool isNamedBoss = isBoss && section && section->IsOverrideBoss();
  // Half of the enemies try for a faction's power, except bosses that the section names. An empty
  // string tells ChooseTank that no power is wanted.
  const bool wantsPower = !powers.IsEmpty() && !isNamedBoss && Random::Current().Range(0, 100) < 50;
  const Ref<TankVariable> tank = ChooseTank(enemy, index, wantsPower ? RandomItem(powers) : std::string());
  if (!tank) {
    Logger::Log(std::string("fail making enemy event ") + (isBoss ? "boss" : "normal"));
    return false;
  }

  // In the battle the section's own modifiers would take the power's place.
  if (section && !(isBoss ? section->StageModifiersOnBoss() : section->StageModifiersOnNormalEnemy()).IsEmpty())
    enemy.SetLevelModifier("");

  enemy.SetEnemy(tank->GetID());
  enemy.SetSection(index);
  const WorldMapPCGenerator& generator = *_mapProceduralGenerator;
  const EnemyDrop drop = _enemyGenerator.GetDropType(
      *tank, isBoss && number >= MissionData::Current().MissionLength(), enemy.RewardValueAddition(),
      {generator.IsAllowProjectileDrop(), generator.IsAllowModDrop(), generator.IsAllowMachineDrop()});
  enemy.SetDrop(drop.projectileCount, drop.modCount, drop.isMachine);
  WorldMapPCGenerator::ApplyCellWithGridPatch(Cells(), tank->GridPatchData(), enemy.Coordinates().Vec2Coord());
  return true;
}

// Tries AI indices in order of preference and leaves the enemy with the index of the last try. For
// section index 2 and an addition of 1 the index is 3: with a power it first tries 2 and lowers
// the addition to 0 on success, otherwise it tries 3.
Ref<TankVariable> WorldMapGenerator::ChooseTank(WorldMapEnemyEventModel& enemy, int sectionIndex,
                                                const std::string& levelModifier) {
  const auto pick = [&](int aiIndex) {
    enemy.SetOverrideAIIndex(aiIndex);
    // An index above the section's own asks for a hard tank, unless the enemy is a boss, which has
    // its own list. In the example above, 3 is hard while 2 is normal.
    return _enemyGenerator.TryGetRandomEnemy(aiIndex > sectionIndex, enemy.IsBoss(), sectionIndex, aiIndex);
  };
  const int aiIndex = sectionIndex + enemy.DifficultyAddition();
  // A faction's power stands in for one step of difficulty.
  if (const Ref<TankVariable> tank = !levelModifier.empty() && aiIndex > 0 ? pick(aiIndex - 1) : nullptr) {
    // The addition and the power change only once a tank is found, so a failed try leaves the
    // enemy at full difficulty and without a power.
    enemy.SetDifficultyAddition(enemy.DifficultyAddition() - 1);
    enemy.SetLevelModifier(levelModifier);
    return tank;
  }
  if (const Ref<TankVariable> tank = pick(aiIndex)) return tank;
  // A negative index is raised to 0 for a last try: section index 1 with an addition of -2 gives
  // -1, then 0.
  return pick(std::max(aiIndex, 0));
}

// Clients

void WorldMapGenerator::EnabledNetworkMap() {
  if (MapEventInitiator::Instance) MapEventInitiator::Instance->SpawnMapEvent();
}

void WorldMapGenerator::SetActiveNetworkWorldMap(bool isActive) {
  if (!Role::IsClient()) return;
  for (const Ref<PrefabDatabase>& database : {_gridDatabase, _decorationDatabase}) {
    const auto manager = BatchedPrefabNetworkInstantiatorManager::Instances->Get(database);
    // A database without a registered manager is skipped, and the other one is still switched.
    if (!manager) continue;
    manager->SetActiveParent(isActive);
    // The callback copies the state and the name, so it does not depend on this object or the loop
    // variable. It checks the role and the transition instance again, since either may have
    // changed by the time it is called.
    manager->SetAllowClientInstantiation(isActive, [isActive, name = database->Name()] {
      if (NetworkSceneTransition::Instance && Role::IsClient())
        NetworkSceneTransition::Instance->RPC_ClientNotifyWorldInstantiated(Role::LocalPlayer(), isActive, name);
    });
  }
}

}  // namespace gearlock
