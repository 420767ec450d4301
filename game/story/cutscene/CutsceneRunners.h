#pragma once
#include "engine/scene/Activity.h"
#include "game/story/cutscene/CutsceneCommand.h"

namespace gearlock {

class CutsceneData;
class CutscenePlayer;

/// For wiring: plays a cutscene without the players' heroes, who come back afterwards. The view stands still meanwhile.
class StandaloneCutscenePlayer : public Component {
  ENGINE_CLASS(StandaloneCutscenePlayer, Component)

 public:
  /// Ignored while its last one is running.
  void PlayCutscene(Ref<CutsceneData> data);
  bool IsRunning() const { return isRunning; }

 private:
  Ref<CutscenePlayer> player;  // the game's own unless set
  bool isRunning = false;
  Activity _play{*this};
};

/// Runs commands that execute themselves, group by group. Their delays count in seconds of game time.
class CutsceneManager : public Component {
  ENGINE_CLASS(CutsceneManager, Component)

 public:
  void RunCommands(CutsceneCommands commands) { StartRoutine(CommandCoroutine(std::move(commands))); }
  void RunOwnCommands() { RunCommands(_commands); }

 private:
  Routine CommandCoroutine(CutsceneCommands commands);
  Routine DelayedCommandActivation(Shared<CutsceneCommand> command);

  CutsceneCommands _commands;
};

/// Base of the components with which authors preview a command.
class CSECommand : public Component {
  ENGINE_CLASS(CSECommand, Component)

 public:
  bool isDirty = false;

 protected:
  virtual void RefreshInformation() {}
  void OnLateUpdate() override;
};

/// Marks the preview of a merchant's command.
class CSEVNMerchantInteraction : public Component {
  ENGINE_CLASS(CSEVNMerchantInteraction, Component)
};

}  // namespace gearlock
