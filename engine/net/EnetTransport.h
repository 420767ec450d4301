#pragma once
#include "engine/net/Transport.h"

namespace engine {

/// Links between processes and machines. The address reads "192.168.1.7:4711".
/// A device that has slept for more than `longestAbsence` seconds has been given up, and its links close as it wakes.
std::unique_ptr<Transport> MakeEnetTransport(double longestAbsence = 60);

}  // namespace engine
