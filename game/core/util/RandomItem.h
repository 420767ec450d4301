#pragma once
#include "game/core/Core.h"

namespace gearlock {

/// Every item is as likely as any other. An empty list is an error.
template <class T>
T RandomItem(const List<T>& items) {
  return items[Random::Current().Range(0, items.Count())];
}

}  // namespace gearlock
