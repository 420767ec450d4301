#pragma once
#include "game/core/Core.h"

namespace gearlock {

/// Finding children by name, inactive ones included.
class TransformExtension {
 public:
  /// The parent itself, else the match that is fewest levels down.
  static Ref<SceneObject> FindDeepChild(Ref<SceneObject> parent, std::string_view name);
  static Ref<SceneObject> FindShallowChild(Ref<SceneObject> parent, std::string_view name);
  static List<Ref<SceneObject>> FindShallowChilds(Ref<SceneObject> parent, std::string_view name);
};

class TransformExtensions {
 public:
  static void SetLayer(Ref<SceneObject> trans, int layer) { trans->SetLayerBelow(layer); }
};

/// Destroys everything directly below an object.
void DestroyChildren(Ref<SceneObject> parent);

}  // namespace gearlock
