#include "game/story/cutscene/CutsceneRunners.h"

#include "engine/object/Describe.h"
#include "game/battle/camera/CameraManager.h"
#include "game/character/CharacterView.h"
#include "game/data/registry/CharacterSet.h"
#include "game/data/registry/VariableGetter.h"
#include "game/story/cutscene/CutsceneData.h"
#include "game/story/cutscene/CutscenePlayer.h"

namespace gearlock {

DESCRIBE(StandaloneCutscenePlayer) {
  FIELDS(player);
  OPERATIONS(PlayCutscene);
}

void StandaloneCutscenePlayer::PlayCutscene(Ref<CutsceneData> data) {
  if (!player) player = CutscenePlayer::instance;
  if (isRunning || !player) return;
  _play.Set(this, &Self::isRunning, true);
  CameraManager::StandStillDuring(_play);
  const CharacterSet::Characters heroes = VariableGetter::GetActiveGameCharacterSet()->items;
  for (const Ref<CharacterView>& hero : heroes) _play.Switch(hero, &CharacterView::SetActive, false);
  player->PlayCutscene(data, {this, [this] { _play.End(); }});
}

DESCRIBE(CutsceneManager) {
  FIELDS(_commands);
  OPERATIONS(RunOwnCommands);
}

Routine CutsceneManager::CommandCoroutine(CutsceneCommands commands) {
  CutsceneCommands group;
  for (const Shared<CutsceneCommand>& command : commands) {
    if (!command->IsParallelWithPrevious()) {
      while (!AreAllCommandsCompleted(group)) co_await NextFrame();
      group.Clear();
    }
    StartRoutine(DelayedCommandActivation(command));
    group.Add(command);
  }
}

Routine CutsceneManager::DelayedCommandActivation(Shared<CutsceneCommand> command) {
  co_await Seconds(command->GetActivationDelay());
  command->Execute();
}

DESCRIBE(CSECommand) { FIELDS(isDirty); }

void CSECommand::OnLateUpdate() {
  if (!std::exchange(isDirty, false)) return;
  RefreshInformation();
  LogInfo("Update Preview After Set Dirty");
}

DESCRIBE(CSEVNMerchantInteraction) {}

}  // namespace gearlock
