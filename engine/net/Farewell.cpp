#include "engine/net/Farewell.h"

namespace engine {

bool Farewell::GoesOn(double now) {
  for (TransportEvent event; _transport->Poll(event);) {
    const auto found = _unheard.find(event.link);
    if (found == _unheard.end()) continue;
    Channel& channel = found->second;
    const bool isThere = event.kind == TransportEvent::Kind::Received && channel.Receive(now, event.bytes);
    if (!isThere || channel.Backlog() == 0) _unheard.erase(found);
  }
  for (auto& [link, channel] : _unheard)
    channel.Flush(now, [&](std::span<const uint8_t> datagram) { _transport->Send(link, datagram); });
  _transport->Flush();
  return !_unheard.empty() && now < _until;
}

}  // namespace engine
