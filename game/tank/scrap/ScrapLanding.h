#pragma once
#include "game/core/Core.h"

namespace gearlock {

class CharacterView;

/// Where a spawner's piece comes down: clear of other things to take, to mend or to punch while there is room, so that
/// one sees and gets what one means.
class ScrapLanding {
 public:
  explicit ScrapLanding(const Vector3& spawner);

  /// At hand for whoever has punched, on the way to the recycler.
  std::optional<Vector3> AtHand(const Ref<CharacterView>& puncher) const;
  /// A short run from the crew, and within a throw of the recycler.
  std::optional<Vector3> FurtherOff() const;

 private:
  int Crowd(const Vector2Int& cell) const;

  Vector3 _spawner, _recycler;
  List<Vector2Int> _free, _things;
};

}  // namespace gearlock
