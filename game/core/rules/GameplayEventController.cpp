/*
 * Chooses and runs one event per query. Matching gathers the passing events of the highest
 * priority from those still available, draws one at random on a tie, publishes it as the shared
 * result and runs its actions in order. Waking refills the available events and empties the list
 * of executed names, so the two start over together.
 */
#include "game/core/rules/GameplayEventController.h"

#include "game/core/AssetPath.h"
#include "game/core/rules/GameplayEventAction.h"
#include "game/core/util/RandomItem.h"
#include "game/core/util/Singleton.h"
#include "game/data/registry/StringsVariable.h"
#include "game/data/registry/VariableGetter.h"

namespace gearlock {
namespace {

struct EventPaths {
  ASSET(StringsVariable, GetExecutedEvents, "Variable/Gamestate/Variable_State_ExecutedEvent");
};

/// Of the events whose rules pass, those of the highest priority, in the table's order.
List<GameplayQueryAnswer> BestAnswers(const List<Ref<GameplayEvent>>& events) {
  List<GameplayQueryAnswer> best;
  for (const Ref<GameplayEvent>& event : events) {
    if (!event) continue;
    GameplayQueryAnswer answer = event->Matching();
    if (!answer.IsMatched) continue;
    // The held answers share one priority, so comparing with the first is enough. With priorities
    // 1, 3, 3, 2 the list takes 1, is cleared for the first 3, adds the second and skips 2.
    const int order = best.IsEmpty() ? 0 : QuerryPriorityComparer::Compare(answer, best.First());
    if (order > 0) best.Clear();
    if (order >= 0) best.Add(std::move(answer));
  }
  return best;
}

}  // namespace

DESCRIBE(GameplayEventController) {
  FIELDS(_originalEventDatabase);
  REQUIRED(_originalEventDatabase);
  OPERATIONS(Matching, AddExecutedEvent, ClearExecutedEvent);
}

Ref<StringsVariable> GameplayEventController::GetExecutedEvents() { return EventPaths::GetExecutedEvents(); }

Ref<GameplayQueryResult> GameplayEventController::GetLatestResult() const {
  return VariableGetter::GetEventLastResult();
}

void GameplayEventController::OnWake() {
  KeepAcrossLoadsIfRoot(GetObject());
  ClearExecutedEvent();
}

void GameplayEventController::ClearExecutedEvent() {
  // Events are struck from this working list and not from the table, which can therefore refill
  // it.
  _availableEvents = _originalEventDatabase->GameEvents();
  GetExecutedEvents()->Values.Clear();
}

void GameplayEventController::Matching() {
  // Cleaned first, so that a query without a match leaves an empty answer and not the previous
  // one.
  GetLatestResult()->Clean();
  const List<GameplayQueryAnswer> best = BestAnswers(_availableEvents);
  if (best.IsEmpty()) return;

  // The actions may ask again, so they run from this answer and not from the shared one.
  const GameplayQueryAnswer chosen = best.Count() > 1 ? RandomItem(best) : best.First();
  GetLatestResult()->Copy(chosen);
  // Must come before the actions: one that queries again could otherwise draw the same
  // non-repeatable event.
  AddExecutedEvent(chosen.GameplayEvent);
  for (const Ref<GameplayEventAction>& action : chosen.Actions)
    if (action) action->Execute(chosen.GameplayEvent->Name());
}

void GameplayEventController::AddExecutedEvent(Ref<GameplayEvent> gameplayEvent) {
  GetExecutedEvents()->Values.Add(gameplayEvent->Name());
  // Both non-repeatable kinds are treated alike here and stay out until the list is refilled.
  if (gameplayEvent->Replayability != GameplayEventReplayability::Repeatable) _availableEvents.Remove(gameplayEvent);
}

}  // namespace gearlock
