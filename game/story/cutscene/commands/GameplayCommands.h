#pragma once
#include "game/story/cutscene/CutsceneCommand.h"

namespace gearlock {

class ItemResDataVar;

/// Beside the cutscene player: the commands that give the crew something or open one of the game's screens.
/// Unfinished: it opens no screens yet; those commands complete at once.
class GameplayCommands : public Component {
  ENGINE_CLASS(GameplayCommands, Component)

 public:
  /// False for a kind of another family.
  bool Execute(const Shared<CutsceneCommand>& command);
  bool IsScreenOpen() const { return false; }
  void CloseScreens() {}
};

}  // namespace gearlock
