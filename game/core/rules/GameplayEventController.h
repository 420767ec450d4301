#pragma once
#include "game/core/rules/GameplayEvent.h"

namespace gearlock {

class StringsVariable;

/// Answers queries: of the events that are still to be had and whose rules pass, runs one of the highest priority.
class GameplayEventController : public Component {
  ENGINE_CLASS(GameplayEventController, Component)

 public:
  /// The names of the events that have run.
  static Ref<StringsVariable> GetExecutedEvents();

  /// Answers the match event.
  void Matching();
  Ref<GameplayQueryResult> GetLatestResult() const;
  void AddExecutedEvent(Ref<GameplayEvent> gameplayEvent);
  /// Makes the whole table available again.
  void ClearExecutedEvent();

 private:
  void OnWake() override;

  Ref<VariableGameplayEvents> _originalEventDatabase;

  List<Ref<GameplayEvent>> _availableEvents;
};

}  // namespace gearlock
