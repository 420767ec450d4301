#pragma once
#include "engine/quest/Quest.h"
#include "game/core/AssetPath.h"
#include "game/data/definitions/TreasureReward.h"

namespace gearlock {

/// Names the cutscene that goes with a state of a quest. Whoever talks about the quest plays it.
class CutsceneDialogueAction : public QuestAction {
  ENGINE_CLASS(CutsceneDialogueAction, QuestAction)

 public:
  CutsceneDialogueAction() = default;
  explicit CutsceneDialogueAction(std::string cutsceneID) : _baseCutsceneID(std::move(cutsceneID)) {}

  std::string GetEditorName() override { return "Play Cutscene " + _baseCutsceneID; }
  /// Calls back once, also when there is no such cutscene.
  virtual void ExecuteCutscene(Callback<void()> afterCutscene);

 protected:
  std::string _baseCutsceneID;
};

/// Plays its cutscene, then asks the crew for something. Giving it fills a counter of the quest.
class AskDialogueAction : public CutsceneDialogueAction {
  ENGINE_CLASS(AskDialogueAction, CutsceneDialogueAction)

 public:
  void ExecuteCutscene(Callback<void()> afterCutscene) override;
  List<std::string> GetCounterList() const;

 protected:
  /// Ends with Succeed or Fail.
  virtual void Ask(Callback<void()> done) { Fail(done); }
  void Succeed(int counterValue, Callback<void()> done);
  void Fail(Callback<void()> done);
  Shared<QuestCounter> Counter() const;

 private:
  std::string _counterName, _successCutscene, _failedCutscene;
};

/// Asks for as many coins as its counter can hold.
class AskMoneyDialogueAction : public AskDialogueAction {
  ENGINE_CLASS(AskMoneyDialogueAction, AskDialogueAction)

 public:
  std::string GetEditorName() override;

 private:
  void Ask(Callback<void()> done) override;
  int AskedAmount() const;
};

/// Wants to see the crew in one particular tank.
class AskTankDialogueAction : public AskDialogueAction {
  ENGINE_CLASS(AskTankDialogueAction, AskDialogueAction)

 public:
  std::string GetEditorName() override { return "Ask Tank " + _askedTank + " Cutscene"; }

 private:
  void Ask(Callback<void()> done) override;

  std::string _askedTank;
};

/// Lists what a quest pays; the treasure screen shows and unlocks it.
class RewardAction : public QuestAction {
  ENGINE_CLASS(RewardAction, QuestAction)

 public:
  std::string GetEditorName() override { return "Reward"; }
  void Execute() override;
  const List<TreasureReward>& Rewards() const { return _rewards; }

 private:
  List<TreasureReward> _rewards;
};

}  // namespace gearlock
