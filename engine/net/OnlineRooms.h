#pragma once
#include "engine/net/BootClock.h"
#include "engine/net/NetworkRunner.h"

namespace engine {

/// Sessions on the local network, and those that the room servers of this list know. All that players say to each other
/// is sealed, with keys that in private rooms only those have who know the code.
NetworkServices OnlineRooms(std::vector<std::string> servers, std::function<double()> clock = SecondsSinceBoot);

}  // namespace engine
