#pragma once
#include "engine/net/Transport.h"

namespace engine {

/// Links between processes and machines. The address reads "192.168.1.7:4711".
/// A device that has slept for more than `longestAbsence` seconds has been given up, and its links close as it wakes.
/// A little less than the 60 s after which the others give up: they count from its last packet, not from its last
/// frame.
std::unique_ptr<Transport> MakeEnetTransport(double longestAbsence = 59);

}  // namespace engine
