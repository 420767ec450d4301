#pragma once
#include <vector>

#include "game/core/Core.h"

namespace gearlock {

/// The components of all active objects, gathered once. Scripted players ask many questions of one frame, and a search
/// of the scenes for each would cost more than the game itself. It is good until the next frame.
class Glance {
 public:
  Glance() {
    for (const Ref<Component>& component : SceneManager::FindAll<Component>())
      _components.emplace_back(&component->GetClass(), component.Get());
  }

  template <class T>
  List<Ref<T>> All() const {
    List<Ref<T>> found;
    for (const auto& [type, component] : _components)
      if (type->IsA(T::StaticClass())) found.Add(static_cast<T*>(component));
    return found;
  }

  template <class T>
  Ref<T> First() const {
    const List<Ref<T>> found = All<T>();
    return found.IsEmpty() ? nullptr : found.First();
  }

 private:
  std::vector<std::pair<const Class*, Component*>> _components;
};

}  // namespace gearlock
