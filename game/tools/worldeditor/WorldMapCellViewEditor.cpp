/*
 * Draws one cell of the section editor and passes its dirty and clear events to the notices given
 * to Init. Invalidate rebuilds the tile, the decoration, the event text and the object's name from
 * the cell, so a redraw does not depend on what was shown before.
 */
#include "game/tools/worldeditor/WorldMapCellViewEditor.h"

namespace gearlock {

DESCRIBE(WorldMapCellViewEditor) {
  FIELDS(_eventText, _tileInfoColor);
  REQUIRED(_eventText, _tileInfoColor);
}

void WorldMapCellViewEditor::Init(Shared<WorldMapCellModel> cell, Notice onUpdated, Notice onDeleted) {
  Bind(cell);
  // Reads the model when the event fires. Capturing the shared cell here would make it hold a
  // reference to itself.
  cell->OnDirty += {this, [this, onUpdated] { onUpdated(Model()); }};
  cell->OnClear += {this, [this, onDeleted] { onDeleted(Model()); }};
}

void WorldMapCellViewEditor::OnDisabled() {
  // The cell can outlive this view, and the callbacks from Init hold a pointer to the view.
  if (Model()) Model()->ClearDelegateEvent();
}

void WorldMapCellViewEditor::Invalidate() {
  const Shared<WorldMapCellModel> cell = Model();
  if (!cell) return;
  SetCellVisual(*cell);
  SetDecorationPrefab(*cell);
  _eventText->SetText(cell->GetAllProbability());
  _eventText->SetActive(!_eventText->GetText().empty());
  GetObject().SetName(FormatPattern("[{0},{1}]{2}{3}", cell->Coordinate.x, cell->Coordinate.z,
                                    cell->IsOccupied ? "O" : "-", cell->DecorationPrefab));
  // Blue marks an edge and green a start point. A cell that is both shows blue.
  _tileInfoColor->SetColor(cell->IsEdge ? Color(0, 0, 0.8f, 0.8f) : Color(0, 0.8f, 0, 0.8f));
  _tileInfoColor->SetActive(cell->IsEdge || cell->IsStartPoint);
  BaseView::Invalidate();
}

std::string WorldMapCellViewEditor::GetTileName(const WorldMapCellModel& cell) {
  const bool isEmpty = cell.GridType == WorldMapECellType::Empty;
  if (cell.TileSpriteOverride.empty())
    return isEmpty ? "EditorHex/HexGrid-random-empty" : "EditorHex/HexGrid-random-road";
  // An override of "a" gives "Empty/a" on an empty cell and "Road/a" on one of another type.
  return (isEmpty ? "Empty/" : "Road/") + cell.TileSpriteOverride;
}

void WorldMapCellViewEditor::SetCellVisual(WorldMapCellModel& cell) {
  cell.SetTransform(&GetObject());
  if (_tile) Destroy(_tile);
  _tile = NewObject("tileParent", &GetObject());
  const Ref<SceneObject> piece = AssetStore::Load<SceneObject>("World/Hexgrid/" + GetTileName(cell));
  if (!piece) return;
  // A road gets one piece whatever its height. Another cell gets one more than its height, so a
  // height of 2 gives 3.
  for (int level = 0; level <= (cell.IsRoad() ? 0 : cell.Height); ++level)
    Copy(piece, {.parent = _tile, .position = Position(), .rotation = Quaternion()});
}

void WorldMapCellViewEditor::SetDecorationPrefab(const WorldMapCellModel& cell) {
  // Removed before the checks, so a cell that became a road or lost its decoration ends up bare.
  if (_decoration) Destroy(_decoration);
  if (cell.GridType != WorldMapECellType::Empty || cell.DecorationPrefab.empty()) return;
  if (const Ref<SceneObject> original = AssetStore::Load<SceneObject>("World/Decorations/" + cell.DecorationPrefab))
    _decoration = Copy(original, {.parent = &GetObject()});
}

}  // namespace gearlock
