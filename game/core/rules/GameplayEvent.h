#pragma once
#include "game/core/rules/GameplayEventRequirements.h"
#include "game/core/rules/GameplayQueryResult.h"

namespace gearlock {

ENGINE_ENUM(GameplayEventReplayability, Once_In_A_Playthrough, One_Time_Only, Repeatable);

/// A scripted event: actions that may run when a rule passes. Also the home of the rule check that everything uses.
class GameplayEvent : public DataAsset {
  ENGINE_CLASS(GameplayEvent, DataAsset)

 public:
  /// A rule passes when it has no groups or one of them passes.
  static bool IsMatch(const List<RequirementGroup>& listRequirements);
  static bool IsMatch(const List<ListRequirement>& listRequirements);
  static bool IsMatch(const RequirementGroup& requirements);

  GameplayQueryAnswer Matching();
  /// Logs whether the rule passes now.
  void TryMatch() const;
  virtual List<Ref<GameplayEventAction>> GetAction() { return Actions; }

  List<RequirementGroup> ListRequirements;
  int Priority = 0;
  GameplayEventReplayability Replayability = GameplayEventReplayability::Once_In_A_Playthrough;
  List<Ref<GameplayEventAction>> Actions;
};

/// An event that ends with one more action, described by fields of its own.
class GameplayEventWithFinale : public GameplayEvent {
  ENGINE_CLASS(GameplayEventWithFinale, GameplayEvent)

 public:
  List<Ref<GameplayEventAction>> GetAction() override;

 private:
  /// None when the fields name nothing.
  virtual Ref<GameplayEventAction> MakeFinale() const = 0;

  bool Log = false;
  Ref<GameplayEventAction> _finale;  // made once: assets are never freed by themselves
};

class GameplayEventCutscene : public GameplayEventWithFinale {
  ENGINE_CLASS(GameplayEventCutscene, GameplayEventWithFinale)

  Ref<GameplayEventAction> MakeFinale() const override;

  std::string CutscenePlayed;
};

class GameplayEventMerchant : public GameplayEventWithFinale {
  ENGINE_CLASS(GameplayEventMerchant, GameplayEventWithFinale)

  Ref<GameplayEventAction> MakeFinale() const override;

  std::string NPC_ID;
};

/// A table of events.
class VariableGameplayEvents : public DataAsset {
  ENGINE_CLASS(VariableGameplayEvents, DataAsset)

 public:
  List<Ref<GameplayEvent>>& GameEvents() { return _gameEvents; }

 private:
  List<Ref<GameplayEvent>> _gameEvents;
};

}  // namespace gearlock
