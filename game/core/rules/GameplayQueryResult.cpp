/*
 * Starts a query by raising the match trigger, so the asker needs no link to whoever answers;
 * without the trigger nothing happens.
 */
#include "game/core/rules/GameplayQueryResult.h"

#include "game/core/AssetPath.h"
#include "game/core/events/GameEvent.h"

namespace gearlock {
namespace {

struct QueryPaths {
  ASSET(GameEvent, GetMatchTrigger, "EventTrigger/Trigger_GameplayEvent_Match");
};

}  // namespace

DESCRIBE(GameplayQueryResult) { OPERATIONS(Clean); }

void GameplayQuery::Match() const {
  if (const Ref<GameEvent> trigger = QueryPaths::GetMatchTrigger()) trigger->Raise();
}

}  // namespace gearlock
