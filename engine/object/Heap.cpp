#include "engine/object/Heap.h"

#include <malloc.h>
#include <sys/mman.h>

#include <algorithm>
#include <cstdint>
#include <cstdlib>
#include <system_error>
#include <thread>
#include <utility>

namespace engine {
namespace {

constexpr uintptr_t kPage = 2 << 20;
uintptr_t readyUpTo = 0;  // 0: the system's usual heap

}  // namespace

void PrepareHeap() {
#if !__has_feature(address_sanitizer)  // has a heap of its own
  mallopt(M_MMAP_MAX, 0);
  mallopt(M_TRIM_THRESHOLD, 1 << 30);
  constexpr size_t kSize = 512 << 20, kSmallPage = 4096;
  void* all = std::malloc(kSize);  // only addresses, until they are used
  if (!all) return;
  const uintptr_t firstPage = (reinterpret_cast<uintptr_t>(all) + kSmallPage - 1) / kSmallPage * kSmallPage;
  madvise(reinterpret_cast<void*>(firstPage), kSize - kSmallPage, MADV_HUGEPAGE);
  std::free(all);
  readyUpTo = firstPage / kPage * kPage;
#endif
}

void KeepHeapReady() {
  constexpr size_t kNext = 2 << 20, kAhead = 20 << 20;  // a battle takes less within a second
  if (readyUpTo == 0) return;
  // Asking for memory shows where it comes from, and writes beside it: that has to be ready.
  void* next = std::malloc(kNext);
  const uintptr_t end = (reinterpret_cast<uintptr_t>(next) + kAhead) / kPage * kPage;
  std::free(next);
  if (!next || end <= readyUpTo) return;
  const uintptr_t begin = std::max(std::exchange(readyUpTo, end), end - kAhead);
  try {
    // Whoever uses a page meanwhile finds there what they have written.
    std::thread([begin, end] {
      for (uintptr_t page = begin; page < end; page += kPage)
        madvise(reinterpret_cast<void*>(page), kPage, MADV_POPULATE_WRITE);
    }).detach();
  } catch (const std::system_error&) {  // no thread to be had: the frames pay for it
  }
}

}  // namespace engine
