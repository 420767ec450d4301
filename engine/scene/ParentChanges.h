#pragma once
#include <cstdint>

namespace engine {

/// How often an object of this game has been given another parent or scene. Who watches them looks only when it has
/// grown.
uint64_t ParentChangeCount();
void CountParentChange();

}  // namespace engine
