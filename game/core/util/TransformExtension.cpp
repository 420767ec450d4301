/*
 * Searches children by name, either through all levels or only the first, and destroys children.
 * The parent passed in has to exist.
 */
#include "game/core/util/TransformExtension.h"

namespace gearlock {

Ref<SceneObject> TransformExtension::FindDeepChild(Ref<SceneObject> parent, std::string_view name) {
  List<Ref<SceneObject>> queue{parent};
  // The list grows while it is walked: children go behind those already waiting, so a whole level
  // is checked before the next, and Count() must be read afresh each time.
  for (int next = 0; next < queue.Count(); ++next) {
    if (queue[next]->Name() == name) return queue[next];
    queue.AddRange(queue[next]->Children());
  }
  return {};
}

Ref<SceneObject> TransformExtension::FindShallowChild(Ref<SceneObject> parent, std::string_view name) {
  for (SceneObject* child : parent->ChildObjects())
    if (child->Name() == name) return child;
  return {};
}

List<Ref<SceneObject>> TransformExtension::FindShallowChilds(Ref<SceneObject> parent, std::string_view name) {
  List<Ref<SceneObject>> children = parent->Children();
  children.RemoveWhere([&](const Ref<SceneObject>& child) { return child->Name() != name; });
  return children;
}

void DestroyChildren(Ref<SceneObject> parent) {
  for (const Ref<SceneObject>& child : parent->Children()) Destroy(child);
}

}  // namespace gearlock
