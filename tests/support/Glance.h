#pragma once
#include <vector>

#include "game/core/Core.h"

namespace gearlock {

/// The components of all active objects, gathered once. Scripted players ask many questions of one frame, and a search
/// of the scenes for each would cost more than the game itself. It is good until the next frame.
class Glance {
 public:
  Glance() {
    for (const Ref<Component>& component : SceneManager::FindAll<Component>()) Add(component.Get());
  }

  /// Of the scene that is being played, and of what outlives scenes: quicker, since a map has thousands of objects.
  static Glance AtPlayedScene() {
    Glance glance{std::vector<Seen>()};
    for (const Ref<SceneObject>& root : SceneManager::ActiveRoots()) glance.AddBelow(*root);
    for (const Ref<SceneObject>& root : SceneManager::Current().Kept().Roots()) glance.AddBelow(*root);
    return glance;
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
    for (const auto& [type, component] : _components)
      if (type->IsA(T::StaticClass())) return static_cast<T*>(component);
    return nullptr;
  }

 private:
  using Seen = std::pair<const Class*, Component*>;

  explicit Glance(std::vector<Seen> components) : _components(std::move(components)) {}

  void Add(Component* component) { _components.emplace_back(&component->GetClass(), component); }
  void AddBelow(const SceneObject& object) {
    if (!object.IsActiveSelf()) return;
    for (Component* component : object.Components()) Add(component);
    for (const SceneObject* child : object.ChildObjects()) AddBelow(*child);
  }

  std::vector<Seen> _components;
};

}  // namespace gearlock
