/*
 * Builds the scene objects of the world map from its model. Invalidate draws when there is a model
 * and cleans when there is none. Draw first has the model add empty cells around the road, then
 * gives the cells their views and biomes, and places events and section triggers. Views are
 * remembered by coordinate and events by model, so a later draw reuses them until Clean forgets
 * both.
 */
#include "game/worldmap/view/WorldMapView.h"

#include "engine/object/Describe.h"
#include "game/core/events/GameEvent.h"
#include "game/core/observable/Variables.h"
#include "game/core/util/TransformExtension.h"
#include "game/data/registry/GlobalConstant.h"
#include "game/data/registry/VariableGetter.h"
#include "game/data/registry/zuEventMonitor.h"
#include "game/worldmap/decoration/WorldMapDecorationManager.h"
#include "game/worldmap/events/WorldMapEventController.h"
#include "game/worldmap/model/MapEventInitiator.h"
#include "game/worldmap/model/WorldMapCellModel.h"
#include "game/worldmap/model/WorldMapCellVariable.h"
#include "game/worldmap/model/WorldMapECellType.h"
#include "game/worldmap/model/WorldMapEventModel.h"
#include "game/worldmap/view/WorldMapCellView.h"
#include "game/worldmap/view/WorldMapTriggerViews.h"

namespace gearlock {

DESCRIBE(WorldMapView) {
  FIELDS(_gridParent, _eventsParent, _UI_Tutorial);
  REQUIRED(_gridParent, _eventsParent);
}

void WorldMapView::OnEnabled() {
  WorldMapDecorationManager::Instance();
  VariableGetter::GetWoldMapViewEnabledTrigger()->Raise();
  zuEventMonitor::IsWorldMapVisible = true;
}

void WorldMapView::OnDisabled() {
  RaiseIfSet(VariableGetter::GetWoldMapViewDisabledTrigger());
  if (_UI_Tutorial)
    for (const Ref<SceneObject>& overlay : _UI_Tutorial->Children()) overlay->SetActive(false);
  zuEventMonitor::IsWorldMapVisible = false;
}

void WorldMapView::Invalidate() {
  if (Model())
    Draw(*Model());
  else
    Clean();
  BaseView::Invalidate();
}

void WorldMapView::Clean() {
  DestroyChildren(_eventsParent);
  // Section triggers are destroyed, while cells are emptied and go back to the grid. Views come
  // from ViewOf, which runs after Draw has made _cellGenerator, so it is set whenever there is a
  // cell to return.
  for (const Ref<SceneObject>& child : _gridParent->Children()) {
    if (child->Find<WorldMapTriggeredAreaView>()) {
      Destroy(child);
    } else if (const Ref<WorldMapCellView> cell = child->Find<WorldMapCellView>()) {
      cell->ClearValidateEvent();
      cell->Clean();
      _cellGenerator->ReturnCell(child);
    }
  }
  _drawnEvents.Clear();
  _hexCellDict.Clear();
  // Makes the next Draw fill in the ground behind the start again.
  _empty = true;
}

void WorldMapView::Draw(const WorldMapModel& map) {
  if (!_cellGenerator) _cellGenerator = Make<HexGrid>("World/Prefab_WorldMap_Grid", _gridParent);
  WorldMapCellVariable& cells = map.Cells();
  // Has to come before the loop, so that the cells it adds get their views in the same pass.
  AddMargins(map);
  cells.ForAllHexCells([&](Shared<WorldMapCellModel> cell) {
    // Land of earlier sections keeps its look: drawn again, it would take on the biome that is
    // current now. Without a view, as after Clean, it is still drawn.
    const bool isOfEarlierSection = cell->GetTrueCoordinate().x < cells.CurrentSectionMinFlatCoord.x;
    if (isOfEarlierSection && _hexCellDict.Contains(cell->Coordinate.Vec2Coord())) return;
    const Ref<WorldMapCellView> view = ViewOf(*cell);
    view->ClearValidateEvent();
    // Before Init, so that the view is handed a cell with its biome and road already settled.
    ChooseBiome(map, *cell);
    view->Init(cell);
    if (cell->CellEvent) DrawEvent(*cell);
  });
  if (!map.IsFinalSection() && cells.CurrentIntersectionStartGrid()) {
    AddSectionTrigger("Enter", *cells.CurrentIntersectionStartGrid(), VariableGetter::GetOnEnterIntersectionTrigger());
    AddSectionTrigger("Exit", *cells.CurrentIntersectionEndGrid(), VariableGetter::GetOnExitIntersectionTrigger());
  }

  _empty = false;
  if (_UI_Tutorial) _UI_Tutorial->SetActive(true);
  if (MapEventInitiator::Instance) MapEventInitiator::Instance->SerializeEventData_();
}

void WorldMapView::AddMargins(const WorldMapModel& map) const {
  WorldMapCellVariable& cells = map.Cells();
  // As far as the widest screen sees from the start, and from where the tank can get to: the road's end, or the boss.
  constexpr int kColumnsSeen = 22, kColumnsSeenBehind = 16, kRowsSeen = 11;
  const int height = cells.GridSize.y;
  // Only for an empty view, as this strip lies behind the start. The halves are whole numbers: a
  // height of 9 gives rows -4 to 4.
  if (_empty) cells.GenerateEmptyRange({-kColumnsSeenBehind, -(height / 2)}, {0, height / 2});
  // With an edge at 60 and an intersection 10 long, the last stop is 50 and cells are filled from
  // column 50 to 72. In the final section nothing is taken off, so it is 60 to 82.
  const int lastStop =
      cells.LastEdgeX - (map.IsFinalSection() ? 0 : GlobalConstant::instance()->WorldIntersectionLength);
  cells.GenerateEmptyRange({lastStop, -kRowsSeen}, {lastStop + kColumnsSeen, kRowsSeen});
}

void WorldMapView::ChooseBiome(const WorldMapModel& map, WorldMapCellModel& cell) const {
  const Shared<WorldMapCellModel> border = map.IsFinalSection() ? nullptr : map.Cells().CurrentIntersectionStartGrid();
  const bool isBetweenSections = border && cell.GetTrueCoordinate().x >= border->GetTrueCoordinate().x;
  // The range gives 0 or 1, so from the border on each cell has an even chance of the next biome,
  // and the two lands mingle. Cells before the border keep the current biome and draw no random
  // number.
  const bool showsNext = isBetweenSections && Random::Current().Range(0, 2) == 1;
  cell.SetBiome((showsNext ? VariableGetter::GetNextBiome() : VariableGetter::GetCurrentBiomeID())->Value());
  // Carries the road on through the intersection, along the row of the border cell.
  if (isBetweenSections && cell.Coordinate.z == border->Coordinate.z) cell.GridType = WorldMapECellType::Road;
}

Ref<WorldMapCellView> WorldMapView::ViewOf(const WorldMapCellModel& cell) {
  // A reference into the dictionary, so assigning a new view below also stores it for later draws.
  Ref<WorldMapCellView>& view = _hexCellDict.GetOrAdd(cell.Coordinate.Vec2Coord());
  if (!view) view = _cellGenerator->CreateCell(cell.Coordinate.x, cell.Coordinate.z, false)->Find<WorldMapCellView>();
  return view;
}

void WorldMapView::AddSectionTrigger(const std::string& name, const WorldMapCellModel& cell, Ref<GameEvent> event) {
  const Ref<SceneObject> trigger = NewObject(name + " Section Trigger", _gridParent);
  trigger->SetPosition(cell.GetTransformPosition());
  trigger->Add<WorldMapTriggeredAreaView>()->Setup(event, 2);
}

void WorldMapView::DrawEvent(const WorldMapCellModel& cell) {
  const Shared<WorldMapEventModel> event = cell.CellEvent;
  // Set before the copy is made, which is placed at this position.
  event->SetTransformPosition(cell.GetTransformPosition());
  // Cells of the current section pass here on each draw, so the list keeps an event from getting a
  // second object. It is noted before loading, so a missing template is warned of once until
  // Clean.
  if (const std::string path = event->GetPrefabPath(); !path.empty() && !_drawnEvents.Contains(event)) {
    _drawnEvents.Add(event);
    if (const auto original = AssetStore::Load<WorldMapEventController>(path))
      Copy(original, {.parent = _eventsParent, .position = event->TransformPosition})->Init(event);
    else
      LogWarning("There is no template " + path);
  }
  Model()->Cells().SetPatternOnRoadEndGrid(event->GetPatternOnMapName(), cell.Coordinate.Vec2Coord(), {}, true);
}

}  // namespace gearlock
