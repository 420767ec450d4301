#pragma once

namespace engine {

/// First thing in the program: has the system lay out memory in large pages and lets the program keep what it frees.
/// Touching new memory in small pages otherwise takes a third of the start, and parts of frames later on.
void PrepareHeap();

/// Now and then: has another thread get the next large pages from the system. Clearing one takes some milliseconds on
/// some machines, and would take them from the frame that first uses it.
void KeepHeapReady();

}  // namespace engine
