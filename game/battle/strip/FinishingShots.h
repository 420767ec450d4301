#pragma once

namespace gearlock {

/// The crew's shots on the belts and in the air are enough to win. Host only.
bool IsFightDecided();

}  // namespace gearlock
