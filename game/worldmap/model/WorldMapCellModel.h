#pragma once
#include "game/core/ui/BaseModel.h"
#include "game/worldmap/model/HexCoordinates.h"
#include "game/worldmap/model/WorldMapECellType.h"
#include "game/worldmap/model/WorldMapEventModel.h"

namespace gearlock {

struct CellEventDetail {
  List<std::string> EventProbalityNames;  // one of them is drawn
  int EventDifficultyAddition = 0;
  int EventRewardValueAddition = 0;
  ENGINE_STRUCT(CellEventDetail, EventProbalityNames, EventDifficultyAddition, EventRewardValueAddition)
};

/// One cell of the world map. Its setters have the view redraw it; writing a field doesn't.
class WorldMapCellModel : public ChangeableBaseModel {
  ENGINE_CLASS(WorldMapCellModel, ChangeableBaseModel)

 public:
  WorldMapCellModel() = default;
  WorldMapCellModel(HexCoordinates coordinate, WorldMapECellType type) : Coordinate(coordinate), GridType(type) {}

  /// Without its height and the additions of its event.
  Shared<WorldMapCellModel> Copy() const;
  /// Back to bare ground. Event, biome and height stay.
  void Clear();
  void ClearDelegateEvent();

  void SetType(WorldMapECellType type);
  void SetBiome(std::string biome);
  void SetOverrideImage(std::string name);
  /// Makes dry land of a pond, for what is put up there.
  void Drain();
  void SetEdge(bool isEdge);
  void SetDecor(std::string name);
  void SetActionOnInvalidate(Callback<void()> action);
  void AddEventProbability(std::string name);
  void RemoveEventProbability(const std::string& name);
  void RemoveAllEventProbability();

  // These cause no redraw.
  /// Draws one of the candidates, if there are any.
  void SetEvent();
  void SetEvent(Shared<WorldMapEventModel> event) { CellEvent = std::move(event); }
  void SetTransform(Ref<SceneObject> object) { ObjectTransform = object; }
  void AddOffset(Vector2Int offset) { Coordinate = {Coordinate.x + offset.x, Coordinate.z + offset.y}; }

  bool IsRoad() const { return GridType == WorldMapECellType::Road; }
  /// The origin while the cell is not drawn.
  Vector3 GetTransformPosition() const { return ObjectTransform ? ObjectTransform->Position() : Vector3(); }
  /// Flat column and row. Even rows other than 0 count half a column further east.
  Vector2 GetTrueCoordinate() const;
  std::string GetAllProbability() const;
  std::string GetInfo() const;

  HexCoordinates Coordinate;
  WorldMapECellType GridType = WorldMapECellType::Empty;
  std::string TileSpriteOverride, DecorationPrefab;
  int Height = 0;  // further layers of tiles, off the road
  CellEventDetail EventDetail;
  bool IsStartPoint = false;
  bool IsEdge = false;  // in the section's last column

  std::string Biome;
  Shared<WorldMapEventModel> CellEvent;
  bool EventInitiated = false;
  bool IsOccupied = false;  // by a pattern
  Ref<SceneObject> ObjectTransform;
  Callback<void()> ActionOnIvalidate;  // after each redraw
  Chain<void()> OnClear;
};

}  // namespace gearlock
