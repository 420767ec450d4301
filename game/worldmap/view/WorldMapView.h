#pragma once
#include "game/core/ui/BaseView.h"
#include "game/worldmap/model/WorldMapModel.h"
#include "game/worldmap/view/HexGrid.h"

namespace gearlock {

class GameEvent;
class WorldMapCellModel;
class WorldMapCellView;
class WorldMapEventModel;

/// Turns the map into objects: cells, events, and the triggers between sections. A later draw adds the newest section.
class WorldMapView : public View<WorldMapModel> {
  ENGINE_CLASS(WorldMapView, BaseView)

 public:
  /// No model cleans the view.
  void Init(Shared<WorldMapModel> model) { SetBaseModel(std::move(model)); }
  void Invalidate() override;
  void Clean();
  Ref<SceneObject> EventsParent() const { return _eventsParent; }

 private:
  void OnEnabled() override;
  void OnDisabled() override;
  void Draw(const WorldMapModel& map);
  void AddMargins(const WorldMapModel& map) const;
  void ChooseBiome(const WorldMapModel& map, WorldMapCellModel& cell) const;
  Ref<WorldMapCellView> ViewOf(const WorldMapCellModel& cell);
  void AddSectionTrigger(const std::string& name, const WorldMapCellModel& cell, Ref<GameEvent> event);
  void DrawEvent(const WorldMapCellModel& cell);

  Ref<SceneObject> _gridParent, _eventsParent;  // both at the origin: peers name things by their exact position
  Ref<SceneObject> _UI_Tutorial;

  Shared<HexGrid> _cellGenerator;
  Map<Vector2Int, Ref<WorldMapCellView>> _hexCellDict;
  List<Shared<WorldMapEventModel>> _drawnEvents;
  bool _empty = true;
};

}  // namespace gearlock
