#pragma once
#include "game/core/Core.h"

namespace gearlock {

/// Puts a copy of a template into the world. One with a network object is spawned for all by the host of a session, and
/// a client gets none; only the host's copy has the parent.
Ref<SceneObject> PlaceShared(const Ref<SceneObject>& original, const Ref<SceneObject>& parent, const Vector3& position,
                             const Quaternion& rotation = {});

template <class T>
requires std::is_base_of_v<Component, T> Ref<T> PlaceShared(const Ref<T>& original, const Ref<SceneObject>& parent,
                                                            const Vector3& position) {
  const Ref<SceneObject> copy = PlaceShared(Ref<SceneObject>(&original->GetObject()), parent, position);
  return copy ? copy->Find<T>() : nullptr;
}

}  // namespace gearlock
