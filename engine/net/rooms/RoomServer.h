#pragma once
#include <array>
#include <cstdint>
#include <functional>
#include <limits>
#include <map>
#include <span>
#include <utility>
#include <vector>

#include "engine/net/Allowance.h"
#include "engine/net/rooms/Wire.h"

namespace engine::rooms {

/// All that a room server decides: who hosts which room, who sits in it, and to whom a datagram goes on. It carries
/// only between a room's host and its guests, and only for those who have shown that they get what is sent to their
/// address. It can't read what it carries. Times are in seconds of any clock that never goes back.
class RoomServer {
 public:
  using Sender = std::function<void(const Address& to, std::span<const uint8_t> datagram)>;

  /// `traffic` is how many bytes may leave the machine in a second.
  RoomServer(Sender send, double traffic);

  void Receive(double now, const Address& from, std::span<const uint8_t> datagram);
  /// This datagram, or its beginning, came back from there, because nobody listens.
  void HearRefusal(double now, const Address& from, std::span<const uint8_t> datagram);
  /// Once a second.
  void ForgetTheSilent(double now);

  struct Figures {
    size_t rooms = 0, guests = 0;
    // Since the start; all datagrams that have left, with what the network adds to each.
    uint64_t datagrams = 0, bytes = 0;
    uint64_t dropped = 0;  // because a room or the server had sent too much
  };
  Figures Now() const;

 private:
  static constexpr double kNever = std::numeric_limits<double>::infinity();
  static constexpr double kGuestTraffic = 100'000;  // bytes a second, to and from him; a battle takes 25,000 to 43,000
  // The list, how many rooms the host's household had already, and a number that falls with each room.
  using ListPlace = std::array<uint64_t, 3>;

  struct Player {
    Address address;
    double heardAt = 0;
    double refusedAt = kNever;  // first, since it was heard
  };
  struct Seat;
  struct Room {
    std::array<uint8_t, 16> household{};  // in which it was opened
    uint64_t neighbours = 0;
    Player host;
    std::vector<const Seat*> seats;
    ListPlace place{};
  };
  struct Seat {
    uint64_t link;  // the guest's
    Room& room;
    Player guest;
    Allowance traffic{kGuestTraffic, 5 * kGuestTraffic};
  };

  void Answer(double now, const Address& from, const Request& question);
  bool Host(double now, const Address& from, uint64_t link, uint64_t list);
  bool Join(double now, const Address& from, uint64_t link, uint64_t room);
  void Leave(uint64_t link);
  /// How many rooms of the list can be found, and the one that was asked for.
  std::pair<uint8_t, uint64_t> Find(uint64_t list, uint8_t index) const;
  void Carry(double now, const Address& from, ShortLink link, std::span<const uint8_t> datagram);

  uint64_t PassFor(const Address& address, double now) const;
  uint64_t NumberFor(const std::array<uint8_t, 16>& household) const;
  void AskWho(double now, const Address& from, ShortLink link);
  bool MayBegin(const Address& from);
  void PutOnList(uint64_t number, Room& room, uint64_t list);
  /// Drops the datagram when the traffic that is left doesn't exceed `reserve`.
  void Send(double now, const Address& to, std::span<const uint8_t> datagram, double reserve);

  const Sender _send;
  std::array<uint8_t, 16> _secret;  // passes are made with it
  std::map<uint64_t, Room> _rooms;  // by the number that everybody may know
  std::map<ShortLink, Seat> _seats;
  std::map<ListPlace, uint64_t> _lists;  // the rooms that can be found
  uint64_t _nextPlace = std::numeric_limits<uint64_t>::max();
  std::map<std::array<uint8_t, 16>, int> _begun;  // rooms and seats by household, less one each second
  const double _mostTraffic;
  Allowance _traffic;
  double _toCarry = 0;  // bytes in this second
  bool _isBusy = false;
  Figures _figures;
};

}  // namespace engine::rooms
