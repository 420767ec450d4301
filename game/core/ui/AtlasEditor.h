#pragma once
#include "game/core/Core.h"

namespace gearlock {

/// For authors: acts on all atlas pickers at and below its object.
class AtlasEditor : public Component {
  ENGINE_CLASS(AtlasEditor, Component)

 public:
  void ApplyAllAtlasImage();
  void RemoveAllAtlasImage();
  /// Dresses the target like this object, picker by picker of the same name.
  void CopyAtlasesToTarget();

  Ref<SceneObject> targetAtlasCopy;
};

}  // namespace gearlock
