#pragma once
#include "engine/tween/Tween.h"
#include "game/story/cutscene/CutsceneCommand.h"

namespace gearlock {

class CutscenePlayer;

/// Executes some of the kinds of commands for the cutscene player, which owns it and runs its routines. Every command
/// completes, at once if it can't work. In a preview things jump to where they would end.
class CommandFamily : public Record {
 public:
  using Command = Shared<CutsceneCommand>;

  explicit CommandFamily(CutscenePlayer& player) : _player(player) {}

  /// False for a kind of another family.
  virtual bool Execute(const Command& command, bool isPreview) = 0;

 protected:
  static float DurationOf(const Command& command, bool isPreview) {
    return isPreview ? 0 : command->DurationInSeconds();
  }
  /// Without an ease in the command, the tweens' usual one.
  static Ease SineEase(MoveEase ease);
  static Ease ExponentialEase(MoveEase ease);

  void Complete(const Command& command);
  /// Completes the command when the tween is over, however that comes.
  void CompleteAfter(const Tween& tween, const Command& command);

  CutscenePlayer& _player;

 private:
  Routine Await(Tween tween, Callback<void()> then);
};

}  // namespace gearlock
