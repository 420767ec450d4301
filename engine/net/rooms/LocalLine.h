#pragma once
#include <deque>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/net/rooms/RoomLine.h"
#include "engine/net/rooms/RoomServer.h"
#include "engine/net/rooms/UdpSocket.h"

namespace engine::rooms {

/// A line to a room on the local network. The host's device is the room's server too, so that rooms are found and what
/// is said in them is sealed in the same way as over the internet.
class LocalLine {
 public:
  LocalLine(bool isHost, const std::string& code, uint64_t build);
  ~LocalLine();
  LocalLine(const LocalLine&) = delete;
  LocalLine& operator=(const LocalLine&) = delete;

  RoomLine& Line() { return _line; }
  /// Looks for hosts once.
  void Ask();
  /// Called every frame, with seconds that go on while the device sleeps.
  void Work(double now);

 private:
  void Hear(const Address& from, std::span<const uint8_t> datagram);
  void HearRefusal(const Address& from, std::span<const uint8_t> datagram);
  void AnswerOldGame(const Address& from, std::span<const uint8_t> question);
  void HandOver();

  double _now = 0, _forgotAt = 0;
  std::unique_ptr<UdpSocket> _socket;
  std::optional<RoomServer> _server;             // the host's
  std::deque<std::vector<uint8_t>> _fromServer;  // to the host
  RoomLine _line;
};

}  // namespace engine::rooms
