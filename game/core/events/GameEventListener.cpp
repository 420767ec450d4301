/*
 * Runs the base's wired response before the callbacks added in code.
 */
#include "game/core/events/GameEventListener.h"

namespace gearlock {

DESCRIBE(GameEventListener) {}

void GameEventListener::OnEventRaised() {
  ChannelListener::OnEventRaised();
  RuntimeResponse();
}

}  // namespace gearlock
