#pragma once

namespace gearlock {

/// The crew's shots on the belts and in the air are enough to win. Host only.
bool IsFightDecided();

/// One in the air is enough, and nothing flies in its way. Host only.
bool IsLastShotComing();

/// What a hit that would do so much harm takes from the enemy: all it has, if that would leave it with hardly any
/// health.
int HarmWithTheRest(int harm);

/// How many times as fast as usual they get through the cannon and the air. Host only.
float PaceOfCrewsShots();

}  // namespace gearlock
