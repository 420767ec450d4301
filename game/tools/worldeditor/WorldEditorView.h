#pragma once
#include "game/core/ui/BaseView.h"
#include "game/tools/worldeditor/WorldEditorModel.h"
#include "game/worldmap/model/WorldMapCellVariable.h"

namespace engine {
class Button;
}  // namespace engine

namespace gearlock {

class WorldMapPCGenerator;

/// The map of the section being edited. It follows the pointer and records what the tools change.
class WorldEditorView : public View<WorldEditorModel> {
  ENGINE_CLASS(WorldEditorView, BaseView)

 public:
  using Cell = Shared<WorldMapCellModel>;

  void SetBackButton(Callback<void()> backAction);
  void Invalidate() override;

 private:
  void OnUpdate() override;
  void OnDisabled() override { Clean(); }

  void Clean();
  void PlaceStoredCells(WorldMapCellVariable& map);
  void Generate(WorldMapCellVariable& map);
  Cell CellUnderPointer() const;
  int IndexOfRecorded(const Cell& cell) const;
  void OnGridChanged(Cell updatedGrid);
  void OnGridDeleted(Cell deletedGrid);

  Ref<SceneObject> _gridParent;  // at the origin
  Ref<Button> _backButton;
  Ref<WorldMapPCGenerator> _proceduralGenerator;

  Shared<WorldMapSectionData> _section;  // of a procedural one, a copy
};

}  // namespace gearlock
