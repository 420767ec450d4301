#pragma once
#include <cstdint>

namespace engine {

/// How often an object of this game has been given another parent. Who watches parents looks only when it has grown.
uint64_t ParentChangeCount();

}  // namespace engine
