#pragma once
#include "game/core/Core.h"

namespace gearlock {

class GameplayEvent;
class GameplayEventAction;

/// What an event answers to a query.
struct GameplayQueryAnswer {
  Ref<gearlock::GameplayEvent> GameplayEvent;
  List<Ref<GameplayEventAction>> Actions;
  bool IsMatched = false;
  int Priority = -1;
};

/// Orders answers by ascending priority.
struct QuerryPriorityComparer {
  static int Compare(const GameplayQueryAnswer& x, const GameplayQueryAnswer& y) {
    return (x.Priority > y.Priority) - (x.Priority < y.Priority);
  }
};

/// The answer that won the last query, for whoever asked.
class GameplayQueryResult : public DataAsset, public GameplayQueryAnswer {
  ENGINE_CLASS(GameplayQueryResult, DataAsset)

 public:
  void Clean() { Copy({}); }
  void Copy(const GameplayQueryAnswer& copiedResult) { static_cast<GameplayQueryAnswer&>(*this) = copiedResult; }
};

/// Asks for the gameplay event that fits now. It has run, and the shared result tells of it, when `Match` returns.
class GameplayQuery {
 public:
  void Match() const;
};

}  // namespace gearlock
