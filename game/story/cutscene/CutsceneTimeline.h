#pragma once
#include "game/story/cutscene/CutsceneCommand.h"

namespace gearlock {

class CutscenePlayer;

/// Jumps to a place in a cutscene: of each kind and target, only the latest command before it is applied, at once.
class CutsceneTimeline {
 public:
  CutsceneTimeline(CutscenePlayer& player, const CutsceneCommands& commands) : _player(player), _commands(commands) {}

  void ShowStateBefore(int index);
  /// After a skip: leaves stage and actors as the cutscene would have. The fader stays as it is.
  void ShowEnd();

 private:
  /// The index of the latest such command before that place, or -1.
  int Latest(CutsceneCommandType kind, int index) const;
  void Apply(int index, bool (*isWanted)(const CutsceneCommand&));

  CutscenePlayer& _player;
  const CutsceneCommands& _commands;
};

}  // namespace gearlock
