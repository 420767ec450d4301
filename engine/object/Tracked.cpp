#include "engine/object/Tracked.h"

#include <memory>
#include <vector>

namespace engine {

namespace {

/// Slots outlive every game of the process, so that a forgotten reference is safe to ask.
struct SlotPool {
  std::vector<std::unique_ptr<LifeSlot[]>> blocks;
  std::vector<LifeSlot*> free;

  LifeSlot* Take() {
    if (free.empty()) {
      constexpr int kBlock = 4096;
      blocks.push_back(std::make_unique<LifeSlot[]>(kBlock));
      free.reserve(blocks.size() * kBlock);  // for all to come back, so that no destructor allocates
      for (int i = kBlock; i-- > 0;) free.push_back(&blocks.back()[i]);
    }
    LifeSlot* slot = free.back();
    free.pop_back();
    return slot;
  }
};

SlotPool& Pool() {
  static SlotPool& pool = *new SlotPool;
  return pool;
}

}  // namespace

Tracked::Tracked() : _slot(Pool().Take()) {
  _generation = ++_slot->last;
  if (_generation == 0) _generation = ++_slot->last;
  _slot->live = _generation;
}

Tracked::~Tracked() {
  _slot->live = 0;
  Pool().free.push_back(_slot);
}

}  // namespace engine
