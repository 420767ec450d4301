#pragma once
#include "game/core/Core.h"

namespace gearlock {

/// The first component of a class becomes its `instance`. A later one is destroyed with its object, and gets false.
template <class T>
bool ClaimInstance(const GameLocal<Ref<T>>& instance, T* newcomer) {
  if (instance) {
    Destroy(&newcomer->GetObject());
    return false;
  }
  instance = newcomer;
  return true;
}

/// Leaves the choice to the scene: a root outlives it, an object below a parent ends with it.
inline void KeepAcrossLoadsIfRoot(SceneObject& object) {
  if (!object.Parent()) SceneManager::KeepAcrossLoads(object);
}

}  // namespace gearlock
