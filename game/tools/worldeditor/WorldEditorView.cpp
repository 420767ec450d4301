/*
 * Shows the hex map of the selected section and writes edits back to it. Invalidate clears the
 * previous map, fills the shared map variable from stored or generated cells, and creates a view
 * for each cell. Those views report through OnGridChanged and OnGridDeleted, which update the
 * section's cell list by coordinate and then auto-save. Meanwhile OnUpdate publishes the cell
 * under the pointer through shared variables, from which the pickers take their target.
 */
#include "game/tools/worldeditor/WorldEditorView.h"

#include "engine/input/Input.h"
#include "engine/render/Camera.h"
#include "engine/ui/Button.h"
#include "engine/ui/EventSystem.h"
#include "game/core/util/TransformExtension.h"
#include "game/data/registry/VariableGetter.h"
#include "game/tools/worldeditor/CellModelVariable.h"
#include "game/tools/worldeditor/WorldMapCellViewEditor.h"
#include "game/worldmap/decoration/WorldMapDecorationManager.h"
#include "game/worldmap/generation/WorldMapPCGenerator.h"
#include "game/worldmap/model/HexMetrics.h"
#include "game/worldmap/view/HexGrid.h"

namespace gearlock {

DESCRIBE(WorldEditorView) {
  FIELDS(_gridParent, _backButton, _proceduralGenerator);
  REQUIRED(_gridParent, _backButton, _proceduralGenerator);
}

void WorldEditorView::SetBackButton(Callback<void()> backAction) { _backButton->onClick += std::move(backAction); }

void WorldEditorView::Clean() {
  // Taking the section out makes a second call do nothing, so both Invalidate and OnDisabled may
  // call this. During destruction the section is still let go, but the shared variables and the
  // scene are left alone.
  if (!std::exchange(_section, nullptr) || IsBeingDestroyed()) return;
  VariableGetter::GetWorldEditorSelectedTile()->SetValue(nullptr);
  VariableGetter::GetWorldEditorHoveredTile()->SetValue(nullptr);
  VariableGetter::GetWorldMapData()->ClearWorldHexes();
  WorldMapDecorationManager::Instance()->ClearDecorations();
  DestroyChildren(_gridParent);
}

void WorldEditorView::Invalidate() {
  Clean();
  if (!Model()) return;
  const bool isProcedural = Model()->GetCurrentSectionData()->IsProcedural();
  // A procedural section is held as a copy, and its cells come from the generator instead of the
  // stored list.
  _section = isProcedural ? Model()->GetCurrentSectionDataCopy() : Model()->GetCurrentSectionData();

  WorldMapCellVariable& map = *VariableGetter::GetWorldMapData();
  map.ClearWorldHexes();
  if (isProcedural)
    Generate(map);
  else
    PlaceStoredCells(map);
  map.GenerateEmptyRange({0, -25}, {50, 25});

  HexGrid grid("World/Prefab_WorldMap_Grid_Editor", _gridParent);
  map.ForAllHexCells([&](Cell cell) {
    cell->Biome = _section->Biome();
    const auto view = grid.CreateCell(cell->Coordinate.x, cell->Coordinate.z, false)->Find<WorldMapCellViewEditor>();
    view->Init(cell, {this, &Self::OnGridChanged}, {this, &Self::OnGridDeleted});
  });
}

void WorldEditorView::PlaceStoredCells(WorldMapCellVariable& map) {
  map.SetGrids(_section->Grids(), {});
  // Pasted copies lack these, and an edit stores the copy.
  for (const Cell& stored : _section->Grids()) {
    const Cell placed = map.GetCellData(stored->Coordinate.Vec2Coord());
    placed->Height = stored->Height;
    placed->EventDetail = stored->EventDetail;
  }
}

void WorldEditorView::Generate(WorldMapCellVariable& map) {
  _proceduralGenerator->SetBiome(_section->Biome());
  _proceduralGenerator->ApplyCellsWithPCG(map, {}, *_proceduralGenerator->GenerateMap(8, 3), nullptr);
  _proceduralGenerator->ApplyCellWithBackground(map, -100);
}

void WorldEditorView::OnUpdate() {
  const Cell cell = CellUnderPointer();
  // Off the map, both variables keep their last cell.
  if (!cell) return;
  // A cell becomes the selected one only in the frame when button 1 goes down. In other frames it
  // becomes the hovered one, and so does the start point even on a click.
  const bool selects = Input::Current().GetMouseButtonDown(1) && !cell->IsStartPoint;
  (selects ? VariableGetter::GetWorldEditorSelectedTile() : VariableGetter::GetWorldEditorHoveredTile())
      ->SetValue(cell);
}

WorldEditorView::Cell WorldEditorView::CellUnderPointer() const {
  const Ref<Camera> camera = Camera::Main();
  const Ref<EventSystem> screens = EventSystem::Current();
  if (!_section || !camera || (screens && screens->IsPointerOverScreen())) return nullptr;
  const Vector2 pointer = Input::Current().MousePosition();
  const Ray ray = camera->ScreenPointToRay({pointer.x, pointer.y, 0});
  // From above, only a ray that points down can meet the ground at y = 0. The test also keeps a
  // zero out of the division below.
  if (ray.direction.y >= 0) return nullptr;
  // The distance along the ray to the ground: from height 10 with a direction.y of -0.5 it is 20.
  const Vector2Int hex = HexMetrics::WorldPos2HexCoord(ray.At(-ray.origin.y / ray.direction.y));
  return VariableGetter::GetWorldMapData()->GetCellData(hex.x, hex.y, false);
}

int WorldEditorView::IndexOfRecorded(const Cell& cell) const {
  // Compares coordinates, not pointers, because the cell on the map and the recorded one can be
  // different objects.
  return _section->Grids().FindIndex([&](const Cell& recorded) { return recorded->Coordinate == cell->Coordinate; });
}

void WorldEditorView::OnGridChanged(Cell updatedGrid) {
  // Replacing a cell that is already recorded keeps one entry per coordinate, however often it is
  // edited.
  if (const int index = IndexOfRecorded(updatedGrid); index >= 0)
    _section->Grids()[index] = updatedGrid;
  else
    _section->Grids().Add(updatedGrid);
  Model()->AutoSave();
}

void WorldEditorView::OnGridDeleted(Cell deletedGrid) {
  if (deletedGrid->IsStartPoint) return;  // no tool could mark another one
  _section->Grids().RemoveWhere([&](const Cell& recorded) { return recorded->Coordinate == deletedGrid->Coordinate; });
  Model()->AutoSave();
}

}  // namespace gearlock
