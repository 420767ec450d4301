#include "engine/object/Describe.h"
#include "engine/render/SpriteRenderer.h"
#include "engine/tween/Tween.h"
#include "game/worldmap/model/HexMetrics.h"

namespace gearlock {

/// On each tile of a road. Guests have no other map than their tiles.
class RoadTile : public Component {
  ENGINE_CLASS(RoadTile, Component)

 public:
  static inline GameLocal<List<Ref<RoadTile>>> All;

  Vector2Int Cell() const { return HexMetrics::WorldPos2HexCoord(Position()); }
  void SetOpen(bool isOpen) {
    constexpr float kSeconds = 0.6f;
    if (std::exchange(_isOpen, isOpen) == isOpen) return;
    Tween::Color(_top, isOpen ? Color::White() : _closedColor, kSeconds);
  }

 private:
  void OnEnabled() override { All->Add(this); }
  void OnDisabled() override { All->Remove(this); }

  Ref<SpriteRenderer> _top;
  Color _closedColor = Color::White();
  bool _isOpen = true;
};
DESCRIBE(RoadTile) {
  FIELDS(_top, _closedColor);
  REQUIRED(_top);
}

/// On the crew's tank. Darkens the roads that it can't take any more: where two join, the other is no way to choose.
class RoadsBehind : public Component {
  ENGINE_CLASS(RoadsBehind, Component)

  void OnUpdate() override {
    const Vector2Int cell = HexMetrics::WorldPos2HexCoord(Position());
    const int tiles = RoadTile::All->Count();
    if (std::exchange(_cell, cell) == cell && std::exchange(_tiles, tiles) == tiles) return;
    _tiles = tiles;
    Look();
  }

  void Look() const {
    Map<Vector2Int, Ref<RoadTile>> closed;
    for (const Ref<RoadTile>& tile : *RoadTile::All)
      if (tile) closed.Set(tile->Cell(), tile);
    if (!closed.Contains(_cell)) return;  // not on the road yet
    List<Vector2Int> open{_cell};
    for (int i = 0; i < open.Count(); ++i) {
      const Vector2Int cell = open[i];
      if (!closed.Contains(cell)) continue;
      closed.Get(cell)->SetOpen(true);
      closed.Remove(cell);
      for (const WorldDirection way : {WorldDirection::NorthEast, WorldDirection::East, WorldDirection::SouthEast}) {
        const Vector3Int step = HexMetrics::MoveValue(way);
        open.Add(cell + Vector2Int(step.x, step.z));
      }
    }
    for (const auto& [cell, tile] : closed) tile->SetOpen(false);
  }

  Vector2Int _cell;
  int _tiles = 0;
};
DESCRIBE(RoadsBehind) {}

}  // namespace gearlock
