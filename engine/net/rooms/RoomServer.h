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

  /// `traffic` is how many bytes may leave the machine in a second, `guestTraffic` how many may go to and from a guest.
  /// A battle takes 25,000 to 43,000.
  RoomServer(Sender send, double traffic, double guestTraffic = 100'000);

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
  /// By it hosts tell strangers apart without learning where they are.
  using HouseholdNumber = uint64_t;

  struct Player {
    Address address;
    double heardAt = -kNever;
    double refusedAt = kNever;  // first, since it was heard
  };
  struct Seat;
  struct Room {
    HouseholdNumber household = 0, provider = 0;  // where it was opened
    uint64_t firstOn = 0;                         // the list on which it is its provider's first
    uint64_t list = 0;
    Player host;
    std::vector<const Seat*> seats;
  };
  struct Seat {
    uint64_t link;  // the guest's
    Room& room;
    double begunAt, answeredAt;  // by the host, in any way
    Player guest;
    double welcomedAt = -kNever;  // when the host last sent something sealed: to strangers it does so once
    bool isChosen = false;        // the guest plays there
    Usage traffic;
    Usage toHost, toGuest;  // before they want it
  };
  /// What all those behind one address share. A school or a mobile carrier may put many there.
  struct Household {
    Usage beginnings;  // new rooms and seats
    Usage knocks;      // what its guests send to hosts who have not welcomed them
    Usage traffic, answers;
  };
  /// Numbers of rooms. First comes one of each provider, so that nobody can hide others behind many.
  struct List {
    std::vector<uint64_t> rooms;
    size_t firsts = 0;
  };

  void Answer(double now, const Address& from, const Request& question);
  bool Host(double now, const Address& from, uint64_t link, uint64_t list);
  bool Join(double now, const Address& from, uint64_t link, uint64_t room, bool isChosen);
  void Leave(double now, const Address& from, uint64_t link);
  static bool MayMove(const Player& player, const Address& to, double pause, double now);
  bool MakePlace(Room& room, double now);
  /// How many rooms are drawn from the list, and the one that was asked for.
  std::pair<uint8_t, uint64_t> Find(const Request& question, double now) const;
  void Carry(double now, const Address& from, ShortLink link, std::span<const uint8_t> datagram);
  bool IsWanted(Seat& seat, bool isFromHost, double size, double now);

  uint64_t PassFor(const Address& address, double now) const;
  HouseholdNumber HouseholdOf(const Address& address, bool isProvider = false) const;
  Household& Behind(const Address& address, bool isProvider = false) {
    return _households[HouseholdOf(address, isProvider) % _households.size()];
  }
  void AskWho(double now, const Address& from, ShortLink link);
  bool MayBegin(double now, const Address& from);
  void PutOnList(uint64_t number, Room& room, uint64_t list);
  void Reply(double now, const Address& to, std::span<const uint8_t> datagram, double reserve);
  /// Drops the datagram when the traffic that is left doesn't exceed `reserve`.
  void Send(double now, const Address& to, std::span<const uint8_t> datagram, double reserve);

  const Sender _send;
  std::array<uint8_t, 16> _secret;  // passes are made with it
  std::map<uint64_t, Room> _rooms;  // by the number that everybody may know
  std::map<ShortLink, Seat> _seats;
  std::map<uint64_t, List> _lists;     // the rooms that can be found
  std::vector<Household> _households;  // by the end of their numbers: the few that meet there share what they have
  const double _mostTraffic;
  const Limit _guestTraffic, _householdTraffic, _answers;
  Allowance _traffic;
  double _toCarry = 0;  // bytes in this second
  bool _isBusy = false;
  Figures _figures;
};

}  // namespace engine::rooms
