#pragma once

namespace gearlock {

/// What the rest of the game asks about cutscenes. All false without a cutscene player.
class CutsceneExtension {
 public:
  static bool IsCutscenePlaying();
  /// A cutscene plays, and has not handed the players' buttons to one of the screens that it opens.
  static bool HasControls();
};

}  // namespace gearlock
