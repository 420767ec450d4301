#pragma once
#include "game/core/Core.h"

namespace gearlock {

/// A copy of a screen's looks without its behaviour: it needs no run, room or saved game, and changes none.
class ScreenStill {
 public:
  /// Copies the screen that a label of a template belongs to, into a frame of the reference size.
  ScreenStill(const Label& original, const Ref<SceneObject>& frame);

  /// Uncovers the copy of a label of that screen, and writes a text into it.
  void Write(const Label& original, const std::string& textId);

 private:
  void Uncover(SceneObject& object);

  Ref<SceneObject> _original, _copy;
};

}  // namespace gearlock
