#include "engine/object/Describe.h"
#include "engine/render/SpriteRenderer.h"
#include "engine/tween/Tween.h"
#include "game/data/registry/SetQueries.h"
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
    const List<Ref<RoadTile>> tiles = members::Living(*RoadTile::All);  // some may go at the end of this frame
    Map<Vector2Int, int> numbers;
    for (int i = 0; i < tiles.Count(); ++i) numbers.Set(tiles[i]->Cell(), i);
    if (!numbers.Contains(_cell)) return;  // not on the road yet
    std::vector<bool> isOpen(tiles.Count());
    List<Vector2Int> ahead{_cell};
    for (int i = 0; i < ahead.Count(); ++i) {
      const Vector2Int cell = ahead[i];
      const int* number = numbers.Find(cell);
      if (!number || isOpen[*number]) continue;
      isOpen[*number] = true;
      for (const WorldDirection way : {WorldDirection::NorthEast, WorldDirection::East, WorldDirection::SouthEast}) {
        const Vector3Int step = HexMetrics::MoveValue(way);
        ahead.Add(cell + Vector2Int(step.x, step.z));
      }
    }
    for (int i = 0; i < tiles.Count(); ++i) tiles[i]->SetOpen(isOpen[i]);
  }

  Vector2Int _cell;
  int _tiles = 0;
};
DESCRIBE(RoadsBehind) {}

}  // namespace gearlock
