#pragma once
#include <array>
#include <cstdint>
#include <future>
#include <span>
#include <string>
#include <vector>

#include "engine/net/rooms/Wire.h"

namespace engine::rooms {

/// Sends and receives datagrams over IPv4 and IPv6 alike. Never waits, except where it says so.
class UdpSocket {
 public:
  /// Any free port for 0.
  explicit UdpSocket(uint16_t port = 0);
  ~UdpSocket();
  UdpSocket(const UdpSocket&) = delete;
  UdpSocket& operator=(const UdpSocket&) = delete;

  /// False when the port was taken or the system allowed no socket; `errno` tells which, right after the constructor.
  bool IsOpen() const { return _socket >= 0; }
  uint16_t Port() const;

  void Send(const Address& to, std::span<const uint8_t> datagram);
  /// The next datagram that has come. It may be changed, and lasts until the next call; empty when there is none. One
  /// that came empty holds a zero, so that a flood of them counts for those who take only so many at once.
  std::span<uint8_t> Receive(Address& from);
  /// From now on it can send to all devices of a network at once.
  void AllowBroadcast() const;
  /// From now on it keeps what comes back because nobody listens there. That has to be fetched, or nothing else fits
  /// in.
  void KeepRefused() const;
  /// The next of these datagrams, perhaps only its beginning. Else as above.
  std::span<uint8_t> ReceiveRefused(Address& to);
  /// Until something has come, or the time is over.
  void Wait(int milliseconds) const;

 private:
  int _socket = -1;
  bool _isOld = false;  // the system knows IPv4 only
  std::array<uint8_t, 1500> _datagram;
};

/// This device, and all others of its local networks at once. The ports are for the caller to choose.
std::vector<Address> Neighbourhood();

/// Where a server is, by a name or number like "rooms.example.org", "203.0.113.5:47300" or "[2001:db8::5]". A name is
/// looked up beside the game, as that can take ten seconds. Empty when there is no such server.
std::future<std::vector<Address>> LookUp(const std::string& server);

}  // namespace engine::rooms
