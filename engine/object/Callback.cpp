/*
 * Compares callbacks and keeps chains of them without knowing their signatures. A snapshot shares
 * the chain's own list; a change that finds the list shared copies it first, so a run in progress
 * keeps what it began with. Dead links are swept out on adding and on a snapshot, while counting
 * merely skips them.
 */
#include "engine/object/Callback.h"

#include <algorithm>

namespace engine {

/// How it is called doesn't count: that differs between a class and its base for one operation of one owner.
bool AnyCallback::IsSameAs(const AnyCallback& other) const {
  return _target == other._target && _function == other._function && _owner.IsSameAs(other._owner) &&
         std::memcmp(_operation, other._operation, sizeof _operation) == 0;
}

// Copies of a callback share the function object, and the last copy to go calls destroy.
void AnyCallback::Keep(void* function, void (*destroy)(void*)) { _function = {function, destroy}; }

int AnyChain::Count() const {
  if (!_links) return 0;
  return static_cast<int>(std::ranges::count_if(*_links, [](const AnyCallback& link) { return !link.IsDead(); }));
}

void AnyChain::Add(const AnyCallback& link) {
  if (!link) return;
  DropDead();
  Writable().push_back(link);
}

void AnyChain::Remove(const AnyCallback& link) {
  if (!_links) return;
  // From the back, so of A, B, A the last A goes.
  for (size_t i = _links->size(); i-- > 0;) {
    if (!(*_links)[i].IsSameAs(link)) continue;
    std::vector<AnyCallback>& links = Writable();
    links.erase(links.begin() + static_cast<std::ptrdiff_t>(i));
    return;
  }
}

AnyChain::Links AnyChain::Snapshot() const {
  DropDead();
  return _links;
}

std::vector<AnyCallback>& AnyChain::Writable() const {
  if (!_links)
    _links = std::make_shared<std::vector<AnyCallback>>();
  else if (_links.use_count() > 1)
    _links = std::make_shared<std::vector<AnyCallback>>(*_links);
  return *_links;
}

void AnyChain::DropDead() const {
  if (_links && std::ranges::any_of(*_links, &AnyCallback::IsDead))
    std::erase_if(Writable(), [](const AnyCallback& link) { return link.IsDead(); });
}

}  // namespace engine
