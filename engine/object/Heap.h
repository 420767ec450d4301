#pragma once

namespace engine {

/// First thing in the program: has the system lay out memory in large pages and lets the program keep what it frees.
/// Touching new memory in small pages otherwise takes a third of the start, and parts of frames later on.
void PrepareHeap();

}  // namespace engine
