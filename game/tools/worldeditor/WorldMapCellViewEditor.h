#pragma once
#include "game/core/ui/BaseView.h"
#include "game/worldmap/model/WorldMapCellModel.h"

namespace engine {
class SpriteRenderer;
class WorldLabel;
}  // namespace engine

namespace gearlock {

/// One cell in the section editor, with the names of its events and a mark for the edge and the start.
class WorldMapCellViewEditor : public View<WorldMapCellModel> {
  ENGINE_CLASS(WorldMapCellViewEditor, BaseView)

 public:
  using Notice = Callback<void(Shared<WorldMapCellModel>)>;

  static std::string GetTileName(const WorldMapCellModel& cell);

  void Init(Shared<WorldMapCellModel> cell, Notice onUpdated, Notice onDeleted);
  void Invalidate() override;

 private:
  void OnDisabled() override;
  void SetCellVisual(WorldMapCellModel& cell);
  void SetDecorationPrefab(const WorldMapCellModel& cell);

  Ref<WorldLabel> _eventText;
  Ref<SpriteRenderer> _tileInfoColor;

  Ref<SceneObject> _tile, _decoration;
};

}  // namespace gearlock
