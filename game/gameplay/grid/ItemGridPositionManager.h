#pragma once
#include "engine/object/LayerMask.h"
#include "game/core/Core.h"

namespace engine {
class Collider;
}

namespace gearlock {

class GameStageData;
class GrabableComponent;
class PrefabReplacerSet;

/// What happens to an item that comes down on a cell.
ENGINE_ENUM(GridItemOverlapResult, empty, overriding, reflected, absorbed, outOfBound);

/// Maps the tank's floor to cells and answers every question about them. A cell's x is the world's x, its y the world's
/// z.
class ItemGridPositionManager : public Component {
  ENGINE_CLASS(ItemGridPositionManager, Component)

 public:
  using Cells = List<Vector2Int>;

  /// The edge of a cell.
  static float CellSize();
  /// A position exactly on a border belongs to the even cell.
  static Vector2Int GetIntGridPositionAt(const Vector3& position);
  /// The cell's centre, at height 0.
  static Vector3 GetWorldPositionByGrid(const Vector2Int& cell);
  static float HorizontalPosToGridPos(float value);
  /// Snapping keeps the height.
  static Vector3 GetSnappedGridPositionAt(const Vector3& position);
  static Vector3 GetSnappedDiagonalGridPositionAt(const Vector3& position);
  /// The one of the two that fits the floor's layout.
  static Vector3 Snap(const Vector3& position);
  /// The size of one step between cells on the screen.
  static Vector3 GetDeltaInScreenPos();

  /// Whether the cell lies in the used area, for anything.
  static bool IsPuttingConveyorInsideGrid(const Vector2Int& cell);
  static Vector2Int ClampPositionToInsideGrid(const Vector2Int& cell);
  static bool IsPosColliding(const Vector2Int& cell);
  static bool IsPosColliding(const Vector3& position);
  /// Whether a side neighbour is open.
  static bool IsTileAccesibleByPlayer(const Vector2Int& cell);

  /// The colliders that occupy the cell around a position.
  static List<Ref<Collider>> OverlapCell(const Vector3& position, LayerMask layers, const Quaternion& rotation = {});
  /// The layers on which things take up a cell.
  static LayerMask OccupyingLayers();
  static GridItemOverlapResult GetPuttinItemOnPositionInfo(const Vector3& position, const Ref<GrabableComponent>& item);
  static GridItemOverlapResult GetPuttinItemOnPositionInfo(const Vector2Int& cell, const Ref<GrabableComponent>& item);

  /// Locks count: a cell is free again when each has been undone.
  static void LockPosition(const Vector2Int& cell);
  static void UnlockPosition(const Vector2Int& cell);

  /// Which cells a search for free ones offers.
  struct TileSearch {
    bool chargingStation = false;  // no rule depends on it at present
    bool allowOnConveyor = false;
    bool allowOnGrabable = false;
    Cells exceptions;
    bool allowLock = false;  // locked cells are never offered, whatever it says
    bool allowOnInvalidLanding = true;
  };
  static Cells GetAllEmptyTilePositions(const TileSearch& search);
  /// Centres of up to `searchCount` distinct cells.
  static List<Vector3> GetRandomEmptyTilePosition(int searchCount, const TileSearch& search);
  static bool GetRandomEmptyTilePosition(Vector3& outPosition, const TileSearch& search);
  /// Nearest first; of equal distances the later one first.
  static Cells GetSortedGridPositionByDistanceFromEpicenter(const Vector3& epicenter, const Cells& gridPositions);
  /// One of the nearest ring of free cells, or of all within `maxIdealDistance` when that reaches further.
  static bool GetRandomEmptyTileWithEpicenter(Vector3& outPosition, const Vector3& epicenter, float maxIdealDistance,
                                              const TileSearch& search);

  void OnStageActivated(Ref<GameStageData> stage);
  void OnStageDeactivated(Ref<GameStageData> stage);

 private:
  struct Floor {
    Vector2Int size;
    List<bool> isColliding;  // column by column
    Vector2Int min, max;     // of the used area, both included
    Cells locks;

    bool Has(const Vector2Int& cell) const { return cell.x >= 0 && cell.y >= 0 && cell.x < size.x && cell.y < size.y; }
    bool IsOpen(const Vector2Int& cell) const { return Has(cell) && !isColliding[cell.x * size.y + cell.y]; }
    Cells OpenCells() const;
    void Widen(const Vector2Int& cell);
  };

  void OnEnabled() override;
  void OnDisabled() override;
  void RefreshStageMinMaxBasedOnPrefabReplacer();
  void RefreshStageMinMaxBasedOnGrabableAbsorber();

  static inline GameLocal<Ref<ItemGridPositionManager>> _instance;
  static GameLocal<Floor> _floor;

  Ref<PrefabReplacerSet> _prefabReplacerSet;
};

/// Puts its object on the centre of a cell.
class ItemGridSnaping : public Component {
  ENGINE_CLASS(ItemGridSnaping, Component)

 public:
  void UpdatePosition();

  Vector2Int gridPosition;
};

}  // namespace gearlock
