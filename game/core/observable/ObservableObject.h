#pragma once
#include "game/core/Core.h"

namespace gearlock {

/// Watches a value that has no change event, by asking for it.
template <class T>
class ObservableObject {
 public:
  using Getter = Callback<T()>;

  Getter getter;
  Ref<SceneObject> owner;  // nobody asks any more once this is gone

  T GetValue() const { return getter(); }
  /// Whether the value has changed since the last call; `retVal` gets the present one.
  bool IsDirty(T& retVal) {
    retVal = GetValue();
    return std::exchange(val, retVal) != retVal;
  }

 private:
  T val{};
};

}  // namespace gearlock
