#pragma once
#include <map>
#include <memory>

#include "engine/net/Channel.h"
#include "engine/net/Transport.h"

namespace engine {

/// What a peer has said last, when it left: a short gap in the line swallows all copies that leave at once, and the
/// others would wait for it for a minute. So it is repeated for a while by those whose game goes on.
class Farewell {
 public:
  Farewell(std::unique_ptr<Transport> transport, std::map<LinkId, Channel> unheard, double now)
      : _transport(std::move(transport)), _unheard(std::move(unheard)), _until(now + kLongest) {}

  /// Once a frame. False when all have heard it or time is up.
  bool GoesOn(double now);

 private:
  static constexpr double kLongest = 5;  // seconds

  std::unique_ptr<Transport> _transport;
  std::map<LinkId, Channel> _unheard;
  double _until;
};

/// Leaves it to the running game.
void KeepSaying(Farewell farewell);

}  // namespace engine
