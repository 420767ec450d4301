#pragma once
#include "game/worldmap/model/HexCoordinates.h"

namespace gearlock {

/// Marks the object that shows one cell.
class HexCell : public Component {
  ENGINE_CLASS(HexCell, Component)

 public:
  HexCoordinates coordinates;
};

class HexCellVisual : public Component {
  ENGINE_CLASS(HexCellVisual, Component)

 public:
  Color visualBaseColor;
};

/// Places the objects of cells, and keeps returned ones for the next map.
class HexGrid : public Record {
 public:
  HexGrid(const std::string& cellTemplatePath, Ref<SceneObject> parent);

  Ref<HexCell> CreateCell(int x, int z, bool isUsingFlatCoordinate);
  void ReturnCell(Ref<HexCell> cell);
  /// Leaves alone what is no cell, or is in the pool already.
  void ReturnCell(Ref<SceneObject> object);

 private:
  Ref<SceneObject> Pool();

  Ref<SceneObject> _cellTemplate, _parent, _pool;
};

}  // namespace gearlock
