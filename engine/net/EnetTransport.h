#pragma once
#include "engine/net/Transport.h"

namespace engine {

/// Links between processes and machines. The address reads "192.168.1.7:4711".
std::unique_ptr<Transport> MakeEnetTransport();

}  // namespace engine
