/*
 * Passes game events on to the run's difficulty data. It fetches that data anew for each event and
 * keeps only the mission.
 */
#include "game/data/definitions/DifficultyScaleController.h"

#include "engine/object/Describe.h"
#include "game/data/definitions/DifficultyVariable.h"
#include "game/data/definitions/MissionSingle.h"
#include "game/data/registry/VariableGetter.h"

namespace gearlock {

DESCRIBE(DifficultyScaleController) {
  FIELDS(_currentMission);
  OPERATIONS(GameStart, BattleWin, SectionDone);
}

void DifficultyScaleController::GameStart() {
  // A mission that is already set takes precedence; otherwise the one fetched here is kept, and a
  // later start uses it again.
  if (!_currentMission) _currentMission = VariableGetter::GetCurrentMission();
  const Ref<DifficultyVariable> difficulty = VariableGetter::GetDifficultyData();
  difficulty->GameStart();
  difficulty->ForceIncreaseBattleDifficulty(_currentMission->Mission->IncreaseDifficultyValue());
}

void DifficultyScaleController::BattleWin() { VariableGetter::GetDifficultyData()->BattleWin(); }

void DifficultyScaleController::SectionDone() { VariableGetter::GetDifficultyData()->SectionDone(); }

}  // namespace gearlock
