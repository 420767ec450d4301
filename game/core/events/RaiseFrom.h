#pragma once
#include "engine/audio/HeardFrom.h"
#include "game/core/events/GameEvent.h"

namespace gearlock {

/// Raises a channel that content may have left unset. Its sound comes from where the component is seen.
template <class Channel, class... Payload>
void RaiseFrom(const Component& place, const Ref<Channel>& channel, Payload&&... payload) {
  const engine::HeardFrom side(place.GetObject());
  RaiseIfSet(channel, std::forward<Payload>(payload)...);
}

}  // namespace gearlock
