#include "game/story/cutscene/CutsceneTimeline.h"

#include "game/story/cutscene/CutscenePlayer.h"

namespace gearlock {

namespace {

using enum CutsceneCommandType;

bool OutlastsCutscene(const CutsceneCommand& command) {
  return List{charMove, charLookAt, charSetActive, spawnObject}.Contains(command._commandType);
}

bool IsShown(const CutsceneCommand& command) {
  return !command.HasLastingEffect() &&
         !List{changeScene, resetCutscene, playSFX, playBGM}.Contains(command._commandType);
}

bool Overrides(const CutsceneCommand& later, const CutsceneCommand& earlier) {
  return later._commandType == earlier._commandType && later._object1 == earlier._object1 &&
         (!OutlastsCutscene(later) || later.uniqueObjectID() == earlier.uniqueObjectID());
}

}  // namespace

void CutsceneTimeline::ShowStateBefore(int index) {
  Apply(index, IsShown);
  if (index > 0 && Latest(playSFX, index) == index - 1) _player.Execute(_commands[index - 1], false);
}

void CutsceneTimeline::ShowEnd() { Apply(_commands.Count(), OutlastsCutscene); }

int CutsceneTimeline::Latest(CutsceneCommandType kind, int index) const {
  int i = index - 1;
  while (i >= 0 && _commands[i]->_commandType != kind) --i;
  return i;
}

void CutsceneTimeline::Apply(int index, bool (*isWanted)(const CutsceneCommand&)) {
  if (const int stage = Latest(changeScene, index); stage >= 0) _player.Execute(_commands[stage], false);

  CutsceneCommands latest;
  bool isInLastGroup = true;
  for (int i = index - 1; i > Latest(resetCutscene, index); --i) {
    const Shared<CutsceneCommand>& command = _commands[i];
    const bool isOver = latest.Any([&](const Shared<CutsceneCommand>& later) { return Overrides(*later, *command); });
    if (isWanted(*command) && !isOver && (isInLastGroup || !command->BlocksInput())) latest.Insert(0, command);
    isInLastGroup = isInLastGroup && command->IsParallelWithPrevious();
  }
  // Actors turn when all of them stand in their places.
  for (const bool turns : {false, true})
    for (const Shared<CutsceneCommand>& command : latest)
      if ((command->_commandType == charLookAt) == turns) _player.Execute(command, true);
}

}  // namespace gearlock
