#pragma once
#include "game/core/Core.h"

namespace gearlock {

/// Finds the figure on the active stage that a cutscene means by a template and a number, or puts a copy there.
class GameCharacterManager {
 public:
  /// True for an actor that stood there already and can walk to its place; false for a new one, and for none.
  static bool TryGetCharacter(const Ref<SceneObject>& actorTemplate, Ref<SceneObject>& retVal, int ID);
  /// When the cutscene is over: a boss takes up the fight again.
  static void ReleaseCharacter(const SceneObject& actor);
  static std::string FormatObjectName(const std::string& name, int ID) { return name + "-" + std::to_string(ID); }
};

}  // namespace gearlock
