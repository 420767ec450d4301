#pragma once
#include "game/core/AssetPath.h"
#include "game/core/observable/IDynamicScriptable.h"

namespace gearlock {

class GameStage;
class GameStageData;
class StageCandidateVariable;

/// The data of the stage on which the battle is fought.
class StageDataVariable : public DataAsset, public IDynamicScriptable {
  ENGINE_CLASS(StageDataVariable, DataAsset)

 public:
  using Listener = Callback<void(Ref<GameStageData>)>;

  ASSET(StageDataVariable, Get, "Variable/Stage/Variable_Current_Stage");

  Ref<GameStageData> CurrentGameStageData() const { return _currentStageData; }
  /// Listeners hear only of a different stage.
  void SetCurrentGameStageData(Ref<GameStageData> stage);
  /// By its name in the folder "StageData". An unknown one is logged and gives the first easy stage.
  void ChangeGameStage(const std::string& stageName);
  void RegisteOnStageChange(Listener listener) { _onCurrentStageChange += listener; }
  void UnregisterOnStageChange(const Listener& listener) { _onCurrentStageChange -= listener; }
  void Clear() override;

  /// The modifiers by which the current stage is chosen.
  List<std::string> CurrentStageModifier() const;

  /// Forgets what has been played. The name is that of the run's candidates in "Variable/Stage Candidate".
  void NewGame() { _playedStages.Clear(); }
  void NewGame(std::string stageName);
  /// Chooses among the candidates.
  void NextStage();
  /// Counts one more stage as played under it.
  void AddModifier(const std::string& modifierName);

  Ref<StageCandidateVariable> Candidate;

  bool LockArena = false;  // the stage was forced: none is to be chosen

 private:
  void GenerateNewStage();

  Ref<GameStageData> _currentStageData;
  List<std::string> _playedStages;
  Chain<void(Ref<GameStageData>)> _onCurrentStageChange;
};

/// The stage object that is active.
class StageVariable : public DataAsset {
  ENGINE_CLASS(StageVariable, DataAsset)

 public:
  using Listener = Callback<void(Ref<GameStage>)>;

  ASSET(StageVariable, GetCurrentStageVariable, "Variable/Gamestate/Variable_State_CurrentStage");

  Ref<GameStage> Value() const { return _value; }
  void SetValue(Ref<GameStage> stage);
  void RegisterOnValueChange(Listener listener) { _onStageChanged += listener; }
  void UnregisterOnValueChange(const Listener& listener) { _onStageChanged -= listener; }

 private:
  Ref<GameStage> _value;
  Chain<void(Ref<GameStage>)> _onStageChanged;
};

}  // namespace gearlock
