#pragma once
#include "game/core/Core.h"

namespace gearlock {

/// One side of a floor cell.
class ConnectibleDirection : public DataAsset {
  ENGINE_CLASS(ConnectibleDirection, DataAsset)

 public:
  /// Stands for no direction: a zero vector that nothing is compatible with.
  static Ref<ConnectibleDirection> Empty();

  /// Whether something that travels along this vector comes in through this side.
  bool isCompatibleWithVector(Vector3 sourceDirectionForward) const;
  Vector2Int CellStep() const { return {ToInt(vectorDirection.x), ToInt(vectorDirection.z)}; }

  Ref<ConnectibleDirection> compatibleDirections;  // the opposite one
  Ref<ConnectibleDirection> clockwiseRotationResult, antiClockwiseRotationResult;
  Vector3 vectorDirection;
  Vector3 colliderCenter, colliderSize;  // the half of a belt that lies on this side
};

using ConnectibleDirections = List<Ref<ConnectibleDirection>>;

/// How a piece lies: the sides from which it takes items and those to which it gives them.
struct ConnectibleState {
  // Lines and items follow the first of each alone; `Empty` when there is none.
  Ref<ConnectibleDirection> InwardDirection() const;
  Ref<ConnectibleDirection> OutwardDirection() const;

  void RotateClockwise();
  void RotateAntiClockwise();
  /// The order within the lists doesn't count.
  bool IsEqual(const ConnectibleState& compared) const;
  static bool AreSame(const ConnectibleDirections& a, const ConnectibleDirections& b);

  ConnectibleDirections inwardDirections, outwardDirections;
  ENGINE_STRUCT(ConnectibleState, inwardDirections, outwardDirections)
};

}  // namespace gearlock
