#include "game/stage/StageDataVariable.h"

#include "engine/object/Describe.h"
#include "game/data/registry/VariableGetter.h"
#include "game/data/registry/VariableListStringInt.h"
#include "game/stage/GameStage.h"
#include "game/stage/GameStageData.h"
#include "game/stage/choice/StageCandidateVariable.h"

namespace gearlock {

DESCRIBE(StageDataVariable) {
  FIELDS(_currentStageData, LockArena, Candidate);
  OPERATIONS(SetCurrentGameStageData, ChangeGameStage, Clear, NextStage);
  OVERLOAD(NewGame, void());
  OVERLOAD(NewGame, void(std::string));
}

void StageDataVariable::SetCurrentGameStageData(Ref<GameStageData> stage) {
  if (std::exchange(_currentStageData, stage) != stage) _onCurrentStageChange(stage);
}

void StageDataVariable::ChangeGameStage(const std::string& stageName) {
  const auto stage = AssetStore::Load<GameStageData>("StageData/" + stageName);
  if (!stage) LogError("Stage Not Found : " + stageName);
  SetCurrentGameStageData(stage ? stage
                                : AssetStore::Load<GameStageData>(std::string("StageData/") + GameStage::kFallBack));
}

void StageDataVariable::Clear() {
  SetCurrentGameStageData(nullptr);
  LockArena = false;
}

List<std::string> StageDataVariable::CurrentStageModifier() const {
  const StageCandidateData* stage =
      _currentStageData && Candidate ? Candidate->GetStage(_currentStageData->Name()) : nullptr;
  return stage ? stage->StagePickerModifier() : List<std::string>();
}

void StageDataVariable::NewGame(std::string stageName) {
  NewGame();
  Candidate = LoadData<StageCandidateVariable>("Variable/Stage Candidate/" + stageName);
}

void StageDataVariable::NextStage() {
  if (!Candidate || Candidate->Arena.IsEmpty()) {
    LogWarning("There are no stages to choose from");
    return ChangeGameStage(GameStage::kFallBack);
  }
  GenerateNewStage();
  if (_currentStageData) _playedStages.Add(_currentStageData->Name());
  if (_playedStages.Count() == Candidate->Arena.Count()) _playedStages.Clear();
}

void StageDataVariable::GenerateNewStage() {
  const List<StringIntPair>& counts = VariableGetter::GetPlayedStageModifier()->Value();
  bool isOptimal = false;
  StageCandidateData stage = Candidate->PickStage(_playedStages, counts, isOptimal);
  if (!isOptimal) {
    _playedStages.Clear();
    stage = Candidate->PickStage({}, counts, isOptimal);
    Logger::Log("stage selection not optimal, played stage cleared");
  }
  ChangeGameStage(stage.StageName);
  for (const std::string& modifier : stage.StagePickerModifier()) AddModifier(modifier);
}

void StageDataVariable::AddModifier(const std::string& modifierName) {
  List<StringIntPair>& counts = VariableGetter::GetPlayedStageModifier()->Value();
  const int index = counts.FindIndex([&](const StringIntPair& count) { return count.x == modifierName; });
  if (index < 0)
    counts.Add({modifierName, 1});
  else
    ++counts[index].y;
}

DESCRIBE(StageVariable) { OPERATIONS(SetValue); }

void StageVariable::SetValue(Ref<GameStage> stage) {
  _value = stage;
  _onStageChanged(stage);
}

}  // namespace gearlock
