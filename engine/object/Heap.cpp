#include "engine/object/Heap.h"

#include <malloc.h>
#include <sys/mman.h>

#include <cstdint>
#include <cstdlib>

namespace engine {

void PrepareHeap() {
#if !__has_feature(address_sanitizer)  // has a heap of its own
  mallopt(M_MMAP_MAX, 0);
  mallopt(M_TRIM_THRESHOLD, 1 << 30);
  constexpr size_t kSize = 512 << 20, kPage = 4096;
  void* all = std::malloc(kSize);  // only addresses, until they are used
  if (!all) return;
  const uintptr_t firstPage = (reinterpret_cast<uintptr_t>(all) + kPage - 1) / kPage * kPage;
  madvise(reinterpret_cast<void*>(firstPage), kSize - kPage, MADV_HUGEPAGE);
  std::free(all);
#endif
}

}  // namespace engine
