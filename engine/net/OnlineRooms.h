#pragma once
#include "engine/net/NetworkRunner.h"

namespace engine {

/// Sessions on the local network, as always, and those that the room servers of this list know.
NetworkServices OnlineRooms(std::vector<std::string> servers);

}  // namespace engine
