/*
 * Turns and compares the sides through which a piece takes and gives items. Directions are shared
 * assets that point to their opposite and turned counterparts, so turning a piece swaps references
 * and leaves the assets alone.
 */
#include "game/tank/belts/ConnectibleDirection.h"

#include <algorithm>

#include "engine/asset/Assets.h"

namespace gearlock {

DESCRIBE(ConnectibleDirection) {
  FIELDS(compatibleDirections, clockwiseRotationResult, antiClockwiseRotationResult, vectorDirection, colliderCenter,
         colliderSize);
}

namespace {

GameLocal<Ref<ConnectibleDirection>> emptyDirection;

Ref<ConnectibleDirection> FirstOf(const ConnectibleDirections& directions) {
  return directions.IsEmpty() ? ConnectibleDirection::Empty() : directions.First();
}

// Entries must not be null, as each is followed to its turned counterpart.
void TurnAll(ConnectibleState& state, Ref<ConnectibleDirection> ConnectibleDirection::* result) {
  for (ConnectibleDirections* directions : {&state.inwardDirections, &state.outwardDirections})
    for (Ref<ConnectibleDirection>& direction : *directions) direction = (*direction).*result;
}

}  // namespace

Ref<ConnectibleDirection> ConnectibleDirection::Empty() {
  // Made on first use and then shared, so callers can compare with it by reference.
  if (!emptyDirection) emptyDirection = AssetStore::Create<ConnectibleDirection>();
  return *emptyDirection;
}

bool ConnectibleDirection::isCompatibleWithVector(Vector3 sourceDirectionForward) const {
  // The vector is compared with that of the opposite side: an inward side at (-1, 0, 0) fits
  // something that travels along (1, 0, 0). Nothing is normalised, so the vector needs the same
  // length as the assets'.
  return compatibleDirections && Distance(compatibleDirections->vectorDirection, sourceDirectionForward) <= 0.0001f;
}

Ref<ConnectibleDirection> ConnectibleState::InwardDirection() const { return FirstOf(inwardDirections); }
Ref<ConnectibleDirection> ConnectibleState::OutwardDirection() const { return FirstOf(outwardDirections); }

void ConnectibleState::RotateClockwise() { TurnAll(*this, &ConnectibleDirection::clockwiseRotationResult); }
void ConnectibleState::RotateAntiClockwise() { TurnAll(*this, &ConnectibleDirection::antiClockwiseRotationResult); }

bool ConnectibleState::IsEqual(const ConnectibleState& compared) const {
  return AreSame(inwardDirections, compared.inwardDirections) && AreSame(outwardDirections, compared.outwardDirections);
}

bool ConnectibleState::AreSame(const ConnectibleDirections& a, const ConnectibleDirections& b) {
  // Lists of different length differ, and duplicates count: A, A, B is not the same as A, B, B.
  return std::is_permutation(a.begin(), a.end(), b.begin(), b.end());
}

}  // namespace gearlock
